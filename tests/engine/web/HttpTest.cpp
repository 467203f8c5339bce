#include <gtest/gtest.h>
#include <httplib.h>
#include <openssl/x509v3.h>

#include <filesystem>
#include <fstream>
#include <optional>
#include <thread>

#include "engine/data/Log.h"
#include "engine/web/Http.h"

namespace {

/// Serves on a free port of this machine while it lives.
template <typename Server>
class Running {
public:
    explicit Running(Server& server)
        : server(server), port(server.bind_to_any_port("127.0.0.1")), thread([&server] { server.listen_after_bind(); }) {
        while (!server.is_running()) std::this_thread::yield();
    }
    ~Running() {
        server.stop();
        thread.join();
    }
    int Port() const { return port; }

private:
    Server& server;
    int port;
    std::thread thread;
};

class HttpTest : public testing::Test {
protected:
    HttpTest() {
        server.Get("/hello", [](const auto&, auto& answer) {
            answer.set_header("X-Kind", "greeting");
            answer.set_content("hello", "text/plain");
        });
        server.Get("/on", [](const auto&, auto& answer) { answer.set_redirect("/hello"); });
        server.Get("/broken", [](const auto&, auto& answer) {
            answer.status = 500;
            answer.set_content("sorry", "text/plain");
        });
        server.Post("/headers", [](const httplib::Request& request, auto& answer) {
            std::string seen = request.body;
            for (const auto& [name, value] : request.headers)
                if (name != "Host" && !name.starts_with("REMOTE") && !name.starts_with("LOCAL")) seen += "|" + name + "=" + value;
            answer.set_content(seen, "text/plain");
        });
        // Sends a few bytes without saying how many there will be, then waits.
        server.Get("/endless", [this](const auto&, auto& answer) {
            answer.set_chunked_content_provider("text/plain", [this](size_t offset, httplib::DataSink& sink) {
                if (offset == 0) return sink.write("abc", 3);
                std::this_thread::sleep_for(std::chrono::milliseconds(10));
                return !ending;
            });
        });
        server.set_keep_alive_timeout(1);
        running.emplace(server);
        folder = (std::filesystem::temp_directory_path() / ("http-" + std::to_string(running->Port()))).string();
    }
    ~HttpTest() override {
        ending = true;
        Http::Stop();
        running.reset();
        std::filesystem::remove_all(folder);
    }

    std::string Url(const std::string& path) const { return "http://127.0.0.1:" + std::to_string(running->Port()) + path; }

    static std::shared_ptr<HttpRequest> Finished(HttpOrder order) {
        auto request = Http::Send(std::move(order));
        request->Wait();
        return request;
    }

    httplib::Server server;
    std::optional<Running<httplib::Server>> running;
    std::atomic<bool> ending = false;
    std::string folder;
};

TEST_F(HttpTest, BringsAnswers) {
    auto answer = Finished({.url = Url("/on")});
    EXPECT_TRUE(answer->Succeeded());
    EXPECT_EQ(answer->Body(), "hello");
    EXPECT_EQ(answer->Header("x-kind"), "greeting");

    answer = Finished({.url = Url("/hello"), .method = HttpMethod::Head});
    EXPECT_EQ(answer->Status(), 200);
    EXPECT_EQ(answer->DeclaredLength(), 5);
    EXPECT_EQ(answer->Body(), "");

    answer = Finished({.url = Url("/broken")});
    EXPECT_EQ(answer->Failure(), HttpFailure::None);
    EXPECT_FALSE(answer->Succeeded());
    EXPECT_EQ(answer->Body(), "sorry");

    answer = Finished({.url = Url("/headers"), .method = HttpMethod::Post, .headers = {{"apikey", "k"}}, .body = std::string("a\0b", 3)});
    EXPECT_EQ(answer->Body(), std::string("a\0b|apikey=k|Content-Length=3", 29));
}

TEST_F(HttpTest, WritesFilesOnlyWhenTheyAreWhole) {
    std::string file = folder + "/new/pack";
    EXPECT_TRUE(Finished({.url = Url("/hello"), .toFile = file})->Succeeded());
    EXPECT_EQ(Finished({.url = Url("/broken"), .toFile = file})->Status(), 500);
    EXPECT_EQ(Finished({.url = Url("/endless"), .toFile = file, .stallSeconds = 0.2f})->Failure(), HttpFailure::Stalled);
    EXPECT_EQ(Finished({.url = Url("/hello"), .toFile = file + "/below"})->Failure(), HttpFailure::FileNotWritten);

    auto cancelled = Http::Send({.url = Url("/endless"), .toFile = file});
    while (cancelled->Progress() <= 0.01f) std::this_thread::yield();
    EXPECT_LT(cancelled->Progress(), 1);
    EXPECT_FALSE(cancelled->IsDone());
    cancelled->Cancel();
    EXPECT_TRUE(cancelled->IsDone());
    EXPECT_EQ(cancelled->Failure(), HttpFailure::Cancelled);
    EXPECT_EQ(cancelled->Progress(), 1);

    Http::Stop();
    std::ifstream content(file);
    EXPECT_EQ(std::string(std::istreambuf_iterator<char>(content), {}), "hello");
    EXPECT_EQ(std::distance(std::filesystem::directory_iterator(folder + "/new"), {}), 1) << "a part was left behind";
}

TEST_F(HttpTest, SaysWhyThereIsNoAnswer) {
    std::string known = "file://" + std::filesystem::absolute("/etc/passwd").string();
    struct Case {
        HttpOrder order;
        HttpFailure failure;
        int status;
    };
    for (const auto& [order, failure, status] : {Case{{.url = "http://127.0.0.1:1/"}, HttpFailure::NotConnected, 0},
                                                 {{.url = "gopher://127.0.0.1/"}, HttpFailure::BadAddress, 0},
                                                 {{.url = ""}, HttpFailure::BadAddress, 0},
                                                 {{.url = known}, HttpFailure::BadAddress, 0},
                                                 {{.url = known, .allowFiles = true}, HttpFailure::None, 200},
                                                 {{.url = known + "x", .allowFiles = true}, HttpFailure::None, 404},
                                                 {{.url = Url("/hello"), .mostBytes = 4}, HttpFailure::TooLarge, 200},
                                                 {{.url = Url("/endless"), .mostBytes = 2}, HttpFailure::TooLarge, 200},
                                                 {{.url = Url("/endless"), .totalSeconds = 0.2f}, HttpFailure::TimedOut, 200},
                                                 {{.url = Url("/hello"), .headers = {{"a", "b\r\nc: d"}}}, HttpFailure::Broken, 0}}) {
        SCOPED_TRACE(order.url);
        auto request = Finished(order);
        EXPECT_EQ(request->Failure(), failure) << request->Error();
        EXPECT_EQ(request->Status(), status);
        EXPECT_EQ(request->Error().empty(), failure == HttpFailure::None);
        EXPECT_EQ(request->Progress(), 1);
    }
}

TEST_F(HttpTest, TellsTheMainThreadAlone) {
    LogCapture log;
    Http::Get(Url("/hello"), [](const HttpRequest&) { throw std::runtime_error("broken"); })->Wait();
    std::vector<std::string> order;
    auto first = Http::Get(Url("/hello"), [&](const HttpRequest& answer) {
        order.push_back(answer.Body());
        Http::Get("http://127.0.0.1:1/", [&](const HttpRequest& second) { order.push_back(second.Error().empty() ? "?" : "failed"); });
    });
    first->Wait();
    EXPECT_TRUE(order.empty());
    while (order.size() < 2) {
        Http::DeliverFinished();
        std::this_thread::yield();
    }
    EXPECT_EQ(order, (std::vector<std::string>{"hello", "failed"}));
    EXPECT_TRUE(log.Contains("broken"));
}

/// A key and a certificate that vouches for itself, for this machine's address under one name.
struct Identity {
    EVP_PKEY* key = EVP_RSA_gen(2048);
    X509* certificate = X509_new();

    explicit Identity(const char* names) {
        X509_set_version(certificate, 2);
        ASN1_INTEGER_set(X509_get_serialNumber(certificate), 1);
        X509_gmtime_adj(X509_getm_notBefore(certificate), -3600);
        X509_gmtime_adj(X509_getm_notAfter(certificate), 3600);
        X509_set_pubkey(certificate, key);
        X509_NAME* name = X509_get_subject_name(certificate);
        X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_ASC, reinterpret_cast<const unsigned char*>("test"), -1, -1, 0);
        X509_set_issuer_name(certificate, name);
        X509_EXTENSION* extension = X509V3_EXT_conf_nid(nullptr, nullptr, NID_subject_alt_name, names);
        X509_add_ext(certificate, extension, -1);
        X509_EXTENSION_free(extension);
        X509_sign(certificate, key, EVP_sha256());
    }
    ~Identity() {
        X509_free(certificate);
        EVP_PKEY_free(key);
    }
    void WriteTo(const std::string& path) const {
        FILE* file = fopen(path.c_str(), "w");
        PEM_write_X509(file, certificate);
        fclose(file);
    }
};

TEST_F(HttpTest, TrustsNobodyWithoutProof) {
    std::filesystem::create_directories(folder);
    std::string roots = folder + "/roots.pem";
    Identity identity("DNS:localhost");
    identity.WriteTo(roots);
    httplib::SSLServer secure(identity.certificate, identity.key);
    secure.Get("/", [](const auto&, auto& answer) { answer.set_content("safe", "text/plain"); });
    secure.Get("/down", [this](const auto&, auto& answer) { answer.set_redirect(Url("/hello")); });
    secure.set_keep_alive_timeout(1);
    Running<httplib::SSLServer> serving(secure);
    std::string port = std::to_string(serving.Port());

    EXPECT_EQ(Finished({.url = "https://localhost:" + port})->Failure(), HttpFailure::Untrusted);
    Http::TrustAlso(roots);
    EXPECT_EQ(Finished({.url = "https://localhost:" + port})->Body(), "safe");
    EXPECT_EQ(Finished({.url = "https://127.0.0.1:" + port})->Failure(), HttpFailure::Untrusted) << "the name doesn't fit";
    EXPECT_EQ(Finished({.url = "https://localhost:" + port + "/down"})->Failure(), HttpFailure::BadAddress) << "led to plain http";
    Http::TrustAlso("");
    EXPECT_EQ(Finished({.url = "https://localhost:" + port, .reuseConnection = false})->Failure(), HttpFailure::Untrusted);
}

}  // namespace
