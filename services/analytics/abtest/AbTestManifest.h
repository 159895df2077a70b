#pragma once

#include "framework/general/abstraction/AbTests.h"

namespace Modules::AbTest {

using Engine::JsonNode;
using General::Abstraction::IAbTestData;
using TestsData = std::vector<std::shared_ptr<IAbTestData>>;

// Values for everybody, with their version.
struct RemoteConfigModel : General::Abstraction::IRemoteConfigModel {};

// Groups of players with values of their own. Each group says how many of a hundred it takes.
struct AbTestDataModel : General::Abstraction::IAbTestDataModel {
    // Draws anew at each call; "hardcoded" and nothing for players in no group.
    std::pair<std::string, JsonNode> GetRandomTestData() const override;
};

// What the server sends: { "config": { "Version", "Data" }, "ab_test": { "percent", "data" } }.
struct AbTestManifestModel : General::Abstraction::IAbTestManifestModel {
    // Names are found whatever their case. Throws FormatError for anything but an object.
    static std::shared_ptr<AbTestManifestModel> FromNode(const JsonNode& node);
    JsonNode ToNode() const;
};

// The values that hold for this player. They stay on the device.
struct AbTestManifest {
    static constexpr const char *FormatVersion = "2.0", *DefaultGroupName = "hardcoded";
    std::string ETag, RemoteConfigVersion;
    JsonNode RemoteConfigData;
    std::string AbTestGroupName = DefaultGroupName;
    JsonNode AbTestData;

    // Draws a group for this player.
    static AbTestManifest From(const General::Abstraction::IAbTestManifestModel& model);
    static AbTestManifest FromNode(const JsonNode& node);
    JsonNode ToNode() const;
    // How events name the values.
    std::string RemoteConfigAlias() const {
        return RemoteConfigData.IsNull() ? DefaultGroupName : RemoteConfigVersion + "_default";
    }
    // Sets the members that are named here, the group's values last. One that doesn't fit is logged and passed over.
    void PopulateTestsData(const TestsData& testsData) const;
};

}
