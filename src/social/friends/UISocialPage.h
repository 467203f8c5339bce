#pragma once

#include <string>

#include "engine/canvas/Text.h"
#include "ui/screens/UIObject.h"
#include "ui/widgets/LayoutAdapters.h"

/// Behind the footer's button "Friends": who the player's friends are, and what they sent. Each tab looks after itself.
class UISocialPage final : public UIPage {
public:
    enum class SocialTabs { Challenge, Gifts, Inbox };

    /// The one that shows first, this once.
    static inline SocialTabs SocialTab = SocialTabs::Challenge;
    static inline Event<SocialTabs> TabOpened;

    Ref<UITabButtonSelector> friendsTab, inboxTab;
    Ref<SceneObject> friendsSection, inboxSection;
    Ref<SceneObject> btBack;
    Ref<SceneObject> GiftCounterGo;
    Ref<Text> TfGiftCounter;

    void ToggleBackButton(bool enabled) { btBack->SetActive(enabled); }
    /// "Inbox"
    void SetSocialTab(const std::string& tab);
    void Signal_OnChallengeTabRelease() { OnTabRelease(SocialTabs::Challenge); }
    void Signal_OnInboxTabRelease() { OnTabRelease(SocialTabs::Inbox); }
    void Signal_OnBackRelease();

    void InvokeShowStart() override;
    void InvokeHideEnd() override;
    void OnBackButton() override;
    void PlayShowSound() override {}
    void PlayHideSound() override {}

private:
    void OnTabRelease(SocialTabs tab);
    void CountGifts();
};
VALUE_NAMES(UISocialPage::SocialTabs, Challenge, Gifts, Inbox)
