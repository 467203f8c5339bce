#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/data/Text.h"

enum class LogLevel { Debug, Info, Warning, Error };

/// The one log of the game. Safe from every thread. No secret ever goes into a line.
class Log {
public:
    template <typename... Args>
    static void Debug(std::string_view format, const Args&... args) {
        Write(LogLevel::Debug, format, {TextArgument(args)...});
    }
    template <typename... Args>
    static void Info(std::string_view format, const Args&... args) {
        Write(LogLevel::Info, format, {TextArgument(args)...});
    }
    template <typename... Args>
    static void Warning(std::string_view format, const Args&... args) {
        Write(LogLevel::Warning, format, {TextArgument(args)...});
    }
    template <typename... Args>
    static void Error(std::string_view format, const Args&... args) {
        Write(LogLevel::Error, format, {TextArgument(args)...});
    }

    /// Lines below this level are dropped before they are put together.
    static void SetLevel(LogLevel least);

private:
    friend class LogCapture;
    static void Write(LogLevel level, std::string_view format, std::initializer_list<TextArgument> arguments);
};

/// Collects the lines that are logged while it lives, instead of printing them: for tests that expect one.
class LogCapture {
public:
    LogCapture();
    ~LogCapture();
    LogCapture(const LogCapture&) = delete;

    struct Line {
        LogLevel level;
        std::string text;
    };
    std::vector<Line> Lines() const;
    bool Contains(std::string_view part) const;
    int Count(LogLevel level) const;
};
