#pragma once

#include "engine/canvas/RectPlace.h"
#include "engine/canvas/Text.h"
#include "menu/MenuElement.h"
#include "menu/UIBoxesBar.h"
#include "menu/UIFreeCoinsButton.h"
#include "menu/UIUserElement.h"
#include "ui/screens/UIObject.h"

/// The home page: the player, the ways into a match, and what waits to be collected.
///
/// Features that have a button of their own here put a MenuElement into the layout, see menu/MenuElement.h.
class UIMain final : public UIPage {
public:
    Ref<::UIUserElement> UIUserElement;
    Ref<UIBoxesBar> boxesBar;
    Ref<SceneObject> PromoDisplayGo;  // offers; only while the page stands still

    Ref<SceneObject> btMissions;
    Ref<UIFreeCoinsButton> freeCoinsButton;
    Ref<SceneObject> GiftCounterGo;
    Ref<Text> TfGiftCounter;

    Ref<Text> TfStandardButton;

    /// Gifts and requests of friends that wait for the player.
    void UpdateGiftsUI();

    // Buttons
    void OnPlayClickStandard();
    void OnPlayClickRush();
    void OnBtLuckyShotRelease();
    void OnBtGiftingRelease();
    /// For a button that only opens a screen: tap="Open(UIMissionPopup)".
    void Open(const std::string& screenClass);
    /// Asks whether the player wants to leave the game.
    void OnBackButton() override;

    void InvokeShowStart() override;
    void InvokeShowEnd() override;
    void InvokeHideStart() override;
    void InvokeHideEnd() override;

private:
    void OnSessionStateAction();
    void OnChangeLanguage();
    void SetupMainButtons();
    void ShowBars();
    Routine WaitForLuckyShot();
    void OnLuckyShotUpdateResponse();

    RoutineHandle waitingForLuckyShot;
};
