#include "content/PackPictures.h"

#include "content/downloads/SpriteManagers.h"

namespace PackPictures {

Sprite* TierLogo(const std::string& package) {
    const auto* images = TierImagesDownloadManager::Get();
    return images ? images->GetLogoSprite(package) : nullptr;
}
Sprite* TierSnap(const std::string& package) {
    const auto* images = TierImagesDownloadManager::Get();
    return images ? images->GetSnapSprite(package) : nullptr;
}
Sprite* FreeTicket(int ticketId) {
    const auto* tickets = TierFreeTicketsDownloadManager::Get();
    return tickets ? tickets->GetSprite(ticketId) : nullptr;
}

}  // namespace PackPictures
