#include "debug/DebugConsole.h"

#include <algorithm>

#include "engine/objects/Layout.h"

REGISTER(DebugConsole) {
    FIELDS(tfConsole, consoleTransform);
}

DebugConsole& DebugConsole::On(SceneObject& page, float height) {
    SceneObject& panel = *Layout::Create("debugConsole", &page);
    RectPlace::Of(panel).SetHeight(height);
    return *panel.Get<DebugConsole>();
}

static const char* ColourOf(ConsoleLogImportance importance) {
    switch (importance) {
        case ConsoleLogImportance::Verbose: return "#a0a0a0";
        case ConsoleLogImportance::Important: return "green";
        case ConsoleLogImportance::Warn: return "yellow";
        case ConsoleLogImportance::Error: return "red";
        default: return "white";
    }
}

void DebugConsole::LogOnConsole(const std::string& line, ConsoleLogImportance importance) {
    LogOnConsole(line, ColourOf(importance));
}

void DebugConsole::LogOnConsole(const std::string& line, const std::string& colour) {
    if (text.size() >= 2) text += '\n';
    text += "<color=" + colour + ">" + line + "</color>";
    Show();
    if (consoleTransform) consoleTransform->ScrollToBottom();
}

void DebugConsole::LogLineBreak() {
    text += '\n';
    Show();
}

void DebugConsole::Show() {
    size_t start = 0;
    for (auto excess = std::ranges::count(text, '\n') - CONSOLE_MAX_LINES; excess > 0; excess--) start = text.find('\n', start) + 1;
    text.erase(0, start);
    if (tfConsole) tfConsole->SetRichText(text);
}
