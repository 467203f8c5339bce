#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

/// The files that the game reads by name, such as "courses/forest_brook.mesh": those that were built with it, and those that came later.
/// Names are paths with "/". Reading works on any thread.
class GameFiles {
public:
    /// Nothing, and no log line, when there is none.
    static std::optional<std::string> Read(const std::string& name);
    /// At most so many of its first bytes.
    static std::optional<std::string> ReadStart(const std::string& name, size_t count);
    static bool Exists(const std::string& name);
    /// It didn't have to come.
    static bool IsBuiltIn(const std::string& name);
    /// One more folder with files like the game's own, where tools and tests find what players would download.
    static void AddFolder(const std::string& folder);

    /// What came later, in memory; `keeper` is held as long as the views are needed.
    struct Arrival {
        std::map<std::string, std::string_view, std::less<>> files;
        std::shared_ptr<const void> keeper;
    };
    /// Until `Remove`; in place of an earlier one with this title. What was built with the game can't be replaced.
    static void Add(const std::string& title, Arrival arrival);
    static void Remove(const std::string& title);

    /// Only what was built with the game is left.
    static void ForgetAll();
};
