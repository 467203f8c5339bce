#include "engine/data/Log.h"

#include <spdlog/sinks/stdout_color_sinks.h>
#include <spdlog/spdlog.h>

#include <atomic>
#include <mutex>

namespace {

spdlog::logger& Logger() {
    static auto logger = [] {
        auto made = std::make_shared<spdlog::logger>("game", std::make_shared<spdlog::sinks::stderr_color_sink_mt>());
        made->set_pattern("%H:%M:%S.%e %^%L%$ %v");
        made->set_level(spdlog::level::trace);
        made->flush_on(spdlog::level::warn);
        return made;
    }();
    return *logger;
}

std::atomic<LogLevel> leastLevel{LogLevel::Info};

std::mutex captureLock;
LogCapture* capturing = nullptr;
std::vector<LogCapture::Line> captured;

spdlog::level::level_enum Native(LogLevel level) {
    switch (level) {
        case LogLevel::Debug: return spdlog::level::debug;
        case LogLevel::Info: return spdlog::level::info;
        case LogLevel::Warning: return spdlog::level::warn;
        case LogLevel::Error: return spdlog::level::err;
    }
    return spdlog::level::info;
}

}  // namespace

void Log::SetLevel(LogLevel least) {
    leastLevel = least;
}

void Log::Write(LogLevel level, std::string_view format, std::initializer_list<TextArgument> arguments) {
    {
        std::lock_guard lock(captureLock);
        if (capturing) {
            captured.push_back({level, FormatText(format, arguments)});
            return;
        }
    }
    if (level < leastLevel.load(std::memory_order_relaxed)) return;
    std::string line = FormatText(format, arguments);
    Logger().log(Native(level), spdlog::string_view_t(line.data(), line.size()));
}

LogCapture::LogCapture() {
    std::lock_guard lock(captureLock);
    capturing = this;
    captured.clear();
}

LogCapture::~LogCapture() {
    std::lock_guard lock(captureLock);
    if (capturing == this) capturing = nullptr;
}

std::vector<LogCapture::Line> LogCapture::Lines() const {
    std::lock_guard lock(captureLock);
    return captured;
}

bool LogCapture::Contains(std::string_view part) const {
    for (const Line& line : Lines())
        if (line.text.find(part) != std::string::npos) return true;
    return false;
}

int LogCapture::Count(LogLevel level) const {
    int count = 0;
    for (const Line& line : Lines()) count += line.level == level;
    return count;
}
