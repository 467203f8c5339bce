#include "engine/storage/Files.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <filesystem>
#include <functional>
#include <mutex>

#include "engine/data/Log.h"

namespace fs = std::filesystem;

namespace {

std::mutex folderLock;
std::string playerFolder, gameFolder;

std::string UsersDataFolder() {
    const char* data = getenv("XDG_DATA_HOME");
    if (data && *data == '/') return std::string(data) + "/golf";
    const char* home = getenv("HOME");
    return std::string(home && *home ? home : "/tmp") + "/.local/share/golf";
}

std::string FolderBesideProgram() {
    std::error_code fault;
    return (fs::read_symlink("/proc/self/exe", fault).parent_path().parent_path() / "assets").string();
}

std::string Chosen(std::string& folder, std::string (*usual)()) {
    std::lock_guard lock(folderLock);
    if (folder.empty()) folder = usual();
    return folder;
}

void Choose(std::string& folder, std::string_view chosen) {
    std::lock_guard lock(folderLock);
    folder = chosen;
}

bool Failed(std::string_view what, const std::string& path, std::string_view why) {
    Log::Warning("Can't {} {}: {}", what, path, why);
    return false;
}
bool Failed(std::string_view what, const std::string& path) {
    return Failed(what, path, strerror(errno));
}

/// An open file, closed at the end of its scope.
class Handle {
public:
    Handle(const std::string& path, int flags, mode_t mode = 0644) : number(open(path.c_str(), flags | O_CLOEXEC, mode)) {}
    ~Handle() {
        if (number >= 0) close(number);
    }
    Handle(const Handle&) = delete;
    explicit operator bool() const { return number >= 0; }

    bool WriteAll(std::string_view bytes) const {
        while (!bytes.empty()) {
            ssize_t written = write(number, bytes.data(), bytes.size());
            if (written < 0 && errno == EINTR) continue;
            if (written < 0) return false;
            bytes.remove_prefix(static_cast<size_t>(written));
        }
        return true;
    }

    const int number;
};

/// Two threads that write the same file must not share its half-written copy.
std::mutex& WriterLock(const std::string& path) {
    static std::mutex locks[16];
    return locks[std::hash<std::string>()(path) % 16];
}

bool Replace(const std::string& path, std::string_view bytes, mode_t mode) {
    std::lock_guard lock(WriterLock(path));
    std::string folder = fs::path(path).parent_path().string();
    if (!folder.empty() && !Files::CreateFolder(folder)) return false;

    std::string fresh = path + ".new";
    unlink(fresh.c_str());  // one that a crash left behind would keep its own mode
    {
        Handle file(fresh, O_WRONLY | O_CREAT | O_EXCL, mode);
        if (!file || !file.WriteAll(bytes) || fsync(file.number) != 0) {
            Failed("write", path);
            unlink(fresh.c_str());
            return false;
        }
    }
    if (rename(fresh.c_str(), path.c_str()) != 0) {
        Failed("replace", path);
        unlink(fresh.c_str());
        return false;
    }
    // Only now does the new name survive a power cut.
    if (Handle parent(folder.empty() ? "." : folder, O_RDONLY | O_DIRECTORY); parent) fsync(parent.number);
    return true;
}

}  // namespace

std::string Files::PlayerFolder() {
    return Chosen(playerFolder, UsersDataFolder);
}
void Files::SetPlayerFolder(std::string_view folder) {
    Choose(playerFolder, folder);
}
std::string Files::GameFolder() {
    return Chosen(gameFolder, FolderBesideProgram);
}
void Files::SetGameFolder(std::string_view folder) {
    Choose(gameFolder, folder);
}

namespace {

constexpr size_t whole = std::string::npos;

std::optional<std::string> ReadFile(const std::string& path, size_t count, size_t most) {
    Handle file(path, O_RDONLY);
    if (!file) {
        if (errno != ENOENT && errno != ENOTDIR) Failed("read", path);
        return std::nullopt;
    }
    struct stat facts {};
    if (fstat(file.number, &facts) != 0 || !S_ISREG(facts.st_mode)) {
        Failed("read", path, "not a file");
        return std::nullopt;
    }
    const size_t size = std::min(static_cast<size_t>(facts.st_size), count);
    if (size > most) {
        Failed("read", path, "too large");
        return std::nullopt;
    }
    std::string bytes(size, '\0');
    size_t read = 0;
    while (read < size) {
        ssize_t got = ::read(file.number, bytes.data() + read, size - read);
        if (got < 0 && errno == EINTR) continue;
        if (got < 0) {
            Failed("read", path);
            return std::nullopt;
        }
        if (got == 0) break;
        read += static_cast<size_t>(got);
    }
    bytes.resize(read);
    return bytes;
}

}  // namespace

std::optional<std::string> Files::Read(const std::string& path, size_t most) {
    return ReadFile(path, whole, most);
}
std::optional<std::string> Files::ReadStart(const std::string& path, size_t count) {
    return ReadFile(path, count, count);
}

bool Files::Write(const std::string& path, std::string_view bytes) {
    return Replace(path, bytes, 0644);
}
bool Files::WriteSecret(const std::string& path, std::string_view bytes) {
    return Replace(path, bytes, 0600);
}
bool Files::WriteNewSecret(const std::string& path, std::string_view bytes) {
    const std::string own = path + "." + std::to_string(getpid());
    const bool isFirst = Replace(own, bytes, 0600) && link(own.c_str(), path.c_str()) == 0;
    unlink(own.c_str());
    return isFirst;
}

bool Files::Append(const std::string& path, std::string_view bytes) {
    std::string folder = fs::path(path).parent_path().string();
    if (!folder.empty() && !CreateFolder(folder)) return false;
    Handle file(path, O_WRONLY | O_CREAT | O_APPEND);
    return (file && file.WriteAll(bytes)) || Failed("append to", path);
}

bool Files::Exists(const std::string& path) {
    std::error_code fault;
    return fs::exists(path, fault);
}

bool Files::IsWritable(const std::string& path) {
    return access(path.c_str(), W_OK) == 0;
}

uint64_t Files::Size(const std::string& path) {
    std::error_code fault;
    uintmax_t size = fs::file_size(path, fault);
    return fault ? 0 : size;
}

bool Files::CreateFolder(const std::string& path) {
    std::error_code fault;
    fs::create_directories(path, fault);
    return !fault || Failed("create folder", path, fault.message());
}

bool Files::Move(const std::string& from, const std::string& to) {
    std::string folder = fs::path(to).parent_path().string();
    if (!folder.empty() && !CreateFolder(folder)) return false;
    std::error_code fault;
    fs::rename(from, to, fault);
    return !fault || Failed("move", from, fault.message());
}

bool Files::Delete(const std::string& path) {
    std::error_code fault;
    fs::remove_all(path, fault);
    return !fault || Failed("delete", path, fault.message());
}

std::vector<std::string> Files::List(const std::string& folder) {
    std::vector<std::string> files;
    std::error_code fault;
    auto options = fs::directory_options::skip_permission_denied | fs::directory_options::follow_directory_symlink;
    fs::recursive_directory_iterator entries(folder, options, fault), end;
    for (; !fault && entries != end; entries.increment(fault)) {
        std::error_code ignored;
        if (entries->is_regular_file(ignored)) files.push_back(entries->path().lexically_relative(folder).generic_string());
    }
    std::sort(files.begin(), files.end());
    return files;
}

uint64_t Files::FreeSpace(const std::string& folder) {
    // A folder that isn't there yet will lie where its first existing parent does.
    std::error_code fault;
    fs::path place = fs::absolute(folder, fault);
    while (!fs::exists(place, fault) && place.has_relative_path()) place = place.parent_path();
    fs::space_info space = fs::space(place, fault);
    return fault ? 0 : space.available;
}

std::optional<std::string> Files::Inside(const std::string& folder, std::string_view name) {
    if (name.empty() || name.find('\0') != std::string_view::npos) return std::nullopt;
    fs::path relative = fs::path(name).lexically_normal();
    if (relative.is_absolute() || relative == "." || *relative.begin() == "..") return std::nullopt;
    return (fs::path(folder) / relative).string();
}
