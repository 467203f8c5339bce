#pragma once

#include <string>
#include <string_view>
#include <unordered_map>

#include "engine/objects/Component.h"

/// All texts of the game by key, in the language of the player's choice.
class LocalizationManager final : public Component {
public:
    /// Null before the first scene is there.
    static LocalizationManager* Instance();
    /// The text in the current language. A key without a text comes back as it is, so that a gap can be seen and named.
    static std::string GetLocaleString(std::string_view key);

    /// The current language was set: everything that shows texts asks for them again.
    Event<> changeLanguageDelegate;
    /// The player, or the device whose language the player follows, chose another language. For those who tell others about it.
    Event<> LanguageChosen;

    std::string GetLocaleStringWithLocale(std::string_view locale, std::string_view stringTag);
    /// Reads the saved translations, or those built into the game when there are none.
    void ReloadTexts();
    /// Whether there are texts for it, or (unless told not to look) for the language without its region.
    bool LanguageIsDefined(std::string_view langId, bool avoidCheckSubString) const;

    /// A language, or "system" to follow the device. Remembered from now on.
    void ChangeLanguage(const std::string& langId);
    const std::string& CurrentLangId() const { return currentLangId; }
    /// Falls back to English.
    void SetCurrentLangId(std::string_view langId);
    const std::string& SavedLangId() const { return savedLangId; }
    const std::string& SystemLangId() const { return systemLangId; }
    std::string CurrentLangID_TwoChars() const;

    void OnWake() override;
    void OnPause(bool paused) override;

private:
    using Texts = std::unordered_map<std::string, std::string>;
    const Texts* TextsFor(std::string_view locale) const;
    void ReadTexts(std::string_view translations);

    std::unordered_map<std::string, Texts> strings;  // by language
    std::string systemLangId = "en", currentLangId = "en", savedLangId = "system";
};
