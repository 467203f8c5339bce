/*
 * Points the player's folder at a fresh temporary directory while an object lives, and back again
 * before deleting that directory.
 */
#include "engine/storage/TemporaryPlayerFolder.h"

#include <cstdlib>
#include <filesystem>

#include "engine/data/Expect.h"
#include "engine/storage/Files.h"
#include "engine/storage/Settings.h"

namespace {

// Pending settings are saved to the folder being left; their next use opens those of the new one.
void MoveTo(const std::string& folder) {
    Settings::Reopen();
    Files::SetPlayerFolder(folder);
}

}  // namespace

TemporaryPlayerFolder::TemporaryPlayerFolder() : before(Files::PlayerFolder()) {
    // mkdtemp() replaces the six X in place, so the path then names the real folder.
    path = (std::filesystem::temp_directory_path() / "player-XXXXXX").string();
    Expect(mkdtemp(path.data()) != nullptr, "no temporary folder");
    MoveTo(path);
}

TemporaryPlayerFolder::~TemporaryPlayerFolder() {
    MoveTo(before);
    Files::Delete(path);
}
