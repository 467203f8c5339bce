#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "config/ConfigurationHandlers.h"
#include "config/ConfigurationVersion.h"
#include "config/GeneralValues.h"
#include "engine/objects/Component.h"

class ConfigurationFiles;
class HttpRequest;
class Json;

/// Brings the newest configuration to the game: from the file server, from what was saved, or from what was built in.
/// However a load goes, it ends with usable data and DataReady. Lives in the first scene and stays.
class ConfigurationManager final : public Component, public ConfigurationHandlers, public GeneralValues {
public:
    int ClearBundleVersion = -1;                             // content packs of clients before this one are thrown away once
    std::vector<std::string> PromoSystems = {"Promotions"};  // names of the promotion files

    /// Null before the first scene is there.
    static ConfigurationManager* Instance();
    static inline bool IsUploadingConfig = false;

    /// Handlers and texts are there. False while a load is running.
    bool DataReady = false;
    /// After every load, when DataReady is true again.
    Event<> ConfigurationFileProcessed;

    /// Starts a load. While one is running, another one follows it.
    void CheckConfigurationFile();

    /// What a session start names as the newest version; a newer one is loaded at once.
    void OnSessionStateReceived(int latest_configuration);
    /// A newer version came up during the session: loaded when the player chooses a tier.
    void OnConfigChanged(int latest_configuration);
    /// True when a load began, which the player waits for behind the waiting popup.
    bool CheckIfConfigHasChangedAndUpdateIfNeeded();
    bool HasLastConfigDownloaded() const;
    /// The version of the files in use.
    int GetUsedConfigurationVersion() const;

    /// Where the content packs are: ends with a slash.
    std::string GetAssetBundlePath() const;
    const std::string& GetTreatABTestRawTextData() const { return treatABTestString; }
    /// The text of a promotion file.
    std::string GetKrPromoSystemData(const std::string& promoSystem) const;

    static int GetClientVersionId(int versionId);
    /// For scenes that are opened without a manager: the sheets that are built into the game.
    static void ParseJSONStatic();

    void OnWake() override;
    void OnStart() override;

private:
    Routine Load();
    Routine Download(std::shared_ptr<ConfigurationFiles> files, int version);
    ConfigurationFacts Facts(const HttpRequest* versionFile, const ConfigurationFiles& files) const;
    /// Reads the files from there and saves them, unless they are saved already. False when they aren't usable.
    bool Take(ConfigurationFiles& files, ConfigurationSource source);
    void Process(const ConfigurationFiles& files);
    void InitializeClientVersionIds();

    RoutineHandle load;
    bool areFilesSaved = true;  // false after a write that failed
    bool checkAgain = false, configHasChanged = false, firstBundleCrearAttempt = true;
    std::optional<int> usedVersion;      // of the files in use; the settings only tell the next start what lies on the disk
    int newestVersion = DEFAULT_LATEST;  // that is known of
    std::string treatABTestString;
    std::vector<std::pair<std::string, std::string>> promoTexts;
};
