#include "platform/device/games/SavedGamesGpgs.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Errors.h"
#include "engine/core/Log.h"
#include "engine/device/Reachability.h"
#include "framework/general/debug/CustomDebug.h"
#include "platform/device/ZkAndroidJavaCallback.h"

namespace Modules::General::Gpgs {

using Engine::JsonNode;

static const Phone::JavaClass savedGamesClass("com.zklibset.ZkSocialGPGS.ZkSavedGamesGPGS");

bool SavedGamesGpgs::IsAuthenticated() {
    return isInitialized && socialGpgs->HasPermission(GooglePermission::DriveAppFolder) &&
        socialGpgs->HasPermission(GooglePermission::GamesLite);
}

void SavedGamesGpgs::Initialize() {
    if (isInitialized) return;
    savedGamesClass.CallStatic("ZkSavedGamesGPGSInit");
    std::weak_ptr<SavedGamesGpgs> weak = weak_from_this();
    if (!socialGpgs->LocalUser()->Authenticated()) {
        CustomDebug::Log("Try authenticate for initialize SavedGamesGpgs");
        socialGpgs->LocalUser()->Authenticate(Answer([weak](bool isDone) {
            if (auto self = weak.lock(); self && isDone) self->Initialize();
        }));
        return;
    }
    CustomDebug::Log("SavedGamesGpgs initialized.");
    isInitialized = true;
    auto onSaved = [weak](bool isSaved) {
        if (auto self = weak.lock()) self->OnGameProgressSaved(isSaved);
    };
    auto onLoaded = [weak](const std::string& json) {
        if (auto self = weak.lock()) self->OnJsonGameProgressLoaded(json);
    };
    savedGamesClass.CallStatic("ZkSavedGamesGPGSSetCallbacks",
        {ZkAndroidJavaCallback::ProxyCallback(onSaved, -1), ZkAndroidJavaCallback::ProxyCallback(onLoaded, -1)});
}

void SavedGamesGpgs::Change::ApplyTo(JsonNode& values) const {
    if (!key)
        values = JsonNode::Members();
    else if (value.IsNull())
        std::erase_if(values.GetMembers(), [this](const auto& member) { return member.first == *key; });
    else
        values[*key] = value;
}

void SavedGamesGpgs::Progress::Make(Change change) {
    change.ApplyTo(values);
    // Of those that wait, the last one counts.
    std::erase_if(
        changes, [&](const Change& older) { return !IsSent(older) && (!change.key || older.key == change.key); });
    change.save = saves.asked + 1;
    changes.push_back(std::move(change));
}

// With the changes that are still to be saved.
void SavedGamesGpgs::Progress::Replace(JsonNode fresh) {
    values = std::move(fresh);
    for (const Change& change : changes) change.ApplyTo(values);
}

SavedGamesGpgs::Progress& SavedGamesGpgs::Own() const {
    std::string player = socialGpgs->LocalUser()->Id();
    if (!player.empty() && player != progress.player) {
        if (!progress.player.empty()) {
            progress.saves.Outdate();
            progress.loads.Outdate();
            progress = {.saves = progress.saves, .loads = progress.loads};
        }
        progress.player = player;
    }
    return progress;
}

// An answer that comes between a change and its save would take it back.
void SavedGamesGpgs::Set(const std::string& key, JsonNode value, bool shouldSaveImmediately) {
    std::lock_guard guard(lock);
    Own().Make({key, std::move(value)});
    if (shouldSaveImmediately) Save();
}

JsonNode SavedGamesGpgs::Get(const std::string& key) const {
    std::lock_guard guard(lock);
    const JsonNode* found = Own().values.Find(key);
    return found ? *found : JsonNode();
}

double SavedGamesGpgs::GetNumber(const std::string& key, double defaultValue) const {
    JsonNode value = Get(key);
    if (value.GetKind() == JsonNode::Kind::Bool) return value.Bool();
    if (value.IsText() && DateTime::FromText(value.Text()))
        throw Engine::InvalidCastError("The value of '" + key + "' is a date.");
    return value.IsNumber() ? value.Number() : defaultValue;
}

int SavedGamesGpgs::GetInt(const std::string& key, int defaultValue) const {
    double number = std::nearbyint(GetNumber(key, defaultValue));
    if (number < std::numeric_limits<int>::min() || number > std::numeric_limits<int>::max())
        throw Engine::FormatError("The value of '" + key + "' is too large.");
    return static_cast<int>(number);
}

DateTime SavedGamesGpgs::GetDateTime(const std::string& key, DateTime defaultValue) const {
    JsonNode value = Get(key);
    if (value.IsNumber() || value.GetKind() == JsonNode::Kind::Bool)
        throw Engine::InvalidCastError("The value of '" + key + "' is no date.");
    return value.IsText() ? DateTime::FromText(value.Text()).value_or(defaultValue) : defaultValue;
}

std::string SavedGamesGpgs::GetString(const std::string& key, const std::string& defaultValue) const {
    JsonNode value = Get(key);
    if (value.GetKind() == JsonNode::Kind::Bool) return value.Bool() ? "True" : "False";
    return value.IsNull() ? defaultValue : value.IsText() ? value.Text() : value.Write();
}

void SavedGamesGpgs::DeleteKey(const std::string& key) {
    std::lock_guard guard(lock);
    if (!Own().values.Find(key)) return;
    Own().Make({key, {}});
    Save();
}

void SavedGamesGpgs::DeleteAll() {
    std::lock_guard guard(lock);
    if (Own().values.GetMembers().empty()) return;
    Own().Make({});
    Save();
}

void SavedGamesGpgs::Save() {
    if (!IsAuthenticated()) return;
    std::lock_guard guard(lock);
    Progress& own = Own();
    // Whatever lies there would be lost to a save from somebody who doesn't know it yet.
    if (own.cloud == Cloud::NotReached || (own.cloud == Cloud::NotAsked && own.loads.IsOpen())) {
        own.isSaveOwed = true;
        if (!own.loads.IsOpen() && !own.isAnswering) LoadGameProgress();
        return;
    }
    std::string json = own.values.Write();
    own.saves.asked++;
    own.isSaveOwed = false;
    CustomDebug::Log("Save GameProgress " + json);
    savedGamesClass.CallStatic("ZkSavedGamesGPGSSaveGameProgress", {json});
}

void SavedGamesGpgs::LoadGameProgress() {
    if (!IsAuthenticated()) return;
    CustomDebug::Log("Load GameProgress");
    std::lock_guard guard(lock);
    Own().loads.asked++;
    savedGamesClass.CallStatic("ZkSavedGamesGPGSLoadGameProgress");
}

void SavedGamesGpgs::DeleteGameProgress() {
    if (!IsAuthenticated()) return;
    CustomDebug::Log("Delete GameProgress");
    std::lock_guard guard(lock);
    // That nothing is there is no failure from now on, whatever becomes of earlier saves.
    Progress& own = Own();
    own.cloud = Cloud::NotAsked;
    own.hasFailed = own.isSaveOwed = false;
    own.saves.Outdate();
    own.loads.Outdate();
    own.changes.clear();
    savedGamesClass.CallStatic("ZkSavedGamesGPGSDeleteGameProgress");
}

void SavedGamesGpgs::OnGameProgressSaved(bool isSaved) {
    CustomDebug::LogFormat("Gpgs: game progress saved {0}", isSaved);
    {
        std::lock_guard guard(lock);
        Progress& own = Own();
        if (!isSaved) own.isLoaded = false;
        if (!own.saves.IsAnswerOutdated()) {
            own.hasFailed = !isSaved;
            auto isIn = [&](const Change& change) { return change.save == own.saves.answered; };
            if (isSaved) {
                own.cloud = Cloud::Known;
                std::erase_if(own.changes, isIn);
            }
            // What hasn't arrived is also in the next one, which may be on its way already.
            for (Change& change : own.changes) change.save += isIn(change);
        }
    }
    if (!isSaved) LoadGameProgress();
    Raise(OnProgressSaved, isSaved);
}

void SavedGamesGpgs::OnJsonGameProgressLoaded(const std::string& json) {
    CustomDebug::Log("Gpgs: json game progress loaded " + json);
    JsonNode loaded;
    try {
        if (!json.empty()) loaded = JsonNode::Parse(json);
    } catch (const Engine::FormatError& error) {
        Engine::Log::Error(error.what());
    }
    bool hasValues = loaded.IsObject(),
         isReached = hasValues || Engine::Reachability::Current() != Engine::NetworkKind::None;
    {
        std::lock_guard guard(lock);
        Progress& own = Own();
        bool isOutdated = own.loads.IsAnswerOutdated(); // which tells nothing of what lies there now
        if (isOutdated) hasValues = false;
        if (!hasValues) loaded = JsonNode::Members();
        own.isLoaded = false;
        own.isAnswering = true;
        // Nothing, where something was before, is a failure: the next save would empty the cloud too.
        bool isKnownEmpty = isReached && own.cloud != Cloud::Known && (own.isSaveOwed || !own.hasFailed);
        if (!isOutdated && (hasValues || isKnownEmpty)) {
            // Whoever only loads wants what lies there, and what is on its way there.
            if (!own.isSaveOwed) std::erase_if(own.changes, [&](const Change& change) { return !own.IsSent(change); });
            own.Replace(std::move(loaded));
            own.hasFailed = false;
        }
        if (!isOutdated && own.cloud != Cloud::Known) own.cloud = isReached ? Cloud::Known : Cloud::NotReached;
    }
    Raise(OnProgressLoad, hasValues);
    {
        std::lock_guard guard(lock);
        Progress& own = Own();
        own.isLoaded = hasValues;
        own.isAnswering = false;
        if (own.cloud == Cloud::NotAsked) return; // this answer came too late, and another one is on its way
        if (!std::exchange(own.isSaveOwed, false)) return;
        if (own.cloud == Cloud::Known) return Save();
    }
    Raise(OnProgressSaved, false);
}

}
