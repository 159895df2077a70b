#pragma once

#include <functional>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "framework/foundation/AopManager.h"
#include "framework/foundation/AppProfile.h"
#include "framework/foundation/StoragesManager.h"

namespace Halvex {

// Lets the next plug-in run; after the last one the foundation is launched. Each plug-in calls it when it has finished,
// at once or later.
class IHostRunningContext : public Engine::Interface {
public:
    virtual void RunNext() = 0;
};

// An addition to the foundation. It may also be an IAopJoinPointsDeclarator, an IStorageDeclarator or an IValidatable.
class IHalvexPlugin : public Engine::Interface {
public:
    virtual std::string Name() const = 0;
    virtual void Configure() = 0;
    virtual void Run(std::shared_ptr<IHostRunningContext> context) = 0;
};

class IAopJoinPointsDeclarator : public Engine::Interface {
public:
    virtual std::vector<JoinPointDefinition> GetAopJoinPoints() = 0;
    virtual std::vector<JoinPointDefinition> GetAopLockedJoinPoints() = 0;
};

class IStorageDeclarator : public Engine::Interface {
public:
    virtual std::vector<StoragesManager::Storage> GetStorages() = 0;
    virtual std::vector<FileDefinition> GetStorageFileDefinitions() = 0;
};

// Collects what belongs to the foundation and starts it: HalvexFoundation::CreateHost()->BuildAndRun().
class HalvexHostBuilder {
public:
    using Plugin = std::shared_ptr<IHalvexPlugin>;
    using Plugins = std::vector<Plugin>;
    using Action = std::function<void(HalvexHostBuilder&)>;
    HalvexHostBuilder();

    HalvexHostBuilder& AddPlugin(const Plugin& plugin);
    // Calls the action at once, in the second form if the predicate agrees.
    HalvexHostBuilder& Include(const Action& action);
    HalvexHostBuilder& Include(const std::function<bool(HalvexHostBuilder&)>& predicate, const Action& action);
    HalvexHostBuilder& IncludeWithAppProfile(const std::function<bool(AppProfile&)>& predicate, const Action& action);
    HalvexHostBuilder& IncludeWithAppProfileId(const std::string& id, const Action& action);
    HalvexHostBuilder& IncludeWithAppProfileName(const std::string& name, const Action& action);

    // Of several join points with one name the first counts.
    HalvexHostBuilder& AddAopJoinPoints(const std::vector<JoinPointDefinition>& definitions);
    HalvexHostBuilder& AddAopLockedJoinPoints(const std::vector<JoinPointDefinition>& definitions) {
        return Append(lockedJoinPoints, definitions);
    }
    HalvexHostBuilder& AddAopAspects(const std::vector<AopManager::Aspect>& list) { return Append(aspects, list); }
    HalvexHostBuilder& AddStorages(const std::vector<StoragesManager::Storage>& list) { return Append(storages, list); }
    HalvexHostBuilder& AddStorageFileDefinitions(const std::vector<FileDefinition>& list) {
        return Append(fileDefinitions, list);
    }

    // Throws ValidationException when a plug-in finds a fatal fault.
    void BuildAndRun();

private:
    template <class Value> HalvexHostBuilder& Append(std::vector<Value>& list, const std::vector<Value>& values) {
        list.insert(list.end(), values.begin(), values.end());
        return *this;
    }
    void Validate() const;

    std::shared_ptr<Plugins> plugins = std::make_shared<Plugins>(); // also the running host's
    std::vector<JoinPointDefinition> lockedJoinPoints, joinPoints;
    std::set<std::string> joinPointIds;
    std::vector<AopManager::Aspect> aspects;
    std::vector<StoragesManager::Storage> storages;
    std::vector<FileDefinition> fileDefinitions;
};

}
