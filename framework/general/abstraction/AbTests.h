#pragma once

#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "engine/core/JsonNode.h"
#include "engine/core/Type.h"

// How the game reads what a server varies between groups of players.
namespace Modules::General::Abstraction {

// One record of remote values. Its member names are also the names in the server's data.
class IAbTestData : public Engine::Interface {
public:
    DESCRIBE(IAbTestData, ())
};

class IAbTestManifestInfo : public Engine::Interface {
public:
    std::string AbTestGroupName, ETag;
};

class IAbTestServiceData : public Engine::Interface {
public:
    virtual std::string ManifestVersion() const = 0;
    virtual void SetManifestVersion(std::string value) = 0;
    virtual Engine::JsonNode ManifestData() const = 0;
    virtual void SetManifestData(Engine::JsonNode value) = 0;
    virtual bool IsModified() const = 0;
    virtual std::shared_ptr<IAbTestManifestInfo> GetManifestInfo() = 0;
    virtual void SetModified() = 0;
};

class IAbTestDataModel : public Engine::Interface {
public:
    int Percent = 0;
    Engine::JsonNode Data;
    // Chooses a group by chance: its name and its values.
    virtual std::pair<std::string, Engine::JsonNode> GetRandomTestData() const = 0;
};

class IRemoteConfigModel : public Engine::Interface {
public:
    std::string Version;
    Engine::JsonNode Data;
};

class IAbTestManifestModel : public Engine::Interface {
public:
    std::shared_ptr<IAbTestDataModel> AbTest;
    std::shared_ptr<IRemoteConfigModel> RemoteConfig;
};

class IAbTestService : public Engine::Interface {
public:
    virtual bool IsReady() const = 0;
    virtual const std::vector<std::shared_ptr<IAbTestData>>& TestsData() const = 0;
    virtual void SetTestsData(std::vector<std::shared_ptr<IAbTestData>> value) = 0;
    virtual bool ShouldUseTestUrl() const = 0;
    virtual void SetShouldUseTestUrl(bool value) = 0;
    virtual std::shared_ptr<IAbTestManifestModel> RemoteManifestModel() const = 0;
    virtual std::string GetDefaultGroupName() const = 0;
    virtual std::string CurrentGroupName() const = 0;
    // The record of a type. Throws when the game has none, and before the service is ready.
    virtual std::shared_ptr<IAbTestData> GetTestData(const Engine::Type& type) = 0;
    template <class T> std::shared_ptr<T> GetTestData() {
        return std::dynamic_pointer_cast<T>(GetTestData(Engine::TypeOf<T>()));
    }
    virtual std::shared_ptr<IAbTestServiceData> LoadServiceData() = 0;
    virtual void SetManifest(std::shared_ptr<IAbTestManifestModel> model, const std::string& groupName,
        Engine::JsonNode groupData, const std::string& eTag) = 0;
    virtual void ResetAbTestData() = 0;
};

class IEventsSamplingService : public Engine::Interface {
public:
    virtual bool IsBlockingEventsEnabled() const = 0;
    virtual const std::vector<std::string>& BlockedEventsList() const = 0;
};

struct RemoteAvailabilityAbTestData : IAbTestData {
    bool IsApplicationEnabled = true;
    DESCRIBE(RemoteAvailabilityAbTestData, (IAbTestData), IsApplicationEnabled)
};

// Which analytics events only a part of the players sends.
struct SamplingAbTestData : IAbTestData {
    bool IsSamplingMigrationAllowed = false;
    int SamplingDropPercent = 95;
    std::vector<std::string> SamplingDropEvents = DefaultDropEvents();
    static std::vector<std::string> DefaultDropEvents();
    DESCRIBE(SamplingAbTestData, (IAbTestData), IsSamplingMigrationAllowed, SamplingDropPercent, SamplingDropEvents)
};

// Two to four numbers; a missing one is lower than 0.
class SystemVersion {
public:
    static std::optional<SystemVersion> FromText(std::string_view text);
    std::string ToText() const;
    auto operator<=>(const SystemVersion&) const = default;

private:
    std::vector<int> parts{0, 0};
};

// Which of the two consent popups is right for the system's version.
struct AbTestPopupData : IAbTestData {
    static constexpr const char *DefaultTargetIosVersion = "14.5", *DefaultCurrentIosVersion = "1.0";
    SystemVersion AttPopupTargetIosVersion = *SystemVersion::FromText(DefaultTargetIosVersion);
    std::optional<SystemVersion> currentIosVersion;
    bool IsShowAttPopup() const { return Current() >= AttPopupTargetIosVersion; }
    bool IsShowGdprPopup() const { return Current() < AttPopupTargetIosVersion; }
    DESCRIBE(AbTestPopupData, (IAbTestData), AttPopupTargetIosVersion)

private:
    SystemVersion Current() const {
        return currentIosVersion.value_or(*SystemVersion::FromText(DefaultCurrentIosVersion));
    }
};

}
