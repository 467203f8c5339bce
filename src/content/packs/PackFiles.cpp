/*
 * Puts the files of a pack into the game under a title and takes them out again. Add hands all
 * files to GameFiles, then sorts them by folder into layouts and assets and notes both in one map
 * by title. Remove does nothing without that note, so what AddUnpackedCourses brings, which has no
 * title, can't be taken out by it.
 */
#include "content/packs/PackFiles.h"

#include <algorithm>
#include <map>
#include <vector>

#include "content/packs/Pack.h"
#include "engine/objects/Asset.h"
#include "engine/objects/Layout.h"
#include "engine/storage/Files.h"
#include "engine/storage/GameFiles.h"

namespace {

// As the game's own folder is divided
constexpr const char* layoutFolders[] = {"scenes", "courses", "objects"};
constexpr const char* assetFolders[] = {"graphs", "data"};

struct Known {
    std::vector<std::string> layouts;
    std::vector<Ref<Asset>> assets;
};
std::map<std::string, Known>& KnownByTitle() {
    static std::map<std::string, Known> known;
    return known;
}

// The "/" must follow the folder's name at once: "data/a.xml" passes, "database/a.xml" does not.
bool IsIn(std::string_view file, const auto& folders) {
    return file.ends_with(".xml") && std::ranges::any_of(folders, [&](std::string_view folder) {
               return file.starts_with(folder) && file.substr(folder.size()).starts_with('/');
           });
}

// "courses/lake/hole1.xml" gives "hole1"; without a "/", rfind gives npos, and npos + 1 wraps to
// 0, the start.
std::string LayoutName(std::string_view file) {
    const size_t from = file.rfind('/') + 1;
    return std::string(file.substr(from, file.rfind('.') - from));
}

}  // namespace

void PackFiles::Add(const std::string& title, const std::shared_ptr<const Corvalen::ZOAssetBundles::Pack>& pack) {
    Remove(title);
    // The arrival holds the pack too, as the bytes are only views into it.
    GameFiles::Arrival arrival{{}, pack};
    for (const auto& [name, bytes] : pack->Entries()) arrival.files.emplace(name, bytes);
    GameFiles::Add(title, std::move(arrival));

    // Made even when the pack has no layout or asset, or Remove would return before it reaches
    // GameFiles.
    Known& known = KnownByTitle()[title];
    for (const auto& [name, bytes] : pack->Entries()) {
        if (IsIn(name, layoutFolders)) {
            Layout::AddFile(name);
            known.layouts.push_back(LayoutName(name));
        } else if (IsIn(name, assetFolders)) {
            const std::vector<Ref<Asset>> assets = Assets::LoadText(bytes, name);
            known.assets.insert(known.assets.end(), assets.begin(), assets.end());
        }
    }
}

void PackFiles::Remove(const std::string& title) {
    const auto known = KnownByTitle().extract(title);
    if (!known) return;
    for (const std::string& layout : known.mapped().layouts) Layout::Forget(layout);
    for (const Ref<Asset>& asset : known.mapped().assets)
        if (asset) Assets::Unload(*asset);
    GameFiles::Remove(title);
}

void PackFiles::AddUnpackedCourses() {
    const std::string folder = Files::GameFolder() + "/../lands";
    GameFiles::AddFolder(folder);
    for (const char* part : layoutFolders) Layout::AddFolder(folder + "/" + part);
    for (const char* part : assetFolders) Assets::LoadFolder(folder + "/" + part);
}
