#pragma once

#include <algorithm>
#include <mutex>
#include <optional>
#include <vector>

#include "engine/core/JsonNode.h"
#include "platform/device/games/SocialGpgs.h"

namespace Modules::General::Gpgs {

// Keeps the player's values in memory and sends all of them as one JSON object when they are saved. Another player who
// signs in begins with none. Its events come from the plug-in's thread; the values may be used from any.
class SavedGamesGpgs : public ISavedGamesGpgs, public std::enable_shared_from_this<SavedGamesGpgs> {
public:
    explicit SavedGamesGpgs(std::shared_ptr<ISocialGpgs> socialGpgs) : socialGpgs(std::move(socialGpgs)) {}

    bool IsAuthenticated() override;
    bool IsLoaded() const override {
        std::lock_guard guard(lock);
        return Own().isLoaded;
    }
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

    // These three do nothing without the player's permission. After a load that has reached nobody, saving loads first,
    // and changes there what has been changed here.
    void Save() override;
    void LoadGameProgress() override;
    void DeleteGameProgress() override;

private:
    void Set(const std::string& key, Engine::JsonNode value, bool shouldSaveImmediately);
    Engine::JsonNode Get(const std::string& key) const;
    double GetNumber(const std::string& key, double defaultValue) const;
    void OnGameProgressSaved(bool isSaved);
    void OnJsonGameProgressLoaded(const std::string& json);

    // A key's new value, or none for one that was deleted; without a key all are deleted.
    struct Change {
        std::optional<std::string> key;
        Engine::JsonNode value;
        int save = 0; // the number of the next one to be answered that brings it
        void ApplyTo(Engine::JsonNode& values) const;
    };
    // An empty answer may mean that nothing is saved, or that nobody was reached.
    enum class Cloud { NotAsked, NotReached, Known };
    // Questions to the cloud, which are answered in order. What was asked before all was deleted, or for the player
    // before, is answered too late.
    struct Questions {
        int asked = 0, answered = 0, outdated = 0;
        void Outdate() { outdated = asked; }
        bool IsOpen() const { return asked > std::max(answered, outdated); }
        bool IsAnswerOutdated() { return answered < asked && ++answered <= outdated; }
    };
    struct Progress {
        std::string player; // as the network names him; nobody yet when it is empty
        Engine::JsonNode values = Engine::JsonNode::Members();
        std::vector<Change> changes; // that the cloud may not have yet
        Questions saves, loads;
        Cloud cloud = Cloud::NotAsked;
        bool isLoaded = false, hasFailed = false; // the last load and save
        bool isSaveOwed = false;                  // as soon as it is known what lies in the cloud
        bool isAnswering = false;                 // that this isn't known: nobody needs to ask again

        bool IsSent(const Change& change) const { return change.save <= saves.asked; }
        void Make(Change change);
        void Replace(Engine::JsonNode fresh);
    };
    // Under the lock.
    Progress& Own() const;

    std::shared_ptr<ISocialGpgs> socialGpgs;
    std::atomic<bool> isInitialized = false;
    mutable std::recursive_mutex lock; // also while the cloud is asked: it hears everything in the order it was decided
    mutable Progress progress;
};

}
