#pragma once

#include <cstdint>
#include <span>
#include <string>

#include "framework/general/assets/TextureManager.h"

// Helpers that only other platforms have. Here they can be called, and nothing happens.
namespace Modules::General {

class ZkRatePopupManager {
public:
    static bool IsAvalaiblePopUp() { return false; }
    static void ShowPopUp() {}
};

class ZkSwipeHandlerManager {
public:
    static void Update() {}
    static std::string PopHistory() { return {}; }
};

class ZkSystemSharingManager {
public:
    static void Share(const std::string&, const std::string&, const std::string&) {}
    static void Share(const std::string&, Engine::Ref<Engine::Texture>, const std::string&) {}
    static void Share(const std::string&, std::span<const std::uint8_t>, int, int, const std::string&) {}
};

class ZkTextureManager {
public:
    // Registers no loader: pictures are read by the engine.
    static void RuntimeInitialize() {}

    class ZkTextureLoader : public ITextureLoader {
    public:
        void Init(Callback callbackLoad, Callback callbackFail) override {
            callbackTextureLoad = std::move(callbackLoad);
            callbackTextureFail = std::move(callbackFail);
        }
        TextureInfo GetInfo(const std::string&) override { return {}; }
        unsigned LoadTexture(const std::string&, bool) override { return 0; }
        unsigned LoadTextureAsync(const std::string&, bool) override { return 0; }
        void ReleaseTexture(unsigned) override {}
        void Deinit() override { callbackTextureLoad = callbackTextureFail = {}; }

        // For the host to tell that a texture has been loaded or not.
        static void OnTextureLoad(unsigned id, unsigned texture) {
            if (callbackTextureLoad) callbackTextureLoad(id, texture);
        }
        static void OnTextureFail(unsigned id, unsigned texture) {
            if (callbackTextureFail) callbackTextureFail(id, texture);
        }

    private:
        static inline Callback callbackTextureLoad, callbackTextureFail;
    };
};

}
