#include "debug/servers/DebugConsole.h"

#include <algorithm>

static const char* TagOf(ConsoleLogImportance importance) {
    switch (importance) {
        case ConsoleLogImportance::Verbose: return "<color=#a0a0a0>";
        case ConsoleLogImportance::Important: return "<color=green>";
        case ConsoleLogImportance::Warn: return "<color=yellow>";
        case ConsoleLogImportance::Error: return "<color=red>";
        default: return "<color=white>";
    }
}

void DebugConsole::Log(const std::string& line, ConsoleLogImportance importance) {
    if (text.size() >= 2) text += '\n';
    text += TagOf(importance) + line + "</color>";
    Trim();
}

void DebugConsole::BreakLine() {
    text += '\n';
    Trim();
}

void DebugConsole::Trim() {
    size_t start = 0;
    for (auto excess = std::ranges::count(text, '\n') - CONSOLE_MAX_LINES; excess > 0; excess--) start = text.find('\n', start) + 1;
    text.erase(0, start);
}
