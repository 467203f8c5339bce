#pragma once

#include <string>
#include <string_view>

#include "config/document/RecordTable.h"
#include "config/handlers/ConfigHandler.h"

/// A language that players can choose.
struct LanguageConfig {
    std::string id;
    std::string countryCode;
    std::string languageName;  // in the language itself
    std::string languageIcon;
};

class LanguagesConfigurationHandler final : public ConfigHandler {
public:
    void OnConfigFileProcessed() override;
    /// In the order of the sheet.
    const RecordTable<std::string, LanguageConfig>& LanguageDictionary() const { return languages; }
    /// One of "countryCode", "languageName" and "languageIcon"; empty for a language that isn't offered.
    std::string GetLanguageData(std::string_view langId, std::string_view id) const;

private:
    RecordTable<std::string, LanguageConfig> languages;
};
