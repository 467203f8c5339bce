#include "content/PackPictures.h"

#include "content/downloads/ExternalSpriteDownloadManager.h"
#include "engine/objects/World.h"

namespace PackPictures {

namespace {

/// The one in the main scene; null before that is loaded.
template <typename T>
const T* Manager() {
    static Ref<T> found;
    if (!found && World::Exists()) found = Ref<T>(World::Current().FindFirst<T>());
    return found.Get();
}

}  // namespace

Sprite* TierLogo(const std::string& package) {
    const auto* images = Manager<TierImagesDownloadManager>();
    return images ? images->GetLogoSprite(package) : nullptr;
}
Sprite* TierSnap(const std::string& package) {
    const auto* images = Manager<TierImagesDownloadManager>();
    return images ? images->GetSnapSprite(package) : nullptr;
}
Sprite* FreeTicket(int ticketId) {
    const auto* tickets = Manager<TierFreeTicketsDownloadManager>();
    return tickets ? tickets->GetSprite(ticketId) : nullptr;
}

}  // namespace PackPictures
