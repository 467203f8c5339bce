#pragma once

#include <initializer_list>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "config/document/ConfigurationRow.h"

/// The sheets of the configuration in use, as rows. Handlers read them while they are built; nobody keeps a row.
class ConfigurationParser {
public:
    using Rows = std::vector<std::shared_ptr<const ConfigurationRow>>;

    /// Takes over the "gameConfig" object of a document. Rows read before are no longer valid.
    static void Initialize(std::shared_ptr<const Json> configData);

    /// The rows are made at the first read of a sheet and shared. A missing sheet is logged and reads as empty.
    static Rows GetList(const std::string& sheetName, bool forceRefresh = false);
    /// The rows of several sheets, one sheet after the other.
    static Rows GetList(std::initializer_list<std::string> sheets);
    static Rows GetListWithForcedRefresh(std::initializer_list<std::string> sheets);
};

/// Which released versions of the game there are. Sheets name the versions that a row is for by their index in this list.
class VersionMatrix {
public:
    /// Reads the sheet "versionMatrixList".
    static void Rebuild();

    /// The index of the last released version that isn't newer; 0 when there is none.
    static int GetClientVersionId(int versionId);

    /// The version code of this game: set at start-up, before the first configuration.
    static void SetClientVersion(int versionCode);
    static int ClientVersion();
    /// The index of this game's own version.
    static int Current() { return GetClientVersionId(ClientVersion()); }
};
