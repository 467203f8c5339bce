#include "engine/storage/GameFiles.h"

#include <mutex>

#include "engine/storage/Files.h"

namespace {

std::mutex guard;

std::map<std::string, GameFiles::Arrival>& Arrived() {
    static std::map<std::string, GameFiles::Arrival> arrived;
    return arrived;
}

std::optional<std::string_view> Find(const std::string& name) {
    for (const auto& [title, arrival] : Arrived())
        if (auto file = arrival.files.find(name); file != arrival.files.end()) return file->second;
    return std::nullopt;
}

}  // namespace

std::optional<std::string> GameFiles::Read(const std::string& name) {
    if (std::optional<std::string> built = Files::Read(Files::GameFolder() + "/" + name)) return built;
    std::lock_guard lock(guard);
    std::optional<std::string_view> bytes = Find(name);
    return bytes ? std::optional(std::string(*bytes)) : std::nullopt;
}

bool GameFiles::Exists(const std::string& name) {
    if (Files::Exists(Files::GameFolder() + "/" + name)) return true;
    std::lock_guard lock(guard);
    return Find(name).has_value();
}

void GameFiles::Add(const std::string& title, Arrival arrival) {
    std::lock_guard lock(guard);
    Arrived()[title] = std::move(arrival);
}

void GameFiles::Remove(const std::string& title) {
    std::lock_guard lock(guard);
    Arrived().erase(title);
}
