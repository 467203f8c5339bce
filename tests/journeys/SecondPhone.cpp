#include "journeys/SecondPhone.h"

#include <spawn.h>
#include <sys/wait.h>

#include <csignal>
#include <cstdlib>
#include <vector>

namespace {

// What the other process finds in its environment
constexpr const char *port = "SECOND_PHONE_PORT", *files = "SECOND_PHONE_FILES", *root = "SECOND_PHONE_ROOT", *noteOf = "SECOND_PHONE_NOTE";

std::string Told(const char* name) {
    const char* value = std::getenv(name);
    return value ? value : "";
}

}  // namespace

SecondPhone::SecondPhone(Journey& host, const std::string& note) : host(host) {
    const Journey::Place servers = host.TheServers();
    std::vector<std::string> settings;
    for (char** setting = environ; *setting; setting++) settings.emplace_back(*setting);
    for (const auto& [name, value] :
         {std::pair(port, std::to_string(servers.port)), {files, servers.files}, {root, servers.trustedRoot}, {noteOf, note}})
        settings.push_back(std::string(name) + "=" + value);
    const testing::TestInfo& test = *testing::UnitTest::GetInstance()->current_test_info();
    std::vector<std::string> arguments = {"journeys", std::string("--gtest_filter=") + test.test_suite_name() + "." + test.name()};

    const auto pointers = [](std::vector<std::string>& texts) {
        std::vector<char*> all;
        for (std::string& text : texts) all.push_back(text.data());
        all.push_back(nullptr);
        return all;
    };
    if (posix_spawn(&process, "/proc/self/exe", nullptr, nullptr, pointers(arguments).data(), pointers(settings).data()) != 0) process = 0;
    EXPECT_NE(process, 0) << "there is no second phone";
    host.isInRealTime = true;
}

SecondPhone::~SecondPhone() {
    host.isInRealTime = false;
    if (process == 0) return;
    kill(process, SIGKILL);
    waitpid(process, nullptr, 0);
}

bool SecondPhone::IsDone() {
    if (process != 0 && waitpid(process, &status, WNOHANG) == process) process = 0;
    return process == 0;
}

bool SecondPhone::IsThis() {
    return std::getenv(port) != nullptr;
}
std::string SecondPhone::Note() {
    return Told(noteOf);
}
Journey::Place SecondPhone::TheServers() {
    return {static_cast<std::uint16_t>(std::atoi(Told(port).c_str())), Told(files), Told(root)};
}
