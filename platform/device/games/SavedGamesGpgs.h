#pragma once

#include <mutex>

#include "engine/core/JsonNode.h"
#include "platform/device/games/SocialGpgs.h"

namespace Modules::General::Gpgs {

// Keeps the values in memory and sends all of them as one JSON object when they are saved. Its events come from the
// plug-in's thread; the values may be used from any.
class SavedGamesGpgs : public ISavedGamesGpgs, public std::enable_shared_from_this<SavedGamesGpgs> {
public:
    explicit SavedGamesGpgs(std::shared_ptr<ISocialGpgs> socialGpgs) : socialGpgs(std::move(socialGpgs)) {}

    bool IsAuthenticated() override;
    bool IsLoaded() const override { return isLoaded; }
    // Signs the player in when needed.
    void Initialize() override;

    void SetBool(const std::string& key, bool value, bool save) override { Set(key, value, save); }
    void SetFloat(const std::string& key, float value, bool save) override { Set(key, value, save); }
    void SetDouble(const std::string& key, double value, bool save) override { Set(key, value, save); }
    void SetInt(const std::string& key, int value, bool save) override { Set(key, value, save); }
    void SetDateTime(const std::string& key, DateTime value, bool save) override { Set(key, value.ToText(), save); }
    void SetString(const std::string& key, const std::string& value, bool save) override { Set(key, value, save); }
    // Numbers and truth values turn into one another and into texts; any other text gives the default for them. Asking
    // for a date as a number, or for a number as a date, throws.
    bool GetBool(const std::string& key, bool defaultValue) const override { return GetNumber(key, defaultValue) != 0; }
    float GetFloat(const std::string& key, float defaultValue) const override {
        return static_cast<float>(GetNumber(key, defaultValue));
    }
    double GetDouble(const std::string& key, double defaultValue) const override {
        return GetNumber(key, defaultValue);
    }
    int GetInt(const std::string& key, int defaultValue) const override;
    DateTime GetDateTime(const std::string& key, DateTime defaultValue) const override;
    std::string GetString(const std::string& key, const std::string& defaultValue) const override;
    bool HasKey(const std::string& key) const override { return !Get(key).IsNull(); }
    void DeleteKey(const std::string& key) override;
    void DeleteAll() override;

    // These three do nothing without the player's permission. While it isn't known what lies in the cloud, saving
    // loads that first, and what is found there stays.
    void Save() override;
    void LoadGameProgress() override;
    void DeleteGameProgress() override;

private:
    void Set(const std::string& key, Engine::JsonNode value, bool shouldSaveImmediately);
    Engine::JsonNode Get(const std::string& key) const;
    double GetNumber(const std::string& key, double defaultValue) const;
    void OnGameProgressSaved(bool isSaved);
    void OnJsonGameProgressLoaded(const std::string& json);

    std::shared_ptr<ISocialGpgs> socialGpgs;
    std::atomic<bool> isInitialized = false, isLoaded = false;
    // An empty answer may mean that nothing is saved, or that nobody was reached.
    enum class Cloud { NotAsked, NotReached, Known };
    std::atomic<Cloud> cloud = Cloud::NotAsked;
    std::atomic<bool> isUnsaved = false; // some values are nowhere but here
    mutable std::mutex lock;
    Engine::JsonNode gameProgress = Engine::JsonNode::Members();
};

}
