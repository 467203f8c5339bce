#pragma once

#include <cstddef>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

/// Whole files, and the two folders of the game. Nothing here throws: a failure is a line in the log and `false` or nothing.
class Files {
public:
    /// What the game keeps for its player. In the user's data folder, unless start-up or a test chooses another one.
    static std::string PlayerFolder();
    static void SetPlayerFolder(std::string_view folder);
    /// What was built with the game; only read.
    static std::string GameFolder();
    static void SetGameFolder(std::string_view folder);

    /// Nothing, and no log line, when there is no such file.
    static std::optional<std::string> Read(const std::string& path, size_t most = size_t{1} << 30);
    /// At most so many of its first bytes.
    static std::optional<std::string> ReadStart(const std::string& path, size_t count);
    /// Makes the folders on the way. After a crash or a power cut the file is either the old one or the new one, whole.
    static bool Write(const std::string& path, std::string_view bytes);
    /// The same for a file that only its owner may read.
    static bool WriteSecret(const std::string& path, std::string_view bytes);
    /// Writes it only where there is none yet, whoever else tries the same at this moment. False when there is one.
    static bool WriteNewSecret(const std::string& path, std::string_view bytes);
    static bool Append(const std::string& path, std::string_view bytes);

    static bool Exists(const std::string& path);  // a file or a folder
    static bool IsWritable(const std::string& path);
    static uint64_t Size(const std::string& path);
    static bool CreateFolder(const std::string& path);
    static bool Move(const std::string& from, const std::string& to);  // replaces a file that is there
    /// A file, or a folder with all that is in it. True when it is gone.
    static bool Delete(const std::string& path);

    /// All files below the folder, sorted, as paths relative to it.
    static std::vector<std::string> List(const std::string& folder);
    /// Bytes that can still be written there.
    static uint64_t FreeSpace(const std::string& folder);

    /// The path of a name that came from outside; nothing when it would lead out of the folder.
    static std::optional<std::string> Inside(const std::string& folder, std::string_view name);
};
