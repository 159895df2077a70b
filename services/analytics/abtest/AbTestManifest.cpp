#include "services/analytics/abtest/AbTestManifest.h"

#include <algorithm>

#include "engine/core/Errors.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/core/Text.h"
#include "framework/container/Serializers.h"
#include "framework/general/debug/CustomDebug.h"

namespace Modules::AbTest {

namespace {

JsonNode Member(const JsonNode& node, std::string_view name) {
    if (!node.IsObject()) return {};
    if (const JsonNode* exact = node.Find(name)) return *exact;
    for (const auto& [key, value] : node.GetMembers())
        if (Engine::Text::EqualIgnoringCase(key, name)) return value;
    return {};
}
std::string TextOf(const JsonNode& node) { return node.IsNull() ? "" : node.Text(); }
int NumberOf(const JsonNode& node) { return node.IsNull() ? 0 : static_cast<int>(node.Integer()); }
JsonNode OrNull(const std::string& text) { return text.empty() ? JsonNode() : JsonNode(text); }

}

std::pair<std::string, JsonNode> AbTestDataModel::GetRandomTestData() const {
    std::pair<std::string, JsonNode> none{AbTestManifest::DefaultGroupName, {}};
    if (!Data.IsObject() || Data.GetMembers().empty() || Engine::Random::Range(0, 100) >= Percent) return none;
    int drawn = Engine::Random::Range(0, 100);
    std::vector<std::pair<int, const std::pair<std::string, JsonNode>*>> groups;
    for (const auto& group : Data.GetMembers()) {
        const JsonNode* share = group.second.Find("distributionPercent");
        if (share && NumberOf(*share) > 0)
            groups.emplace_back(NumberOf(*share), &group);
        else if (!share)
            General::CustomDebug::Log("The group '" + group.first + "' has no \"distributionPercent\" property.");
    }
    std::stable_sort(groups.begin(), groups.end(), [](const auto& a, const auto& b) { return a.first < b.first; });
    std::int64_t sum = 0;
    for (const auto& [share, group] : groups)
        if ((sum += share) > drawn) return *group;
    return none;
}

std::shared_ptr<AbTestManifestModel> AbTestManifestModel::FromNode(const JsonNode& node) {
    if (!node.IsObject()) throw Engine::FormatError("A manifest is an object.");
    auto model = std::make_shared<AbTestManifestModel>();
    if (JsonNode config = Member(node, "config"); config.IsObject()) {
        model->RemoteConfig = std::make_shared<RemoteConfigModel>();
        model->RemoteConfig->Version = TextOf(Member(config, "Version"));
        model->RemoteConfig->Data = Member(config, "Data");
    }
    if (JsonNode test = Member(node, "ab_test"); test.IsObject()) {
        model->AbTest = std::make_shared<AbTestDataModel>();
        model->AbTest->Percent = NumberOf(Member(test, "percent"));
        model->AbTest->Data = Member(test, "data");
    }
    return model;
}

JsonNode AbTestManifestModel::ToNode() const {
    JsonNode config, test;
    if (RemoteConfig)
        config = JsonNode::Members{{"Version", OrNull(RemoteConfig->Version)}, {"Data", RemoteConfig->Data}};
    if (AbTest) test = JsonNode::Members{{"percent", AbTest->Percent}, {"data", AbTest->Data}};
    return JsonNode::Members{{"config", config}, {"ab_test", test}};
}

AbTestManifest AbTestManifest::From(const General::Abstraction::IAbTestManifestModel& model) {
    AbTestManifest manifest;
    if (model.RemoteConfig) {
        manifest.RemoteConfigVersion = model.RemoteConfig->Version;
        manifest.RemoteConfigData = model.RemoteConfig->Data;
    }
    if (model.AbTest) std::tie(manifest.AbTestGroupName, manifest.AbTestData) = model.AbTest->GetRandomTestData();
    return manifest;
}

AbTestManifest AbTestManifest::FromNode(const JsonNode& node) {
    if (!node.IsObject()) throw Engine::FormatError("A stored manifest is an object.");
    AbTestManifest manifest{TextOf(Member(node, "ETag")), TextOf(Member(node, "RemoteConfigVersion")),
        Member(node, "RemoteConfigData"), TextOf(Member(node, "AbTestGroupName")), Member(node, "AbTestData")};
    return manifest;
}

JsonNode AbTestManifest::ToNode() const {
    return JsonNode::Members{{"ETag", OrNull(ETag)}, {"RemoteConfigVersion", OrNull(RemoteConfigVersion)},
        {"RemoteConfigData", RemoteConfigData}, {"AbTestGroupName", AbTestGroupName}, {"AbTestData", AbTestData}};
}

void AbTestManifest::PopulateTestsData(const TestsData& testsData) const {
    const Engine::JsonOptions options = Halvex::Serialization::CreateDefaultSettings();
    for (const auto& record : testsData) {
        for (const JsonNode* values : {&RemoteConfigData, &AbTestData}) {
            if (!values->IsObject()) continue;
            for (const auto& member : values->GetMembers()) {
                try {
                    // Another record tries the value first: a list that breaks off would leave half of itself behind.
                    Engine::Described target = record.get();
                    if (auto trial = target.type->Make())
                        Engine::Json::Fill(*target.type, trial.get(), JsonNode::Members{member}, options);
                    Engine::Json::Fill(target, JsonNode::Members{member}, options);
                } catch (const Engine::Error& error) {
                    Engine::Log::Error("[ABTest] The value of '" + member.first + "' doesn't fit: " + error.what());
                }
            }
        }
    }
}

}
