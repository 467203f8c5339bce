/*
 * Writes a titled, coloured line at the log level that fits the message type; a disabled logger
 * returns before building any text.
 */
#include "core/log/CustomLogger.h"

#include "core/log/RichTextTag.h"
#include "engine/data/Log.h"

void CustomLogger::Log(std::string_view message, MessageType type) const {
    if (!Enabled) return;
    std::string line = myTitleString + RichTextTag::AddRichTextTags(message, {RichTextTag::Color(myTextColor)});
    switch (type) {
        // Passed as an argument, so braces in the message aren't taken for placeholders.
        case MessageType::Normal: return ::Log::Info("{}", line);
        case MessageType::Warning: return ::Log::Warning("{}", line);
        case MessageType::Error: return ::Log::Error("{}", line);
    }
}
