#include "menu/UIUserElement.h"

#include "config/player/PlayerData.h"
#include "menu/Menu.h"
#include "menu/doors/CollectionFrame.h"

REGISTER(UIUserElement) {
    FIELDS(TfPlayerName, TfPlayerLevel, PlayerLevelGO, ImgAvatar, ExpFill, LevelAnim);
    METHODS(Signal_OnBtUserRelease);
}

void UIUserElement::OnWake() {
    if (Button* button = Get<Button>()) button->SetInteractable(Menu::Has("UIUserProfilePage"));
}

void UIUserElement::Initialize() {
    SetupAvatarImg();
    if (auto* frame = Object().GetInChildren<ICollectionFrame>(true)) frame->SetupForPlayer();
    PlayerData* player = PlayerData::Instance();
    if (!player) return;
    if (TfPlayerName) TfPlayerName->SetText(player->CoreDetails->DisplayName);

    PlayerLevelGO->SetActive(true);
    TfPlayerLevel->SetText(std::to_string(player->ActivityDetails->Level()));
    if (LevelAnim) LevelAnim->Reset();
    int needed = player->GetXpForNextLevel();
    ExpFill->SetFill(Scalar::Clamp01(static_cast<float>(player->ActivityDetails->Xp) / static_cast<float>(needed > 0 ? needed : 1)));
}

void UIUserElement::SetupAvatarImg() {
    PlayerData* player = PlayerData::Instance();
    if (!player) return;
    bool isGuest = CoreUserDetails::IsGuest(player->CoreDetails->DisplayNameRaw);
    UserAvatar::Address address =
        isGuest ? UserAvatar::GetDefaultAvatarUrl() : UserAvatar::GetAvatarUrl(player->Id(), UserAvatar::SizeTier::Normal);
    avatarUrl = address.url;

    // The answer may come after the player, or this badge, has changed.
    Ref<UIUserElement> self = this;
    auto received = [self](Sprite* sprite, const std::string& url) {
        if (self && url == self->avatarUrl) self->ShowAvatar(sprite);
    };
    auto failed = [self](const std::string& url) {
        if (self && url == self->avatarUrl) self->ShowAvatar(nullptr);
    };
    ISpriteCache* cache = RoomAbove<ISpriteCache>();
    const char* category = isGuest ? ISpriteCache::PERMANENT_CATEGORY : ISpriteCache::TEMPORARY_CATEGORY;
    ShowAvatar(cache ? cache->GetSpriteFromCache(address.url, category, address.textureSize, received, failed) : nullptr);
}

void UIUserElement::ShowAvatar(Sprite* sprite) {
    if (!sprite) sprite = UserAvatar::DefaultSprite();
    if (sprite) ImgAvatar->SetSprite(sprite);  // else the layout's own picture stays
}

void UIUserElement::Signal_OnBtUserRelease() {
    if (!Menu::IsHeldInRoom()) Menu::Open("UIUserProfilePage");
}
