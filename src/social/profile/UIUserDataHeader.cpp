#include "social/profile/UIUserDataHeader.h"

#include <algorithm>

#include "config/ConfigurationHandlers.h"
#include "config/handlers/ProgressionConfigurationHandlers.h"
#include "config/player/PlayerData.h"
#include "core/text/Translation.h"
#include "menu/doors/CollectionFrame.h"
#include "social/profile/UIZoomedPicture.h"
#include "ui/screens/UIManager.h"

REGISTER(UIUserDataHeader) {
    FIELDS(isPopup, ImgUserAvatar, UserFlag, ExpBar, TfUserName, TfUserId, TfLevel, TfXp, TfUserRank, badgesScroller);
    METHODS(Signal_OnZoomRelease);
}

static void ShowFlag(ImageView& image, const std::string& country) {
    Sprite* flag = country.empty() ? nullptr : Sprite::Find(country);
    image.SetSprite(flag ? flag : Sprite::Find("DEFAULT"));
}

void UIUserDataHeader::ResetData() {
    shown = {};
    for (const Ref<Text>& text : {TfUserName, TfUserId, TfLevel, TfXp, TfUserRank})
        if (text) text->SetText({});
    ExpBar->SetFill(0);
    badgesScroller->ShowBadges({});
    ShowFlag(*UserFlag, {});
    ImgUserAvatar->Show({});
    if (ICollectionFrame* frame = Object().GetInChildren<ICollectionFrame>(true)) frame->SetupDefault();
}

void UIUserDataHeader::FillData(const GameActivityUserDetails& activity, const CoreUserDetails& core) {
    shown = core;
    TfUserName->SetText(isPopup ? core.DisplayName : core.DisplayNameRaw);
    const std::string inFull = core.DisplayNameRaw == core.DisplayName ? "" : core.DisplayNameRaw;
    TfUserId->SetText(isPopup ? inFull : Translation::Text("profile_id") + ": " + core.Id);
    ShowFlag(*UserFlag, activity.CountryCode);
    TfLevel->SetText(std::to_string(activity.Level()));
    TfUserRank->SetText(PlayerData::BuildUserRank(activity.Level()));
    ShowXp(activity);
    badgesScroller->ShowBadges(activity.Badges);
    ImgUserAvatar->Show(core.Id);
    ICollectionFrame* frame = Object().GetInChildren<ICollectionFrame>(true);
    if (frame && core.Id == PlayerData::Instance()->Id())
        frame->SetupForPlayer();
    else if (frame)
        frame->SetupWithMultiplier(core.CollectionsMultiplier, activity.Level());
}

void UIUserDataHeader::ShowXp(const GameActivityUserDetails& activity) {
    const XPProgressionConfigurationHandler& levels = *ConfigurationHandlers::Current().XpProgressionConfigs;
    const XpProgressionConfig* level = levels.progressDictionary.Find(activity.Level());
    const bool isLast = !level || activity.Level() >= levels.GetMaxRank();
    TfXp->SetText(isLast ? Translation::Text("stats_max")
                         : std::to_string(activity.Xp) + " / " + std::to_string(level->XpNeededForNextLevel));
    ExpBar->SetFill(isLast ? 1 : static_cast<float>(activity.Xp) / static_cast<float>(std::max(level->XpNeededForNextLevel, 1)));
}

void UIUserDataHeader::Signal_OnZoomRelease() {
    if (shown.Id.empty() || CoreUserDetails::IsGuest(shown.DisplayNameRaw) || !UIManager::IsInputValid()) return;
    UIZoomedPicture::Open(RectPlace::Of(ImgUserAvatar->Object()), shown.Id);
}
