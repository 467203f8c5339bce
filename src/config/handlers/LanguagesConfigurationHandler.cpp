/*
 * Reads the list of languages into a table keyed by a text id, and hands out single fields of a
 * language by the field's name.
 */
#include "config/handlers/LanguagesConfigurationHandler.h"

#include "config/document/Sheet.h"

namespace {

Sheet<LanguageConfig> LanguageSheet() {
    return Sheet<LanguageConfig>("languageList")
        .Column("id", &LanguageConfig::id)
        .Column("countryCode", &LanguageConfig::countryCode)
        .Column("languageName", &LanguageConfig::languageName)
        .Column("languageIcon", &LanguageConfig::languageIcon);
}

}  // namespace

void LanguagesConfigurationHandler::OnConfigFileProcessed() {
    languages = LanguageSheet().ReadTable(&LanguageConfig::id);
}

// The result is a copy. An unknown language and an unknown field name both give an empty string,
// so a caller can't tell them apart, nor from a cell that is empty. The field names are compared
// exactly.
std::string LanguagesConfigurationHandler::GetLanguageData(std::string_view langId, std::string_view id) const {
    const LanguageConfig* language = languages.Find(langId);
    if (!language) return {};
    return id == "countryCode"    ? language->countryCode
           : id == "languageName" ? language->languageName
           : id == "languageIcon" ? language->languageIcon
                                  : "";
}
