// Runs the practice server as a program: practice_server <data folder> [port]

#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <exception>

#include "server/PracticeServer.h"

int main(int argc, char** argv) {
    if (argc < 2 || argc > 3) {
        std::fprintf(stderr, "usage: practice_server <data folder> [port]\n");
        return 2;
    }
    sigset_t ends;
    sigemptyset(&ends);
    sigaddset(&ends, SIGINT);
    sigaddset(&ends, SIGTERM);
    pthread_sigmask(SIG_BLOCK, &ends, nullptr);  // for the server's thread, too
    try {
        PracticeServer server({.folder = argv[1], .port = static_cast<std::uint16_t>(argc > 2 ? std::atoi(argv[2]) : 0)});
        std::printf("practice server: port %d, trust %s\n", server.Port(), server.RootCertificate().c_str());
        std::fflush(stdout);
        int signal = 0;
        sigwait(&ends, &signal);
    } catch (const std::exception& fault) {
        std::fprintf(stderr, "practice server: %s\n", fault.what());
        return 1;
    }
}
