#pragma once

#include <map>
#include <string>
#include <vector>

#include "framework/general/helpers/SingletonBehaviour.h"
#include "legacy/toolkit/brimFontData.h"

namespace Modules::Legacy {

// A language, or several that share their texts.
struct LanguageAsset {
    std::vector<std::string> languages; // "English"
    Ref<TextAsset> fontsAsset;          // a font's name a line
    Ref<TextAsset> textAsset;           // a key and its text a row
    std::string languageName;
    DESCRIBE(LanguageAsset, (), languages, fontsAsset, textAsset, languageName)
};

// Translates the texts of text meshes: each is looked up as a whole.
class LocalisationManager : public General::SingletonBehaviour<LocalisationManager> {
public:
    using Fonts = std::vector<Ref<brimFontData>>;
    static inline EventOf<LocalisationManager> OnLanguageChanged;
    // Another one whenever texts may be translated in another way.
    static int Edition() { return edition; }

    const std::map<std::string, std::string>& AllTexts();
    void SetKeysFile(Ref<TextAsset> value);
    // The key itself when there is no text for it.
    std::string GetTextByKey(const std::string& key);
    static std::string LocalizedStringOrSource(const std::string& source);

    const std::string& CurrentLanguageAssetLanguageName() const { return Current().languageName; }
    const std::vector<std::string>& CurrentLanguageAssetLanguages() const { return Current().languages; }
    const Fonts& DefaultLanguageFonts();
    const Fonts& CurrentLanguageFonts() const { return currentLanguageFonts; }
    // There are always as many as the default language has: the last one is repeated.
    void SetCurrentLanguageFonts(Fonts value);
    // Chooses the default one when nobody speaks the language.
    void ChangeLanguage(const std::string& language);

protected:
    void OnAwake() override;
    void OnDestroy() override;

private:
    // -1 is the default language.
    const LanguageAsset& Current() const {
        return currentLanguage < 0 ? defaultLanguageAsset : otherLanguagesAssets[currentLanguage];
    }
    Fonts ReadFonts(Ref<TextAsset> list) const;

    Ref<TextAsset> keysFile;
    LanguageAsset defaultLanguageAsset;
    std::vector<LanguageAsset> otherLanguagesAssets;
    Fonts fontsData;
    std::map<std::string, std::string> allTexts;
    bool areTextsRead = false;
    static inline int edition = 0;
    int currentLanguage = -1;
    Fonts defaultLanguageFonts, currentLanguageFonts;
    DESCRIBE(LocalisationManager, Engine::Component, keysFile, defaultLanguageAsset, otherLanguagesAssets, fontsData)
};

}
