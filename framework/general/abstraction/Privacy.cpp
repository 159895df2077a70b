#include "framework/general/abstraction/Privacy.h"

#include "engine/core/Errors.h"

namespace Modules::General::Abstraction {

PopupContentTexts* PrivacyPopupContentTexts::OfType(SystemPopupType systemPopupType) {
    switch (systemPopupType) {
    case SystemPopupType::None: return nullptr;
    case SystemPopupType::First: return &FirstSystemPopupContentTexts();
    case SystemPopupType::Second: return &SecondSystemPopupContentTexts();
    }
    throw Engine::ArgumentOutOfRangeError("systemPopupType");
}

}
