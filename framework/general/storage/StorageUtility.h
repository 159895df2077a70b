#pragma once

#include <memory>
#include <string>

#include "framework/general/storage/CustomPreferences.h"

namespace Modules::General::Utilities {

// Texts that stay on the device, wherever its storage keeps them.
class StorageUtility {
public:
    class IStorage : public Engine::Interface {
    public:
        virtual void Initialize() = 0;
        virtual std::string Load(const std::string& key) = 0; // empty when missing
        virtual void Save(const std::string& key, const std::string& value) = 0;
        virtual void Remove(const std::string& key) = 0;
    };

    static StorageUtility& Instance() {
        static StorageUtility instance;
        return instance;
    }

    std::string Load(const std::string& key) { return concreteStorage->Load(key); }
    void Save(const std::string& key, const std::string& value) { concreteStorage->Save(key, value); }
    void Remove(const std::string& key) { concreteStorage->Remove(key); }

private:
    StorageUtility();
    std::unique_ptr<IStorage> concreteStorage;
};

class AndroidPreferencesStorage : public StorageUtility::IStorage {
public:
    void Initialize() override {}
    std::string Load(const std::string& key) override { return CustomPreferences::GetString(key); }
    void Save(const std::string& key, const std::string& value) override { CustomPreferences::SetString(key, value); }
    void Remove(const std::string& key) override { CustomPreferences::DeleteKey(key); }
};

inline StorageUtility::StorageUtility() : concreteStorage(std::make_unique<AndroidPreferencesStorage>()) {
    concreteStorage->Initialize();
}

}
