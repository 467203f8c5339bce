#pragma once

#include <deque>
#include <functional>
#include <memory>
#include <mutex>
#include <source_location>
#include <string>
#include <string_view>
#include <vector>

#include "engine/data/Dates.h"
#include "engine/data/Text.h"
#include "engine/objects/Ref.h"

class SceneObject;

namespace Corvalen::Core::Logger {

enum class LogSeverity { Message = 0, Warning = 1, Error = 2 };

/// The place in the code that logged.
struct LogStackFrame {
    std::string MethodName, DeclaringType, ParameterSig, FileName;
    int LineNumber = 0;

    explicit LogStackFrame(const std::source_location& where);

    std::string FormattedMethodName() const { return DeclaringType + "." + MethodName + "(" + ParameterSig + ")"; }
    std::string FormattedFileName() const { return FileName + ":" + std::to_string(LineNumber); }
    std::string FormattedMethodNameWithFileName() const { return FormattedMethodName() + " (at " + FormattedFileName() + ")"; }
};

struct LogInfo {
    std::string Source;  // name of the scene object it is about, empty for none
    std::string Channel;
    LogSeverity Severity;
    std::string Message;
    LogStackFrame OriginatingSourceLocation;
    double RelativeTimeStamp;  // seconds since the processor was first used
    DateTime AbsoluteTimeStamp;

    std::string RelativeTimeStampAsString() const;
    std::string AbsoluteTimeStampAsString() const;
};

class ILogListener {
public:
    virtual ~ILogListener() = default;
    virtual void Log(const LogInfo& info) = 0;
};

class IFilter {
public:
    virtual ~IFilter() = default;
    virtual bool ShouldDiscardLog(std::string_view channel, const SceneObject* source, LogSeverity severity, std::string_view message) = 0;
};

/// Keeps the latest log messages with their origin, and hands them to listeners. Safe from every thread.
class LogProcessor {
public:
    static constexpr size_t MaxMessagesToKeep = 1000;
    /// Whether messages also go to the platform's log.
    static bool ForwardMessages;

    /// A message that a listener or filter logs in turn is dropped.
    static void Log(std::string_view channel, const SceneObject* source, LogSeverity severity, std::string_view message,
                    std::initializer_list<TextArgument> arguments = {},
                    const std::source_location& where = std::source_location::current());

    /// The listener leaves by ceasing to exist. On request it first gets the messages that are kept, oldest first.
    static void AddLogListener(const std::shared_ptr<ILogListener>& listener, bool populateWithExistingMessages);
    static void AddFilter(std::shared_ptr<IFilter> filter);
};

}  // namespace Corvalen::Core::Logger
