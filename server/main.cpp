// Runs the practice server as a program, with the game's files beside it: practice_server <data folder> [port]
//
// Its first line is what the game needs to play there: golf $(that line)

#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <exception>

#include "config/ConfigurationVersion.h"
#include "server/PracticeServer.h"
#include "server/files/FileServer.h"
#include "server/people/Cast.h"

int main(int argc, char** argv) {
    if (argc < 2 || argc > 3 || argv[1][0] == '-') {  // also who asks for --help
        std::fprintf(stderr, "usage: practice_server <data folder> [port]\n");
        return 2;
    }
    sigset_t ends;
    sigemptyset(&ends);
    for (int signal : {SIGINT, SIGTERM, SIGHUP}) sigaddset(&ends, signal);
    pthread_sigmask(SIG_BLOCK, &ends, nullptr);  // for the servers' threads, too
    try {
        const std::string folder = argv[1];
        constexpr int hour = 60 * 60;  // so that a competition's results can be seen on the same evening
        PracticeServer server(
            {.folder = folder, .port = static_cast<std::uint16_t>(argc > 2 ? std::atoi(argv[2]) : 0), .competitionSeconds = hour});
        server.Run([&] { server.givesDailyBonus = true; });
        FileServer files(folder + "/files");
        files.Publish(DEFAULT_LATEST, CONFIGURATION_FOLDER);
        files.PublishPacks(PACKS_FOLDER);
        files.PublishPages(PAGES_FOLDER);
        files.PublishFaces(FACES_FOLDER, &Cast::FaceOf);
        std::printf("--server localhost:%d:%d --files %s --trust %s\n", server.Port(), files.Port(), files.Url().c_str(),
                    server.RootCertificate().c_str());
        std::fflush(stdout);
        int signal = 0;
        sigwait(&ends, &signal);
    } catch (const std::exception& fault) {
        std::fprintf(stderr, "practice server: %s\n", fault.what());
        return 1;
    }
}
