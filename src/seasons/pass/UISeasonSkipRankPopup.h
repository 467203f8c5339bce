#pragma once

#include "seasons/pass/UISeasonItemPool.h"
#include "ui/screens/UIObject.h"

/// Completes the rank that the player is on, for gems. Shows what he can claim then.
class UISeasonSkipRankPopup final : public UIPopup {
public:
    Ref<Text> tfCost;
    Ref<SceneObject> freeItemRect, premiumItemRect;
    Ref<UISeasonItemPool> pool;

    void Signal_OnSkipRelease();

    void InvokeShowStart() override;
    void InvokeHideEnd() override;

private:
    void OnSeasonStatusChanged();

    int cost = 0;
    UISeasonItemPool::SeasonItemPoolData freeItem, premiumItem;
};
