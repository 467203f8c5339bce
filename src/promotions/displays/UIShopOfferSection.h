#pragma once

#include <vector>

#include "engine/canvas/Button.h"
#include "engine/canvas/RectPlace.h"
#include "promotions/displays/CustomCyclicTable.h"
#include "ui/scrolling/UIScrollableArea.h"

class CanvasGroup;

/// The section of the shop where offers take turns, with arrows and dots. Folds up when the last of them has gone.
class UIShopOfferSection final : public UIScrollableArea, public Corvalen::PromoSystem::IPromotionCyclicTableComponentManager {
public:
    Ref<SceneObject> visual;  // the offers stand in it
    Ref<Button> btLeft, btRight;
    Ref<SceneObject> dots, dot;  // the row, and its template with "filled" and "empty"
    Ref<CanvasGroup> group;
    float collapseAnimationDuration = 3;

    void Signal_OnLeftRelease();
    void Signal_OnRightRelease();

    bool ShouldExist() override;
    void OnCreate(const std::any& data, UISectionScroller& scroller) override;
    void OnRefreshData(const std::any& data) override;
    bool OnInstantiate(int phase) override;
    bool OnShow(int phase, bool fromAbove) override;

    void SwitchDisplay(SceneObject& display, Corvalen::PromoSystem::DisplayDirection direction) override;
    void RemoveTable() override;
    void RefreshNavigationItems() override { RefreshSectionNavigationItems(); }

    void OnFrame() override;

private:
    struct CollapseAnimationData {
        bool isCollapsingSection = false;
        float collapseAnimationTime = 0, originalSizeY = 0;
    };

    void SetupVisualComponentObject(SceneObject& layout);
    void RefreshSectionNavigationItems();
    void SetLeftRightButtonsInteractable(bool on);
    void SendAway(const Ref<SceneObject>& display, bool forward);
    void RequestSectionCollapse() { collapseAnimationData.isCollapsingSection = true; }

    Ref<SceneObject> currentDisplay;
    int dotCount = 0;
    CollapseAnimationData collapseAnimationData;
};
