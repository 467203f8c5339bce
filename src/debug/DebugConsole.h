#pragma once

#include <string>

#include "engine/canvas/ScrollView.h"
#include "engine/canvas/Text.h"
#include "engine/data/Enumeration.h"

enum class ConsoleLogImportance { Verbose, Normal, Important, Warn, Error };
VALUE_NAMES(ConsoleLogImportance, Verbose, Normal, Important, Warn, Error)

/// What a page for developers did, at its lower edge: the last lines of it.
class DebugConsole final : public Component {
public:
    static constexpr int CONSOLE_MAX_LINES = 500;

    Ref<Text> tfConsole;
    Ref<ScrollView> consoleTransform;

    /// On the page, so many units high.
    static DebugConsole& On(SceneObject& page, float height);

    void LogOnConsole(const std::string& line, ConsoleLogImportance importance = ConsoleLogImportance::Normal);
    void LogOnConsole(const std::string& line, const std::string& colour);
    void LogLineBreak();
    const std::string& Lines() const { return text; }

private:
    void Show();
    std::string text;
};
