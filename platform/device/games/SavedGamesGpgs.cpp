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

void SavedGamesGpgs::Set(const std::string& key, JsonNode value, bool shouldSaveImmediately) {
    {
        std::lock_guard guard(lock);
        gameProgress[key] = std::move(value);
    }
    if (shouldSaveImmediately) Save();
}

JsonNode SavedGamesGpgs::Get(const std::string& key) const {
    std::lock_guard guard(lock);
    const JsonNode* found = gameProgress.Find(key);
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
    if (std::abs(number) > std::numeric_limits<int>::max())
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
    {
        std::lock_guard guard(lock);
        if (!std::erase_if(gameProgress.GetMembers(), [&](const auto& member) { return member.first == key; })) return;
    }
    Save();
}

void SavedGamesGpgs::DeleteAll() {
    {
        std::lock_guard guard(lock);
        if (gameProgress.GetMembers().empty()) return;
        gameProgress.GetMembers().clear();
    }
    Save();
}

void SavedGamesGpgs::Save() {
    if (!IsAuthenticated()) return;
    if (cloud == Cloud::NotReached) {
        isUnsaved = true;
        return LoadGameProgress();
    }
    std::string json;
    {
        std::lock_guard guard(lock);
        json = gameProgress.Write();
    }
    CustomDebug::Log("Save GameProgress " + json);
    savedGamesClass.CallStatic("ZkSavedGamesGPGSSaveGameProgress", {json});
}

void SavedGamesGpgs::LoadGameProgress() {
    if (!IsAuthenticated()) return;
    CustomDebug::Log("Load GameProgress");
    savedGamesClass.CallStatic("ZkSavedGamesGPGSLoadGameProgress");
}

void SavedGamesGpgs::DeleteGameProgress() {
    if (!IsAuthenticated()) return;
    CustomDebug::Log("Delete GameProgress");
    cloud = Cloud::NotAsked;
    savedGamesClass.CallStatic("ZkSavedGamesGPGSDeleteGameProgress");
}

void SavedGamesGpgs::OnGameProgressSaved(bool isSaved) {
    CustomDebug::LogFormat("Gpgs: game progress saved {0}", isSaved);
    isUnsaved = !isSaved;
    if (isSaved) cloud = Cloud::Known;
    if (!isSaved) {
        isLoaded = false;
        LoadGameProgress();
    }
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
    bool hasValues = loaded.IsObject();
    isLoaded = false;
    bool isReached = hasValues || Engine::Reachability::Current() != Engine::NetworkKind::None;
    // Nothing, where something was before, is a failure: the next save would empty the cloud too.
    if (hasValues || (isReached && cloud != Cloud::Known && !isUnsaved)) {
        std::lock_guard guard(lock);
        gameProgress = hasValues ? std::move(loaded) : JsonNode(JsonNode::Members());
        isUnsaved = false;
    }
    bool isSaveOwed = isUnsaved && isReached && cloud == Cloud::NotReached;
    if (cloud != Cloud::Known) cloud = isReached ? Cloud::Known : Cloud::NotReached;
    Raise(OnProgressLoad, hasValues);
    isLoaded = hasValues;
    if (isSaveOwed) Save();
}

}
