#pragma once

#include <string>

#include "engine/data/Enumeration.h"

enum class ConsoleLogImportance { Verbose, Normal, Important, Warn, Error };
VALUE_NAMES(ConsoleLogImportance, Verbose, Normal, Important, Warn, Error)

/// What a page for developers did, as a rich text: the last lines of it.
class DebugConsole {
public:
    static constexpr int CONSOLE_MAX_LINES = 500;

    void Log(const std::string& line, ConsoleLogImportance importance = ConsoleLogImportance::Normal);
    void BreakLine();
    const std::string& Text() const { return text; }

private:
    void Trim();
    std::string text;
};
