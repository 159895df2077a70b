#include "framework/general/settings/Deployment.h"

#include <cstdlib>
#include <mutex>
#include <regex>
#include <set>

#include "engine/core/JsonNode.h"
#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/device/Files.h"

namespace Modules::General::Deployment {

static std::string Environment(const std::string& name) {
    const char* value = std::getenv(name.c_str());
    return value ? value : "";
}

static Engine::JsonNode ReadFile() {
    std::filesystem::path file = Environment("FACETS_DEPLOYMENT");
    if (file.empty()) file = Engine::Files::UserFolder("XDG_CONFIG_HOME", ".config") / "facets" / "deployment.json";
    try {
        if (Engine::Files::Exists(file)) return Engine::JsonNode::Parse(Engine::Files::ReadText(file));
    } catch (const std::exception&) {
        // Its text may hold secrets, so the log tells only where it is.
        Engine::Log::Error("The deployment file '" + file.string() + "' can't be read.");
    }
    return {};
}

std::string Get(const std::string& name) {
    if (std::string value = Environment("FACETS_" + Engine::Text::ToUpper(Engine::Text::Replace(name, ".", "_")));
        !value.empty())
        return value;
    static const Engine::JsonNode file = ReadFile();
    const Engine::JsonNode* found = file.Find(name);
    return found && found->IsText() ? found->Text() : "";
}

std::string GetSecureAddress(const std::string& name, const std::string& service) {
    std::string address = Get(name);
    static const std::regex secure(R"(https://[^/?#\s]\S*|http://(127\.0\.0\.1|localhost)(:\d+)?([/?#]\S*)?)");
    if (std::regex_match(address, secure)) return address.substr(0, address.find_last_not_of('/') + 1);
    static std::mutex lock;
    static std::set<std::string> told;
    std::lock_guard guard(lock);
    if (told.insert(name).second)
        Engine::Log::Information(service +
            (address.empty() ? " is off: its address isn't set." : " is off: its address must start with https://."));
    return {};
}

}
