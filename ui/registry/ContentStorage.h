#pragma once

#include <map>

#include "engine/core/Errors.h"
#include "engine/core/Type.h"
#include "framework/general/assets/AssetLink.h"
#include "framework/general/settings/ScriptableSingleton.h"
#include "ui/registry/ContentTypes.h"

namespace Game {

// One entry of the registry: what it is, and whether copies of it come from a pool.
struct AssetLinkWrapper {
    Modules::General::AssetLink link;
    bool shouldUsePool = false;
    int preInstantiateCount = 0;

    DESCRIBE(AssetLinkWrapper, (), link, shouldUsePool, preInstantiateCount)
};

// What the names in ContentTypes.h stand for. Assets are loaded when they are first asked for; what is missing is
// empty.
class ContentStorage : public Modules::General::SerializedScriptableSingleton<ContentStorage> {
public:
    template <class T> AssetLinkWrapper* LinkWrapperByType(T value) {
        auto& links = LinksFor(value);
        auto found = links.find(value);
        return found == links.end() ? nullptr : &found->second;
    }
    // The object template, ready to be copied.
    template <class T> Engine::Ref<Engine::SceneObject> PrefabByType(T value) {
        return LoadObjectFromLinkWrapper(LinkWrapperByType(value));
    }
    // The same for whoever can't do without it.
    template <class T> Engine::Ref<Engine::SceneObject> NeededPrefab(T value) {
        if (auto prefab = PrefabByType(value)) return prefab;
        throw Engine::ArgumentNullError("ContentStorage.json names no template for " + Engine::NameOf(value), "prefab");
    }
    // The asset as it is: a font, a material, a sound.
    template <class T> Engine::Ref<Engine::Object> OriginalObjectByType(T value) {
        return LoadOriginalObjectFromLinkWrapper(LinkWrapperByType(value));
    }

    Engine::Ref<Engine::SceneObject> LoadObjectFromLinkWrapper(AssetLinkWrapper* wrapper);
    Engine::Ref<Engine::Object> LoadOriginalObjectFromLinkWrapper(AssetLinkWrapper* wrapper);

    // Fills the pools of screens and common templates, once, when the application starts.
    void InitializatePools();

private:
    auto& LinksFor(GuiScreenType) { return screens; }
    auto& LinksFor(CommonPrefabType) { return prefabs; }
    auto& LinksFor(SoundType) { return sounds; }
    auto& LinksFor(EffectType) { return effects; }
    auto& LinksFor(FontType) { return fonts; }
    auto& LinksFor(MaterialType) { return materials; }
    auto& LinksFor(GuiPopupType) { return popups; }
    auto& LinksFor(GameplayInputType) { return gameplayInputs; }
    template <class T> void TryInitializatePoolAtStart(std::map<T, AssetLinkWrapper>& links);

    std::map<CommonPrefabType, AssetLinkWrapper> prefabs;
    std::map<GuiScreenType, AssetLinkWrapper> screens;
    std::map<GuiPopupType, AssetLinkWrapper> popups;
    std::map<SoundType, AssetLinkWrapper> sounds;
    std::map<EffectType, AssetLinkWrapper> effects;
    std::map<FontType, AssetLinkWrapper> fonts;
    std::map<MaterialType, AssetLinkWrapper> materials;
    std::map<GameplayInputType, AssetLinkWrapper> gameplayInputs;

    DESCRIBE(ContentStorage, SerializedScriptableSingleton<ContentStorage>, prefabs, screens, popups, sounds, effects,
        fonts, materials, gameplayInputs)
};

}
