#pragma once

#include <string>

#include "engine/scene/Component.h"

// Components without any behaviour: scripts find them and ask them something.
namespace Modules::Halvex {

class ZkCountryCodeRegister : public Engine::Component {
public:
    static constexpr const char* LocalPlayerCountryCode = "BY";
    DESCRIBE(ZkCountryCodeRegister, Engine::Component)
};

class ZkApplicationVersionComparator : public Engine::Component {
public:
    static bool IsCurrentGameVersionLatest();
    DESCRIBE(ZkApplicationVersionComparator, Engine::Component)
};

class ZkApplicationWebViewController : public Engine::Component {
public:
    // Opens the page in the system's own browser, which has no use for the title.
    static void ShowUrlInApplication(const std::string& url, const std::string& title);
    DESCRIBE(ZkApplicationWebViewController, Engine::Component)
};

}
