#pragma once

#include "framework/general/abstraction/AbTests.h"

namespace Modules::General::Abstraction {

// A service of remote values that has one record, whoever asks.
template <class Record> struct RemoteValues : IAbTestService {
    std::shared_ptr<Record> data = std::make_shared<Record>();
    std::vector<std::shared_ptr<IAbTestData>> all{data};
    std::shared_ptr<IAbTestData> GetTestData(const Engine::Type&) override { return data; }
    bool IsReady() const override { return true; }
    const std::vector<std::shared_ptr<IAbTestData>>& TestsData() const override { return all; }
    void SetTestsData(std::vector<std::shared_ptr<IAbTestData>>) override {}
    bool ShouldUseTestUrl() const override { return false; }
    void SetShouldUseTestUrl(bool) override {}
    std::shared_ptr<IAbTestManifestModel> RemoteManifestModel() const override { return {}; }
    std::string GetDefaultGroupName() const override { return {}; }
    std::string CurrentGroupName() const override { return {}; }
    std::shared_ptr<IAbTestServiceData> LoadServiceData() override { return {}; }
    void SetManifest(
        std::shared_ptr<IAbTestManifestModel>, const std::string&, Engine::JsonNode, const std::string&) override {}
    void ResetAbTestData() override {}
};

}
