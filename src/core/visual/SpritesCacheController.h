#pragma once

#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "core/visual/SpritesCache.h"

class HttpRequest;

/// Pictures by their addresses: in memory only, fetched one after another. Held by a shared pointer.
class SpritesCacheController : public std::enable_shared_from_this<SpritesCacheController> {
public:
    using Received = std::function<void(Sprite*, const std::string& url)>;
    using Failed = std::function<void(const std::string& url)>;

    explicit SpritesCacheController(int size) : Cache(size) {}

    /// Null while the picture is on its way. One that is there already is answered at once, through `onReceived` too.
    Sprite* Get(const std::string& url, Received onReceived, Failed onFailed);

    SpritesCache Cache;  // by address

private:
    struct RequestData {
        Received OnReceivedCallback;
        Failed OnFailedCallback;
    };

    void FetchNext();
    void OnFetched(const HttpRequest& answer);

    std::map<std::string, std::vector<RequestData>> RequestQueue;
    std::deque<std::string> urlsQueue;
    std::string currentUrl;  // empty while nothing is fetched
};
