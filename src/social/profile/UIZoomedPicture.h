#pragma once

#include "engine/canvas/Canvas.h"
#include "menu/UserPicture.h"
#include "ui/screens/UIObject.h"

/// A player's picture, large. It comes out of the small one, and goes back there.
class UIZoomedPicture final : public UIPopup {
public:
    Ref<RectPlace> ZoomedImageContent;
    Ref<UserPicture> ZoomedImage;
    Ref<CanvasGroup> closeButtonFadeGroup, bgClickableFadeGroup;

    static void Open(RectPlace& smallPicture, const std::string& userId);

    void Signal_OnZoomCloseRelease();
    void OnBackButton() override { Signal_OnZoomCloseRelease(); }

private:
    Routine Zoom(bool isOpening);
    /// 0: where the small one is, 1: large in the middle.
    void Place(float part);

    Ref<RectPlace> origin;
    RoutineHandle moving;
};
