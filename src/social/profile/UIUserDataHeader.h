#pragma once

#include "config/player/GameActivityUserDetails.h"
#include "engine/canvas/ImageView.h"
#include "engine/canvas/Text.h"
#include "menu/UserPicture.h"
#include "progression/badges/BadgesListAdapter.h"

/// The upper half of a profile: face, name, country, level, and how far it is to the next one. A tap on the face shows it large.
class UIUserDataHeader final : public Component {
public:
    bool isPopup = false;  // over other screens the short name stands first
    Ref<UserPicture> ImgUserAvatar;
    Ref<ImageView> UserFlag, ExpBar;
    Ref<Text> TfUserName, TfUserId, TfLevel, TfXp, TfUserRank;
    Ref<BadgesListAdapter> badgesScroller;

    /// Nobody yet.
    void ResetData();
    void FillData(const GameActivityUserDetails& activity, const CoreUserDetails& core);

    void Signal_OnZoomRelease();

private:
    void ShowXp(const GameActivityUserDetails& activity);
    CoreUserDetails shown;
};
