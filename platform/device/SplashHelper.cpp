#include "platform/device/SplashHelper.h"

#include <thread>

#include "engine/core/Errors.h"
#include "engine/core/Text.h"
#include "engine/device/Application.h"
#include "engine/device/WebRequest.h"
#include "framework/general/assets/PathUtils.h"
#include "platform/device/ZkAndroidJavaSingletone.h"

namespace Modules::General::Utilities {

using Engine::Ref;
using Engine::Texture;
using Engine::Vector2;

Ref<Texture> SplashHelperAndroid::LoadSplash() {
    std::string package = PathUtils::RemoveLastPathComponent(PathUtils::GetDataRoot());
    auto request = Engine::WebRequest::Get(PathUtils::AppendPathComponent(package, FileName));
    request.Start();
    while (!request.IsDone()) std::this_thread::sleep_for(std::chrono::microseconds(200));
    if (request.IsNetworkError() || request.Status() >= 400) return {};

    auto texture = Engine::Make<Texture>(4, 4);
    if (!texture->Decode(request.Body())) return {};
    texture->SetWrap(Engine::WrapMode::Clamp);
    textureSize = {texture->Width(), texture->Height()};
    return texture;
}

Vector2 SplashHelperAndroid::SplashSize() const {
    if (textureSize.x == 0) return Vector2(0);
    int type = ZkAndroidJavaSingletone<Utilities>::CallStatic<int>("UtilitiesGetMetaDataInt", "splash-mode");
    return SplashHelperUtility::CalculateSplashSize(textureSize, type);
}

[[noreturn]] static void ThrowMissing() {
    throw Engine::NotImplementedError("The method or operation is not implemented.");
}
Vector2 SplashHelperDummy::SplashSize() const { ThrowMissing(); }
Ref<Texture> SplashHelperDummy::LoadSplash() { ThrowMissing(); }
void SplashHelperDummy::UnloadSplash(Ref<Texture>) { ThrowMissing(); }

Vector2 SplashHelperUtility::CalculateSplashSize(Vector2 textureSize, int splashType) {
    Vector2 ratios = textureSize / Engine::Application::ScreenSize();
    switch (splashType) {
    case 0: return textureSize / std::max({ratios.x, ratios.y, 1.0f});
    case 1: return textureSize / std::max(ratios.x, ratios.y);
    case 2: return textureSize / std::min(ratios.x, ratios.y);
    }
    throw Engine::NotImplementedError(
        Engine::Text::Format("Splash type with value {0} not implemented!", {std::to_string(splashType)}));
}

}
