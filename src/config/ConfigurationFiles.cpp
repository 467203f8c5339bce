#include "config/ConfigurationFiles.h"

#include <algorithm>

#include "core/text/XMLReader.h"
#include "engine/data/Json.h"
#include "engine/data/Log.h"
#include "engine/storage/Files.h"

namespace {

constexpr size_t mostBytes = 32 << 20;
// Files of two versions must never stand side by side: all are written under other names first, then a mark, and then they take their
// places.
constexpr const char *fresh = ".new", *areAllWritten = "configuration.written";

// With one of them empty there would be nowhere to play, nothing to play with, or opponents who don't think.
constexpr const char* neededSheets[] = {"envs", "holes", "playerMatchesList", "club", "customizationList", "newCoefficients"};

std::string SavedPath(const std::string& name) {
    return Files::PlayerFolder() + "/" + name;
}

/// Also what was broken off in the middle: nothing is lost by doing it again.
bool TakePlaces(const std::vector<ConfigurationFiles::File>& files) {
    const auto isInPlace = [](const ConfigurationFiles::File& file) {
        const std::string path = SavedPath(file.savedName);
        return !Files::Exists(path + fresh) || Files::Move(path + fresh, path);
    };
    return std::ranges::all_of(files, isInPlace) && Files::Delete(SavedPath(areAllWritten));
}

bool HasLanguage(std::string_view translations) {
    const auto root = KDT::XML::XMLReader::read(translations);
    if (root->children.empty()) return false;
    const auto& languages = root->children[0]->children;
    return std::any_of(languages.begin(), languages.end(),
                       [](const auto& language) { return language->attributes.contains("id") && !language->children.empty(); });
}

}  // namespace

ConfigurationFiles::ConfigurationFiles(const std::vector<std::string>& promotions) {
    for (const char* name : {VALUE_MAP_FILE, GAME_CONFIG_FILE, LOCALIZATION_FILE, TREAT_AB_TEST_FILE}) files.push_back({name, name, ""});
    for (const std::string& name : promotions) files.push_back({name, name + ".xml", ""});
    if (Files::Exists(SavedPath(areAllWritten))) TakePlaces(files);
}

const std::string& ConfigurationFiles::Text(std::string_view savedName) const {
    static const std::string none;
    auto found = std::find_if(files.begin(), files.end(), [&](const File& file) { return file.savedName == savedName; });
    return found == files.end() ? none : found->text;
}

bool ConfigurationFiles::Validate(std::string_view source) {
    gameConfig = nullptr;
    bool valid = true;
    for (const File& file : files) {
        if (IsValid(file)) continue;
        Log::Warning("Configuration file {} ({}): not usable", file.savedName, source);
        valid = false;
    }
    return valid;
}

bool ConfigurationFiles::IsValid(const File& file) {
    if (file.text.empty()) return false;
    if (file.savedName == LOCALIZATION_FILE) return HasLanguage(file.text);
    if (file.savedName != GAME_CONFIG_FILE) return true;

    std::string fault;
    std::optional<Json> document = Json::Parse(file.text, &fault);
    if (!document) Log::Warning("{}: {}", GAME_CONFIG_FILE, fault);
    if (!document) return false;
    for (const char* sheet : neededSheets) {
        if (!(*document)["gameConfig"][sheet].Items().empty()) continue;
        Log::Warning("{}: nobody can play without the sheet {}", GAME_CONFIG_FILE, sheet);
        return false;
    }
    const auto shared = std::make_shared<const Json>(std::move(*document));
    gameConfig = std::shared_ptr<const Json>(shared, &(*shared)["gameConfig"]);
    return true;
}

bool ConfigurationFiles::AreSaved() const {
    return std::all_of(files.begin(), files.end(), [](const File& file) { return Files::Exists(SavedPath(file.savedName)); });
}

bool ConfigurationFiles::LoadSaved() {
    for (File& file : files) file.text = Files::Read(SavedPath(file.savedName), mostBytes).value_or("");
    return Validate("saved");
}

bool ConfigurationFiles::LoadBuiltIn() {
    for (File& file : files) file.text = Files::Read(Files::GameFolder() + "/config/" + file.serverName, mostBytes).value_or("");
    return Validate("built in");
}

bool ConfigurationFiles::Save() const {
    const auto isWritten = [](const File& file) { return Files::Write(SavedPath(file.savedName) + fresh, file.text); };
    if (std::ranges::all_of(files, isWritten) && Files::Write(SavedPath(areAllWritten), "")) return TakePlaces(files);
    for (const File& file : files) Files::Delete(SavedPath(file.savedName) + fresh);
    return false;
}
