#include "server/files/FileServer.h"

#include <httplib.h>

#include <condition_variable>
#include <filesystem>
#include <fstream>
#include <sstream>
#include <stdexcept>

#include "analytics/events/EventBatch.h"

namespace {

constexpr std::string_view avatars = "/v1/user/avatar/";  // <user id>/size/<pixels>
constexpr std::string_view people = "/people/";           // <id>/picture, of whom the social network knows

std::string ReadFile(const std::filesystem::path& path) {
    std::ifstream file(path, std::ios::binary);
    std::ostringstream content;
    content << file.rdbuf();
    return content.str();
}

}  // namespace

struct FileServer::Web {
    httplib::Server server;
    std::mutex mutex;
    std::condition_variable stopping;
    bool stopped = false;

    void WaitAtMost(double seconds) {
        std::unique_lock lock(mutex);
        stopping.wait_for(lock, std::chrono::duration<double>(seconds), [this] { return stopped; });
    }
    void WaitForTheEnd() {
        std::unique_lock lock(mutex);
        stopping.wait(lock, [this] { return stopped; });
    }
};

/// The connection ends before all of it is there.
static void CutOff(httplib::Response& response, const std::string& content) {
    response.set_content_provider(content.size() + 1, "application/octet-stream",
                                  [content](size_t offset, size_t, httplib::DataSink& sink) {
                                      return offset == 0 && sink.write(content.data(), content.size() / 2 + 1);
                                  });
}

FileServer::FileServer(std::string servedFolder, int askedPort)
    : folder(std::move(servedFolder)), events(folder + ".events"), web(std::make_unique<Web>()) {
    std::filesystem::create_directories(this->folder);
    httplib::Server& server = web->server;
    server.set_mount_point("/", this->folder);
    server.set_keep_alive_max_count(1);  // an open connection would hold up the end
    server.set_pre_routing_handler([this](const httplib::Request& request, httplib::Response& response) {
        using enum httplib::Server::HandlerResponse;
        if (request.method == "POST") return Unhandled;
        Remember(request.path);
        const Order order = OrderFor(request.path);
        switch (order.answer) {
            case FileAnswer::Late: web->WaitAtMost(order.lateSeconds); [[fallthrough]];
            case FileAnswer::Right:
                if (!request.path.starts_with(avatars) && !request.path.starts_with(people)) return Unhandled;
                return response.set_content(ReadFile(FileFor(request.path)), "image/png"), Handled;
            case FileAnswer::Wrong:
                return response.set_content("<html><body>Please sign in to this network</body></html>", "text/html"), Handled;
            case FileAnswer::Missing: return response.status = 404, Handled;
            case FileAnswer::Busy: return response.status = 503, Handled;
            case FileAnswer::Altered: {
                std::string content = ReadFile(FileFor(request.path));
                if (!content.empty()) content[content.size() / 2] ^= 1;
                return response.set_content(content, "application/octet-stream"), Handled;
            }
            case FileAnswer::Never: return web->WaitForTheEnd(), Handled;
            case FileAnswer::CutOff: break;
        }
        return CutOff(response, ReadFile(FileFor(request.path))), Handled;
    });
    ServeEvents();
    port = askedPort ? askedPort : server.bind_to_any_port("127.0.0.1");
    if (askedPort ? !server.bind_to_port("127.0.0.1", askedPort) : port < 0) throw std::runtime_error("the file server finds no free port");
    thread = std::thread([&server] { server.listen_after_bind(); });
    while (!server.is_running()) std::this_thread::yield();
}

void FileServer::ServeEvents() {
    web->server.Get(EventBatch::practicePlace, [this](const httplib::Request& request, httplib::Response& response) {
        response.set_content(events.Show(request.get_param_value("type")), "text/html");
    });
    web->server.Post(EventBatch::practicePlace, [this](const httplib::Request& request, httplib::Response& response) {
        const Order order = OrderFor(request.path);
        if (order.answer == FileAnswer::Never) return web->WaitForTheEnd();
        if (order.answer == FileAnswer::Late) web->WaitAtMost(order.lateSeconds);
        const bool isTaken = events.Take(request.body, request.get_header_value("apikey"), request.get_header_value("checksum"));
        if (!isTaken) response.status = 400;
        constexpr const char* nothingToSay = R"({"content":[]})";
        if (order.answer == FileAnswer::CutOff) return CutOff(response, nothingToSay);
        response.set_content(nothingToSay, "application/json");
    });
}

FileServer::~FileServer() {
    {
        const std::lock_guard lock(web->mutex);
        web->stopped = true;
    }
    web->stopping.notify_all();
    web->server.stop();
    thread.join();
}

void FileServer::Publish(int version, const std::string& configurationFolder) {
    for (const auto& entry : std::filesystem::directory_iterator(configurationFolder))
        if (entry.is_regular_file()) Write(std::to_string(version) + "/" + entry.path().filename().string(), ReadFile(entry.path()));
    Write("latest.txt", std::to_string(version));
}

void FileServer::PublishPacks(const std::string& packsFolder) {
    const std::filesystem::path place = std::filesystem::path(folder) / packsPlace, source = std::filesystem::absolute(packsFolder);
    std::filesystem::remove_all(place);
    for (const auto& entry : std::filesystem::recursive_directory_iterator(source)) {
        const std::filesystem::path target = place / entry.path().lexically_relative(source);
        if (entry.is_directory())
            std::filesystem::create_directories(target);
        else
            std::filesystem::create_symlink(entry.path(), target);  // there are many, and large ones; Write puts a file in its place
    }
}

void FileServer::PublishPages(const std::string& pagesFolder) {
    for (const auto& entry : std::filesystem::directory_iterator(pagesFolder))
        Write(pagesPlace + ("/" + entry.path().filename().string()), ReadFile(entry.path()));
}

void FileServer::PublishFaces(const std::string& facesFolder, std::function<int(const std::string&)> chosenBy) {
    const std::lock_guard lock(mutex);
    faces = facesFolder;
    faceOf = std::move(chosenBy);
    Write("gfx/Match_Screen_Default_Image.png", ReadFile(faces + "/default_128.png"));
}

std::string FileServer::FileFor(const std::string& path) const {
    const bool isOfNetwork = path.starts_with(people);
    if (!isOfNetwork && !path.starts_with(avatars)) return folder + path;
    const std::lock_guard lock(mutex);
    const size_t id = (isOfNetwork ? people : avatars).size(), end = path.find(isOfNetwork ? "/picture" : "/size/", id);
    if (!faceOf || end == std::string::npos) return "";
    const std::string pixels = isOfNetwork ? "" : path.substr(end + 6);
    const bool isKnownSize = pixels == "128" || pixels == "320" || pixels == "480";
    return faces + "/" + std::to_string(faceOf(path.substr(id, end - id))) + "_" + (isKnownSize ? pixels : "128") + ".png";
}

void FileServer::Write(const std::string& path, const std::string& content) {
    const std::filesystem::path target = std::filesystem::path(folder) / path, fresh = target.string() + ".new";
    std::filesystem::create_directories(target.parent_path());
    std::ofstream(fresh, std::ios::binary) << content;
    std::filesystem::rename(fresh, target);
}

void FileServer::Answer(const std::string& pathEnding, FileAnswer answer, double lateSeconds) {
    const std::lock_guard lock(mutex);
    orders.push_back({pathEnding, answer, lateSeconds});
}

void FileServer::AnswerRight() {
    const std::lock_guard lock(mutex);
    orders.clear();
}

std::vector<std::string> FileServer::Requests() const {
    const std::lock_guard lock(mutex);
    return requests;
}

void FileServer::ForgetRequests() {
    const std::lock_guard lock(mutex);
    requests.clear();
}

void FileServer::Remember(const std::string& path) {
    const std::lock_guard lock(mutex);
    requests.push_back(path);
}

FileServer::Order FileServer::OrderFor(const std::string& path) const {
    const std::lock_guard lock(mutex);
    for (size_t i = orders.size(); i-- > 0;)  // the last order counts
        if (path.ends_with(orders[i].pathEnding)) return orders[i];
    return {"", FileAnswer::Right, 0};
}
