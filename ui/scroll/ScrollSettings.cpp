#include "ui/scroll/ScrollSettings.h"

#include "engine/assets/Resources.h"

namespace Game {

DESCRIBED(ScrollSettings)

Engine::Ref<ScrollSettings> ScrollSettings::Get() {
    static constexpr const char* Path = "Settings/ScrollSettings";
    static Engine::Ref<ScrollSettings> settings;
    if (!settings && Engine::Resources::Has(Path)) settings = Engine::Resources::Load<ScrollSettings>(Path);
    if (!settings) settings = Engine::Make<ScrollSettings>();
    return settings;
}

}
