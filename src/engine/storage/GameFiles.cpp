#include "engine/storage/GameFiles.h"

#include <algorithm>
#include <mutex>
#include <vector>

#include "engine/storage/Files.h"

namespace {

constexpr size_t whole = std::string::npos;

std::mutex guard;

std::map<std::string, GameFiles::Arrival>& Arrived() {
    static std::map<std::string, GameFiles::Arrival> arrived;
    return arrived;
}

std::vector<std::string>& MoreFolders() {
    static std::vector<std::string> folders;
    return folders;
}

std::vector<std::string> Folders() {
    std::vector<std::string> folders = {Files::GameFolder()};
    std::lock_guard lock(guard);
    folders.insert(folders.end(), MoreFolders().begin(), MoreFolders().end());
    return folders;
}

std::optional<std::string_view> Find(const std::string& name) {
    for (const auto& [title, arrival] : Arrived())
        if (auto file = arrival.files.find(name); file != arrival.files.end()) return file->second;
    return std::nullopt;
}

}  // namespace

std::optional<std::string> GameFiles::Read(const std::string& name) {
    return ReadStart(name, whole);
}
std::optional<std::string> GameFiles::ReadStart(const std::string& name, size_t count) {
    for (const std::string& folder : Folders()) {
        const std::string path = folder + "/" + name;
        if (std::optional<std::string> built = count == whole ? Files::Read(path) : Files::ReadStart(path, count)) return built;
    }
    std::lock_guard lock(guard);
    std::optional<std::string_view> bytes = Find(name);
    return bytes ? std::optional(std::string(bytes->substr(0, count))) : std::nullopt;
}

bool GameFiles::IsBuiltIn(const std::string& name) {
    return std::ranges::any_of(Folders(), [&](const std::string& folder) { return Files::Exists(folder + "/" + name); });
}

bool GameFiles::Exists(const std::string& name) {
    if (IsBuiltIn(name)) return true;
    std::lock_guard lock(guard);
    return Find(name).has_value();
}

void GameFiles::AddFolder(const std::string& folder) {
    std::lock_guard lock(guard);
    if (!std::ranges::count(MoreFolders(), folder)) MoreFolders().push_back(folder);
}

void GameFiles::Add(const std::string& title, Arrival arrival) {
    std::lock_guard lock(guard);
    Arrived()[title] = std::move(arrival);
}

void GameFiles::Remove(const std::string& title) {
    std::lock_guard lock(guard);
    Arrived().erase(title);
}

void GameFiles::ForgetAll() {
    std::lock_guard lock(guard);
    Arrived().clear();
    MoreFolders().clear();
}
