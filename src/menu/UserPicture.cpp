#include "menu/UserPicture.h"

#include "config/player/PlayerData.h"
#include "engine/canvas/ImageView.h"
#include "menu/doors/CollectionFrame.h"

REGISTER(UserPicture) {
    FIELDS(size, loadingIcon);
}

void UserPicture::Show(const std::string& id, const std::string& url) {
    if (std::exchange(isShowing, true) && id == userId && url == urlElsewhere) return;
    userId = id;
    urlElsewhere = url;
    failures = 0;
    Ask();
}

void UserPicture::Ask() {
    if (loadingIcon) loadingIcon->SetActive(true);
    const int request = ++requests;
    const auto take = [self = Ref<UserPicture>(this), request](Sprite* picture) {
        if (self) self->Take(request, picture);
    };
    const auto received = [take](Sprite* sprite, const std::string&) { take(sprite); };
    const auto failed = [take](const std::string&) { take(nullptr); };
    const auto [picture, url] = urlElsewhere.empty() ? UserAvatar::GetOrRequestUserAvatar(userId, received, failed, size)
                                                     : UserAvatar::RequestFrom({urlElsewhere, UserAvatar::GetTextureSize(size)},
                                                                               ISpriteCache::TEMPORARY_CATEGORY, received, failed);
    if (request == requests) Get<ImageView>()->SetSprite(picture);
    if (!url.empty()) return;
    Take(request, picture);  // the player's own, or what stands for it until it comes
    PlayerData::Instance()->PlayerAvatarReceived.Once(this, &UserPicture::OnPlayerAvatarReceived);
}

void UserPicture::OnPlayerAvatarReceived() {
    if (userId == PlayerData::Instance()->Id()) Ask();
}

void UserPicture::Take(int request, Sprite* picture) {
    constexpr int mostFailures = 7;
    if (request != requests) return;
    if (!picture && IsActiveAndEnabled() && ++failures < mostFailures) {
        Start(AskAgain());
        return;
    }
    requests++;
    if (loadingIcon) loadingIcon->SetActive(false);
    Get<ImageView>()->SetSprite(picture ? picture : UserAvatar::DefaultSprite());
}

Routine UserPicture::AskAgain() {
    const int request = requests;
    co_await RealSeconds(1);
    if (request == requests) Ask();
}

void ShowFace(const SceneObject& below, const CoreUserDetails& who, const std::string& urlElsewhere) {
    if (UserPicture* picture = below.GetInChildren<UserPicture>(true)) picture->Show(who.Id, urlElsewhere);
    if (ICollectionFrame* frame = below.GetInChildren<ICollectionFrame>(true)) frame->SetupWithMultiplier(who.CollectionsMultiplier);
}
