#include "progression/collections/UICollectionsInfoPopup.h"

#include "config/player/PlayerData.h"
#include "menu/UserPicture.h"
#include "menu/doors/CollectionFrame.h"

REGISTER(UICollectionsInfoPopup, UIPopup) {}

void UICollectionsInfoPopup::InvokeShowStart() {
    constexpr double lastTier = 16;
    UIPopup::InvokeShowStart();
    Object().GetInChildren<UserPicture>(true)->Show(PlayerData::Instance()->Id());
    Object().GetInChildren<ICollectionFrame>(true)->SetupWithMultiplier(lastTier);
}
