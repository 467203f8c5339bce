/*
 * Runs each message through the filters, stores it with its origin and times, and hands it to the
 * listeners and, if wanted, to the platform's log. One shared state holds all this behind one
 * lock, which stays held while filters and listeners run. A flag in that state marks a delivery in
 * progress, so messages logged from inside it are dropped.
 */
#include "core/log/LogProcessor.h"

#include <algorithm>

#include "engine/data/Log.h"
#include "engine/data/Meanwhile.h"
#include "engine/data/Numbers.h"
#include "engine/objects/SceneObject.h"
#include "engine/time/Clocks.h"

namespace Corvalen::Core::Logger {

namespace {

struct State {
    // Recursive, because a listener or filter may call back into the processor on the same thread;
    // a plain mutex would deadlock there.
    std::recursive_mutex guard;
    std::vector<std::weak_ptr<ILogListener>> listeners;
    std::vector<std::shared_ptr<IFilter>> filters;
    std::deque<LogInfo> recentMessages;
    double start = RealTime::Now();
    bool isLogging = false;  // what listeners and filters say about the message that they were handed is dropped
};

State& TheState() {
    static State state;
    return state;
}

void Forward(const LogInfo& info) {
    switch (info.Severity) {
        case LogSeverity::Message: return ::Log::Info("[{}] {}", info.Channel, info.Message);
        case LogSeverity::Warning: return ::Log::Warning("[{}] {}", info.Channel, info.Message);
        case LogSeverity::Error: return ::Log::Error("[{}] {}", info.Channel, info.Message);
    }
}

}  // namespace

bool LogProcessor::ForwardMessages = true;

/// Takes "void Space::Type::Method(int, bool) const" apart.
LogStackFrame::LogStackFrame(const std::source_location& where) : FileName(where.file_name()), LineNumber(static_cast<int>(where.line())) {
    std::string_view signature = where.function_name();
    size_t open = signature.find('(');
    size_t close = signature.rfind(')');
    if (open != std::string_view::npos && close != std::string_view::npos && close > open)
        ParameterSig = signature.substr(open + 1, close - open - 1);
    // For "void Space::Type::Method(int, bool) const" this leaves "void Space::Type::Method";
    // cutting up to the last space and splitting at the last "::" gives "Method" and
    // "Space::Type". A free function such as "void Run()" leaves DeclaringType empty.
    std::string_view name = signature.substr(0, open);
    name.remove_prefix(name.rfind(' ') + 1);  // npos + 1 is 0
    size_t method = name.rfind("::");
    MethodName = method == std::string_view::npos ? name : name.substr(method + 2);
    if (method != std::string_view::npos) DeclaringType = name.substr(0, method);
}

std::string LogInfo::RelativeTimeStampAsString() const {
    return Numbers::Fixed(RelativeTimeStamp, 4);
}
std::string LogInfo::AbsoluteTimeStampAsString() const {
    return AbsoluteTimeStamp.Text("yyyy-MM-dd HH:mm:ss.fff");
}

void LogProcessor::Log(std::string_view channel, const SceneObject* source, LogSeverity severity, std::string_view message,
                       std::initializer_list<TextArgument> arguments, const std::source_location& where) {
    State& state = TheState();
    std::scoped_lock lock(state.guard);
    // Read under the lock, so a set flag comes from this same thread; messages of other threads
    // wait instead of being dropped.
    if (state.isLogging) return;
    const Meanwhile logging(state.isLogging, true);

    // A copy, because a filter may add another filter, which could move the elements during the
    // loop. Filters see the message before its arguments are filled in.
    for (const auto& filter : std::vector(state.filters))
        if (filter->ShouldDiscardLog(channel, source, severity, message)) return;

    // Without arguments the text is taken literally, and braces in it stay.
    std::string text = arguments.size() == 0 ? std::string(message) : FormatText(message, arguments);
    state.recentMessages.push_back({source ? source->name : "", std::string(channel), severity, std::move(text), LogStackFrame(where),
                                    RealTime::Now() - state.start, DateTime::UtcNow()});
    if (state.recentMessages.size() > MaxMessagesToKeep) state.recentMessages.pop_front();
    // Stays valid during delivery: nested calls return before they touch the deque, and other
    // threads wait for the lock.
    const LogInfo& info = state.recentMessages.back();

    std::erase_if(state.listeners, [](const auto& listener) { return listener.expired(); });
    // Copied since a listener may add another one; lock() keeps each listener alive during its
    // call.
    for (const auto& listener : std::vector(state.listeners))
        if (auto live = listener.lock()) live->Log(info);
    if (ForwardMessages) Forward(info);
}

void LogProcessor::AddLogListener(const std::shared_ptr<ILogListener>& listener, bool populateWithExistingMessages) {
    State& state = TheState();
    std::scoped_lock lock(state.guard);
    // A listener added from within a delivery is registered but gets no replay.
    if (populateWithExistingMessages && !state.isLogging) {
        const Meanwhile logging(state.isLogging, true);
        // Replay and registration share one lock, so no message from another thread is missed or
        // delivered twice in between.
        for (const LogInfo& info : state.recentMessages) listener->Log(info);
    }
    auto isSame = [&](const auto& known) { return known.lock() == listener; };
    // Adding a known listener again doesn't double its messages, though a requested replay has
    // already run again.
    if (std::none_of(state.listeners.begin(), state.listeners.end(), isSame)) state.listeners.push_back(listener);
}

void LogProcessor::AddFilter(std::shared_ptr<IFilter> filter) {
    State& state = TheState();
    std::scoped_lock lock(state.guard);
    // Filters are owned here and stay; one that is added twice is asked twice.
    state.filters.push_back(std::move(filter));
}

}  // namespace Corvalen::Core::Logger
