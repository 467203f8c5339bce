#include "content/PackPictures.h"

// No pack with pictures is made yet; who asks has a picture of its own to show.
namespace PackPictures {

Sprite* TierLogo(const std::string& /*package*/) { return nullptr; }
Sprite* TierSnap(const std::string& /*package*/) { return nullptr; }
Sprite* FreeTicket(int /*ticketId*/) { return nullptr; }

}  // namespace PackPictures
