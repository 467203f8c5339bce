#include "core/visual/SpritesCacheController.h"

#include "engine/canvas/Sprite.h"
#include "engine/picture/Texture.h"
#include "engine/web/Http.h"

static constexpr int smallestPicture = 8;  // pixels; web servers send such a one in place of a missing picture
static constexpr size_t mostPictureBytes = size_t{4} << 20;
static constexpr float longestFetch = 3;  // seconds; meanwhile every other picture waits

Sprite* SpritesCacheController::Get(const std::string& url, Received onReceived, Failed onFailed) {
    if (Sprite* sprite = Cache.Find(url)) {
        onReceived(sprite, url);
        return sprite;
    }
    std::vector<RequestData>& waiting = RequestQueue[url];
    waiting.push_back({std::move(onReceived), std::move(onFailed)});
    if (waiting.size() == 1) {
        urlsQueue.push_back(url);
        FetchNext();
    }
    return nullptr;
}

void SpritesCacheController::FetchNext() {
    if (!currentUrl.empty() || urlsQueue.empty()) return;
    currentUrl = urlsQueue.front();
    urlsQueue.pop_front();
    HttpOrder order;
    order.url = currentUrl;
    order.mostBytes = mostPictureBytes;
    order.totalSeconds = longestFetch;
    Http::Send(std::move(order), [self = weak_from_this()](const HttpRequest& answer) {
        if (const auto alive = self.lock()) alive->OnFetched(answer);
    });
}

void SpritesCacheController::OnFetched(const HttpRequest& answer) {
    const std::string url = std::exchange(currentUrl, {});
    const std::vector<RequestData> waiting = std::move(RequestQueue.extract(url).mapped());
    std::shared_ptr<Texture> texture = answer.Succeeded() ? Texture::FromBytes(answer.Body()) : nullptr;
    if (texture && texture->Width() <= smallestPicture && texture->Height() <= smallestPicture) texture.reset();
    if (texture) {
        const Ref<Sprite> sprite(&Sprite::From(std::move(texture), url));
        Cache.Add(url, *sprite);
        for (const RequestData& caller : waiting) caller.OnReceivedCallback(sprite.Get(), url);
    } else {
        for (const RequestData& caller : waiting)
            if (caller.OnFailedCallback) caller.OnFailedCallback(url);
    }
    FetchNext();
}
