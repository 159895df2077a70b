#include "framework/foundation/HalvexHostBuilder.h"

#include <algorithm>

#include "framework/foundation/HalvexFoundation.h"
#include "framework/foundation/Validation.h"

namespace Halvex {

namespace {

class HostRunningContext : public IHostRunningContext, public std::enable_shared_from_this<HostRunningContext> {
public:
    explicit HostRunningContext(std::shared_ptr<HalvexHostBuilder::Plugins> plugins) : plugins(std::move(plugins)) {}
    void RunNext() override {
        if (completed) return;
        // Plug-ins may bring others, at any time until the last one has run.
        while (configured < plugins->size()) HalvexHostBuilder::Plugin((*plugins)[configured++])->Configure();
        if (next < plugins->size()) return HalvexHostBuilder::Plugin((*plugins)[next++])->Run(shared_from_this());
        completed = true;
        HalvexFoundation::Instance()->RunStage3();
    }

private:
    std::shared_ptr<HalvexHostBuilder::Plugins> plugins;
    std::size_t configured = 0, next = 0;
    bool completed = false;
};

}

HalvexHostBuilder::HalvexHostBuilder() { HalvexFoundation::Instance()->RunStage1(); }

HalvexHostBuilder& HalvexHostBuilder::AddPlugin(const Plugin& plugin) {
    if (!plugin) throw Engine::ArgumentNullError("plugin");
    if (std::find(plugins->begin(), plugins->end(), plugin) != plugins->end())
        throw Engine::InvalidOperationError("Plugin '" + plugin->Name() + "' is already registered");
    plugins->push_back(plugin);
    return *this;
}

HalvexHostBuilder& HalvexHostBuilder::Include(const Action& action) {
    if (action) action(*this);
    return *this;
}
HalvexHostBuilder& HalvexHostBuilder::Include(
    const std::function<bool(HalvexHostBuilder&)>& predicate, const Action& action) {
    return predicate && predicate(*this) ? Include(action) : *this;
}
HalvexHostBuilder& HalvexHostBuilder::IncludeWithAppProfile(
    const std::function<bool(AppProfile&)>& predicate, const Action& action) {
    return predicate && action && predicate(*AppProfile::Instance()) ? Include(action) : *this;
}
HalvexHostBuilder& HalvexHostBuilder::IncludeWithAppProfileId(const std::string& id, const Action& action) {
    return IncludeWithAppProfile(
        [&](AppProfile& profile) { return !id.empty() && profile.Identifier() == id; }, action);
}
HalvexHostBuilder& HalvexHostBuilder::IncludeWithAppProfileName(const std::string& name, const Action& action) {
    return IncludeWithAppProfile(
        [&](AppProfile& profile) { return !name.empty() && profile.ProfileName() == name; }, action);
}

HalvexHostBuilder& HalvexHostBuilder::AddAopJoinPoints(const std::vector<JoinPointDefinition>& definitions) {
    for (const auto& definition : definitions)
        if (joinPointIds.insert(definition.JoinPointId).second) joinPoints.push_back(definition);
    return *this;
}

void HalvexHostBuilder::Validate() const {
    ValidationContext context;
    for (std::size_t i = 0; i < plugins->size(); i++)
        if (auto* validatable = dynamic_cast<IValidatable*>((*plugins)[i].get())) validatable->Validate(context);
    context.PrintToEngineLog();
    if (context.Result() == ValidationResult::FatalError) throw ValidationException();
}

void HalvexHostBuilder::BuildAndRun() {
    AddAopLockedJoinPoints(FoundationJoinPoints());
    for (std::size_t i = 0; i < plugins->size(); i++) { // plug-ins may bring others meanwhile
        Plugin plugin = (*plugins)[i];
        if (auto* declarator = dynamic_cast<IAopJoinPointsDeclarator*>(plugin.get())) {
            Append(joinPoints, declarator->GetAopJoinPoints());
            Append(lockedJoinPoints, declarator->GetAopLockedJoinPoints());
        }
        if (auto* declarator = dynamic_cast<IStorageDeclarator*>(plugin.get())) {
            Append(storages, declarator->GetStorages());
            Append(fileDefinitions, declarator->GetStorageFileDefinitions());
        }
    }
    for (const auto& storage : storages) StoragesManager::Instance().RegisterStorage(storage);
    for (const auto& definition : fileDefinitions) StoragesManager::Instance().RegisterFileDefinition(definition);
    AopManager::Instance().Initialize(joinPoints, lockedJoinPoints, aspects);
    Validate();
    HalvexFoundation::Instance()->RunStage2();
    std::make_shared<HostRunningContext>(plugins)->RunNext();
}

}
