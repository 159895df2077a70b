#pragma once

#include <memory>
#include <string>

#include "engine/core/Math.h"
#include "engine/graphics/Texture.h"

namespace Modules::General::Utilities {

// The picture that the phone shows while the program starts, for a first screen that takes over unnoticed.
class ISplashHelper : public Engine::Interface {
public:
    // The picture's size on the screen as that is now, in pixels; zero until it has been loaded.
    virtual Engine::Vector2 SplashSize() const = 0;
    // Reads the file while the caller waits. Empty when there is none.
    virtual Engine::Ref<Engine::Texture> LoadSplash() = 0;
    virtual void UnloadSplash(Engine::Ref<Engine::Texture> texture) = 0;
};

class SplashHelperAndroid : public ISplashHelper {
public:
    // The file's place below the folder that holds the streaming assets.
    static constexpr const char* FileName = "res/drawable/splash.png";

    Engine::Vector2 SplashSize() const override;
    Engine::Ref<Engine::Texture> LoadSplash() override;
    void UnloadSplash(Engine::Ref<Engine::Texture>) override {}

private:
    Engine::Vector2 textureSize{0};
};

// For platforms without such a picture: every call throws.
class SplashHelperDummy : public ISplashHelper {
public:
    Engine::Vector2 SplashSize() const override;
    Engine::Ref<Engine::Texture> LoadSplash() override;
    void UnloadSplash(Engine::Ref<Engine::Texture> texture) override;
};

// Chooses the helper of this platform.
class SplashHelper : public ISplashHelper {
public:
    Engine::Vector2 SplashSize() const override { return SplashHelperImplementor().SplashSize(); }
    Engine::Ref<Engine::Texture> LoadSplash() override { return SplashHelperImplementor().LoadSplash(); }
    void UnloadSplash(Engine::Ref<Engine::Texture> texture) override {
        SplashHelperImplementor().UnloadSplash(texture);
    }

private:
    ISplashHelper& SplashHelperImplementor() const {
        if (!splashHelperImplementor) splashHelperImplementor = std::make_unique<SplashHelperAndroid>();
        return *splashHelperImplementor;
    }
    mutable std::unique_ptr<ISplashHelper> splashHelperImplementor;
};

namespace SplashHelperUtility {

// Type 0 shrinks the picture until it fits the screen, 1 makes it just fit, 2 makes it fill the screen.
Engine::Vector2 CalculateSplashSize(Engine::Vector2 textureSize, int splashType);

}

}
