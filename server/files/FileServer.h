#pragma once

#include <functional>
#include <memory>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

#include "server/files/EventBook.h"

/// What a file server does with one file.
enum class FileAnswer {
    Right,
    Late,     // right, after a while
    CutOff,   // the connection ends in the middle of the file
    Wrong,    // an error page, as if all were well
    Missing,  // 404
    Busy,     // 503
    Altered,  // one byte in the middle is another one
    Never,    // keeps the caller waiting
};

/// The web server with the game's files, on this machine: serves a folder, as well or as badly as it is told. It also takes what games
/// report to their makers, and shows it to a developer, at /events.
class FileServer {
public:
    /// Port 0 for any free one.
    explicit FileServer(std::string folder, int port = 0);
    ~FileServer();
    FileServer(const FileServer&) = delete;

    int Port() const { return port; }
    std::string Url() const { return "http://127.0.0.1:" + std::to_string(port); }

    /// Puts the configuration files of a folder up as this version, and as the newest one.
    void Publish(int version, const std::string& configurationFolder);
    /// Puts up the content packs that the build has made, in the folder `packsPlace`.
    void PublishPacks(const std::string& packsFolder);
    static constexpr const char* packsPlace = "gfx-3";  // where the game looks for them
    /// Puts up the maker's pages, in the folder `pagesPlace`.
    void PublishPages(const std::string& pagesFolder);
    static constexpr const char* pagesPlace = "pages";
    /// Shows each player one of the pictures that tools/faces.py has drawn: `faceOf` tells which.
    void PublishFaces(const std::string& facesFolder, std::function<int(const std::string& userId)> faceOf);
    /// Replaces one file: "latest.txt", "120/translations.xml".
    void Write(const std::string& path, const std::string& content);

    /// From now on, for every file whose path ends like this; an empty ending means all of them.
    void Answer(const std::string& pathEnding, FileAnswer answer, double lateSeconds = 0.2);
    void AnswerRight();

    /// What games have reported.
    const EventBook& Reported() const { return events; }

    /// The paths that were asked for, in their order.
    std::vector<std::string> Requests() const;
    void ForgetRequests();

private:
    struct Web;
    std::string FileFor(const std::string& path) const;
    struct Order {
        std::string pathEnding;
        FileAnswer answer;
        double lateSeconds;
    };
    Order OrderFor(const std::string& path) const;
    void Remember(const std::string& path);
    void ServeEvents();

    const std::string folder;
    EventBook events;  // beside the folder: nobody can ask for its file
    std::string faces;
    std::function<int(const std::string& userId)> faceOf;
    int port = 0;
    mutable std::mutex mutex;
    std::vector<Order> orders;
    std::vector<std::string> requests;
    std::unique_ptr<Web> web;
    std::thread thread;
};
