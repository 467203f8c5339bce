/*
 * Keeps the current configuration document and hands out its sheets as rows, which are built on
 * demand and cached by sheet name. Initialize has to come first; until then each sheet counts as
 * missing. VersionMatrix copies its numbers out of a sheet, so it needs a Rebuild after each new
 * document, and answers from that copy afterwards.
 */
#include "config/document/ConfigurationParser.h"

#include <unordered_map>

#include "engine/data/Json.h"
#include "engine/data/Log.h"

namespace {

// The cached rows point into this document, so it has to stay alive as long as they are read.
std::shared_ptr<const Json> configDataMap;
std::unordered_map<std::string, ConfigurationParser::Rows> cachedRowsMap;

std::vector<int> versionMatrixList;
int clientVersion = 85;

ConfigurationParser::Rows ReadRows(const std::string& sheetName, const Json& sheet) {
    ConfigurationParser::Rows rows;
    rows.reserve(sheet.Size());
    if (!sheet.IsList()) Log::Warning("Sheet {}: is no list of rows, reads as empty", sheetName);
    for (const Json& row : sheet.Items()) {
        // A bad entry is logged and skipped, so it doesn't cost the rest of the sheet.
        try {
            rows.push_back(std::make_shared<ConfigurationRow>(row));
        } catch (const BadCell& fault) {
            Log::Warning("Sheet {}, entry {}: {}", sheetName, rows.size() + 1, fault.what());
        }
    }
    return rows;
}

}  // namespace

void ConfigurationParser::Initialize(std::shared_ptr<const Json> configData) {
    // The cached rows go first, because they point into the document that the next line may
    // release.
    cachedRowsMap.clear();
    configDataMap = std::move(configData);
}

ConfigurationParser::Rows ConfigurationParser::GetList(const std::string& sheetName, bool forceRefresh) {
    if (forceRefresh) cachedRowsMap.erase(sheetName);
    if (auto cached = cachedRowsMap.find(sheetName); cached != cachedRowsMap.end()) return cached->second;

    const Json* sheet = configDataMap ? configDataMap->Find(sheetName) : nullptr;
    // The empty result isn't cached, so each further read of a missing sheet is logged again.
    if (!sheet) {
        Log::Error("Sheet NOT PRESENT ->  {}", sheetName);
        return {};
    }
    return cachedRowsMap[sheetName] = ReadRows(sheetName, *sheet);
}

ConfigurationParser::Rows ConfigurationParser::GetList(std::initializer_list<std::string> sheets) {
    Rows all;
    for (const std::string& sheet : sheets)
        for (const auto& row : GetList(sheet)) all.push_back(row);
    return all;
}

ConfigurationParser::Rows ConfigurationParser::GetListWithForcedRefresh(std::initializer_list<std::string> sheets) {
    // All the sheets are dropped before the first is read, then the ordinary read builds them
    // anew.
    for (const std::string& sheet : sheets) cachedRowsMap.erase(sheet);
    return GetList(sheets);
}

void VersionMatrix::Rebuild() {
    versionMatrixList.clear();
    for (const auto& row : ConfigurationParser::GetList("versionMatrixList")) versionMatrixList.push_back(row->GetInt("androidVersion"));
}

int VersionMatrix::GetClientVersionId(int versionId) {
    // Searches from the end, so the list is expected in ascending order. With 10, 20, 30 and
    // version 25 it skips 30 and returns index 1. A version below 10 gives 0, the same as the
    // first entry.
    for (size_t i = versionMatrixList.size(); i-- > 0;)
        if (versionMatrixList[i] <= versionId) return static_cast<int>(i);
    return 0;
}

void VersionMatrix::SetClientVersion(int versionCode) {
    clientVersion = versionCode;
}
int VersionMatrix::ClientVersion() {
    return clientVersion;
}
