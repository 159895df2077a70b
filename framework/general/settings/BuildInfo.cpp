#include "framework/general/settings/BuildInfo.h"

#include "engine/assets/Resources.h"
#include "engine/core/Json.h"
#include "engine/core/Log.h"

namespace Modules::General::BuildInfo {

namespace {

std::map<std::string, std::string> Read() {
    if (!Engine::Resources::Has(BuildInfoFileResourcePath)) return {};
    auto file = Engine::Resources::Load<Engine::TextAsset>(BuildInfoFileResourcePath);
    if (!file) return {};
    try {
        return Engine::Json::Read<std::map<std::string, std::string>>(file->GetText());
    } catch (const Engine::FormatError&) {
        Engine::Log::Exception(std::current_exception(), BuildInfoFileResourcePath);
        return {};
    }
}

}

const std::map<std::string, std::string>& BuildInfoDictionary() {
    static const auto dictionary = Read();
    return dictionary;
}

std::string GetInfoByKey(const std::string& key) {
    auto found = BuildInfoDictionary().find(key);
    return found == BuildInfoDictionary().end() ? "" : found->second;
}

}
