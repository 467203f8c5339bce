#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

class Json;

/// The files of one configuration: four that every version has, and one for each promotion system.
///
/// They come from the file server, from the player's folder or from the game itself. Whoever delivered a file, it only counts when its
/// content is of the right kind: an error page never replaces a file that works, nor do sheets without which nobody can play.
class ConfigurationFiles {
public:
    static constexpr const char* VALUE_MAP_FILE = "ValueMap.json";
    static constexpr const char* GAME_CONFIG_FILE = "GameConfiguration.json";
    static constexpr const char* LOCALIZATION_FILE = "translations.xml";
    static constexpr const char* TREAT_AB_TEST_FILE = "TreatABTestConfiguration.xml";

    struct File {
        std::string savedName;   // in the player's folder
        std::string serverName;  // in the version's folder of the file server, and among the files built into the game
        std::string text;
    };

    explicit ConfigurationFiles(const std::vector<std::string>& promotions = {});

    std::vector<File>& All() { return files; }
    const std::string& Text(std::string_view savedName) const;
    /// The "gameConfig" object of the game configuration; null when the files aren't valid.
    std::shared_ptr<const Json> GameConfig() const { return gameConfig; }

    /// Whether every file has a content of its kind. Names those that don't in the log.
    bool Validate(std::string_view source);

    bool AreSaved() const;
    bool LoadSaved();
    bool LoadBuiltIn();
    /// False when one of them couldn't be written.
    bool Save() const;

private:
    bool IsValid(const File& file);

    std::vector<File> files;
    std::shared_ptr<const Json> gameConfig;
};
