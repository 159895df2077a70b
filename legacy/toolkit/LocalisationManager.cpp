#include "legacy/toolkit/LocalisationManager.h"

#include <algorithm>

#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "framework/general/helpers/CSVReader.h"
#include "legacy/SceneManager.h"

namespace Modules::Legacy {

DESCRIBED(LanguageAsset)
DESCRIBED(LocalisationManager)

void LocalisationManager::OnAwake() {
    if (!keysFile) keysFile = Current().textAsset;
    // A language may have been chosen already.
    if (currentLanguageFonts.empty()) currentLanguageFonts = DefaultLanguageFonts();
    SingletonBehaviour::OnAwake();
    edition++;
}

void LocalisationManager::OnDestroy() {
    SingletonBehaviour::OnDestroy();
    edition++;
}

// Whatever ends its lines.
static std::string LinesOf(const TextAsset& table) { return Text::Replace(table.GetText(), "\r", ""); }

void LocalisationManager::SetKeysFile(Ref<TextAsset> value) {
    if (keysFile == value) return;
    keysFile = value;
    areTextsRead = false;
    edition++;
}

const std::map<std::string, std::string>& LocalisationManager::AllTexts() {
    if (std::exchange(areTextsRead, true)) return allTexts;
    allTexts.clear();
    if (!keysFile) return allTexts;
    auto grid = General::CSVReader::SplitCsvGrid(LinesOf(*keysFile));
    for (std::size_t row = 0; !grid.empty() && row < grid[0].size(); row++) {
        std::string key = grid[0][row].value_or(""), text = grid.size() > 1 ? grid[1][row].value_or("") : "";
        if (key.empty()) continue;
        if (allTexts.contains(key))
            Log::Error("KEY ALLREADY EXISTS = " + key);
        else if (text.empty())
            Log::Warning("Null ref in key : " + key);
        else
            allTexts[key] = Text::Replace(Text::Replace(std::move(text), "%tag_line%", "\n"), "%tag_comma%", ",");
    }
    return allTexts;
}

std::string LocalisationManager::GetTextByKey(const std::string& key) {
    auto found = AllTexts().find(key);
    return found == allTexts.end() ? key : found->second;
}

std::string LocalisationManager::LocalizedStringOrSource(const std::string& source) {
    auto manager = ManagerOf<LocalisationManager>();
    return manager ? manager->GetTextByKey(source) : source;
}

LocalisationManager::Fonts LocalisationManager::ReadFonts(Ref<TextAsset> list) const {
    Fonts fonts;
    for (const std::string& name : General::CSVReader::SplitCsvGridByRows(LinesOf(*list))) {
        auto found = std::find_if(fontsData.begin(), fontsData.end(),
            [&](const auto& font) { return font && font->Name() == name + " data"; });
        if (found != fontsData.end()) fonts.push_back(*found);
    }
    return fonts;
}

const LocalisationManager::Fonts& LocalisationManager::DefaultLanguageFonts() {
    if (defaultLanguageFonts.empty() && !defaultLanguageAsset.languages.empty() && defaultLanguageAsset.textAsset &&
        defaultLanguageAsset.fontsAsset)
        defaultLanguageFonts = ReadFonts(defaultLanguageAsset.fontsAsset);
    return defaultLanguageFonts;
}

void LocalisationManager::SetCurrentLanguageFonts(Fonts value) {
    currentLanguageFonts = std::move(value);
    while (!currentLanguageFonts.empty() && currentLanguageFonts.size() < DefaultLanguageFonts().size())
        currentLanguageFonts.push_back(Ref(currentLanguageFonts.back()));
}

void LocalisationManager::ChangeLanguage(const std::string& language) {
    auto speaks = [&](const LanguageAsset& asset) {
        return std::find(asset.languages.begin(), asset.languages.end(), language) != asset.languages.end();
    };
    int chosen = -1;
    if (!speaks(defaultLanguageAsset)) {
        auto found = std::find_if(otherLanguagesAssets.begin(), otherLanguagesAssets.end(), speaks);
        if (found != otherLanguagesAssets.end()) chosen = static_cast<int>(found - otherLanguagesAssets.begin());
    }
    if (std::exchange(currentLanguage, chosen) == chosen) return;
    SetKeysFile(Current().textAsset);
    if (Current().fontsAsset) SetCurrentLanguageFonts(ReadFonts(Current().fontsAsset));
    OnLanguageChanged();
}

}
