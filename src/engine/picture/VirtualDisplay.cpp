#include "engine/picture/VirtualDisplay.h"

#include <signal.h>
#include <sys/prctl.h>
#include <sys/socket.h>
#include <sys/un.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdio>
#include <cstdlib>
#include <string>

namespace {

/// Whether somebody listens where DISPLAY points. Displays on other machines are taken at their word.
bool CanConnect(const char* display) {
    if (!display || !*display) return false;
    if (display[0] != ':') return true;
    std::string number(display + 1);
    sockaddr_un address{};
    address.sun_family = AF_UNIX;
    std::string path = "/tmp/.X11-unix/X" + number.substr(0, number.find('.'));
    if (path.size() >= sizeof address.sun_path) return false;
    path.copy(address.sun_path, path.size());
    int connection = socket(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC, 0);
    bool connected = connection >= 0 && connect(connection, reinterpret_cast<sockaddr*>(&address), sizeof address) == 0;
    if (connection >= 0) close(connection);
    return connected;
}

pid_t server = 0;

/// Starts the X server, which chooses a free number and tells it when it is ready.
std::string StartServer() {
    int pipeEnds[2];
    if (pipe(pipeEnds) != 0) return {};
    pid_t parent = getpid();
    server = fork();
    if (server == 0) {
        prctl(PR_SET_PDEATHSIG, SIGTERM);
        if (getppid() != parent) _exit(1);
        close(pipeEnds[0]);
        std::string number = std::to_string(pipeEnds[1]);
        if (!freopen("/dev/null", "w", stderr)) _exit(1);
        execlp("Xvfb", "Xvfb", "-displayfd", number.c_str(), "-screen", "0", "64x64x24", "-nolisten", "tcp",
               "-noreset",  // or it closes for a moment whenever drawing stops
               static_cast<char*>(nullptr));
        _exit(1);
    }
    close(pipeEnds[1]);
    std::string number;
    char digit = 0;
    while (server > 0 && read(pipeEnds[0], &digit, 1) == 1 && digit != '\n') number += digit;
    close(pipeEnds[0]);
    return number;
}

void StopServer() {
    if (server <= 0) return;
    kill(server, SIGTERM);
    waitpid(server, nullptr, 0);
    server = 0;
}

}  // namespace

bool VirtualDisplay::Ensure() {
    if (CanConnect(std::getenv("DISPLAY"))) return true;
    std::string number = StartServer();
    if (number.empty()) {
        StopServer();
        return false;
    }
    setenv("DISPLAY", (":" + number).c_str(), 1);
    std::atexit(StopServer);
    return true;
}
