#pragma once

#include <string>
#include <string_view>

#include "engine/math/Color.h"

/// Writes log lines with a title in front and the message in one colour.
class CustomLogger {
public:
    enum class MessageType { Normal = 0, Warning = 1, Error = 2 };

    /// The title may carry mark-up itself.
    CustomLogger(std::string titleText, const Color& textColor) : myTitleString(std::move(titleText)), myTextColor(textColor) {}

    void Log(std::string_view message, MessageType type = MessageType::Normal) const;

    bool Enabled = true;

private:
    std::string myTitleString;
    Color myTextColor;
};

/// The utility library's log facade: silent in this build.
class KDTLog {
public:
    static void Info(std::string_view) {}
    static void Warning(std::string_view) {}
    static void Error(std::string_view) {}
};
