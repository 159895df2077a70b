#pragma once

#include <filesystem>

#include "framework/general/start/InitializationQueue.h"
#include "services/analytics/abtest/AbTestClient.h"

namespace Modules::AbTest {

// Which records the tests may fill, and where the values come from: the deployment's "abtest.endpoint", or a resource.
class AbTestServiceSettings {
public:
    // Begins with the records that every game needs.
    explicit AbTestServiceSettings(std::string testManifestAssetPath = {});
    std::string ProjectName;
    int ManifestRequestingTimeout = 3; // seconds; 0 for no limit
    // Who hears of groups that players join and leave; empty for the game's analytics.
    std::shared_ptr<General::Abstraction::IEventLogger> EventLogger;

    // One record of each class; a later one takes the place of an earlier.
    void AddTestData(std::shared_ptr<IAbTestData> record);
    const AbTest::TestsData& TestsData() const { return testsData; }
    // Empty when nobody can be asked.
    std::shared_ptr<AbTestClient> CreateApiClient() const;
    // Everything but letters, digits, "_" and "-" becomes "_".
    static std::string FormatProjectName(std::string name);
    static bool IsValidProjectName(const std::string& name) { return FormatProjectName(name) == name; }

private:
    std::string testManifestAssetPath;
    AbTest::TestsData testsData;
    DESCRIBE(AbTestServiceSettings, ())
};

enum class AbTestServiceStatus { None, Starting, Ready };

// Fills the game's records with remote values. It waits for them a few seconds at most, and the game starts without
// them too.
class AbTestService : public General::Abstraction::IAbTestService, public General::IInitializableService {
public:
    static inline Engine::EventOf<AbTestService> OnAbTestServiceInitialized;

    // The program's own, once it is registered.
    static std::shared_ptr<General::Abstraction::IAbTestService> Instance();

    void InitializeService(
        General::IServiceContainer& container, std::function<void()> onComplete, ErrorCallback onError) override;

    AbTestServiceStatus Status() const { return status; }
    bool IsReady() const override { return status == AbTestServiceStatus::Ready; }
    const AbTest::TestsData& TestsData() const override { return testsData; }
    void SetTestsData(AbTest::TestsData value) override { testsData = std::move(value); }
    // A switch for the game's makers, kept over restarts: values come from the server's folder for tests.
    bool ShouldUseTestUrl() const override;
    void SetShouldUseTestUrl(bool value) override;
    std::shared_ptr<General::Abstraction::IAbTestManifestModel> RemoteManifestModel() const override {
        return remoteManifestModel;
    }
    std::string GetDefaultGroupName() const override { return AbTestManifest::DefaultGroupName; }
    std::string CurrentGroupName() const override { return currentGroupName; }
    using IAbTestService::GetTestData;
    // The first record of the type, or of one derived from it. Throws when there is none, or the service isn't ready.
    std::shared_ptr<IAbTestData> GetTestData(const Engine::Type& type) override;
    std::shared_ptr<General::Abstraction::IAbTestServiceData> LoadServiceData() override {
        return AbTestServiceData::Load();
    }
    void SetManifest(std::shared_ptr<General::Abstraction::IAbTestManifestModel> model, const std::string& groupName,
        JsonNode groupData, const std::string& eTag) override;
    // Forgets the tests, and with them everything in the preferences.
    void ResetAbTestData() override;

    // For the game's makers: adds all records, joined in one JSON object, to the end of a file.
    static void DumpTestsData(const std::filesystem::path& path, const AbTest::TestsData& records);

private:
    static Engine::Task<> Start(AbTestService& self, std::shared_ptr<AbTestServiceSettings> settings);
    AbTestServiceStatus status = AbTestServiceStatus::None;
    AbTest::TestsData testsData;
    std::shared_ptr<General::Abstraction::IAbTestManifestModel> remoteManifestModel;
    std::string currentGroupName;
    Engine::Object life; // the values may come when the service has gone

    DESCRIBE(AbTestService, (General::Abstraction::IAbTestService, General::IInitializableService))
    static void DescribeAttributes(Engine::Type& type) {
        General::TakePlace<General::Abstraction::IAbTestService>(type, -202);
    }
};

}
