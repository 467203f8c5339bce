#pragma once

#include <string>

#include "social/profile/UIUserDataContent.h"
#include "social/profile/UIUserDataHeader.h"
#include "ui/screens/UIObject.h"

/// The profile of anybody who was tapped: see Menu::OpenProfile.
class UIUserProfilePopup final : public UIPopup {
public:
    Ref<UIUserDataHeader> UserDataHeader;
    Ref<UIUserDataContent> UserDataContent;

    void ShowUser(const std::string& userId);

    void InvokeShowStart() override;
    void InvokeHideStart() override;

private:
    void FillPlayer();
    void Fill(const golf::user_data& profile);
    std::string userId;  // whose profile shows, or is on its way
};
