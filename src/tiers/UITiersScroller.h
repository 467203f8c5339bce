#pragma once

#include <string>
#include <vector>

#include "config/GameplayTypes.h"
#include "config/document/RecordTable.h"
#include "engine/canvas/Canvas.h"
#include "ui/scrolling/ScrollerController.h"

struct TierConfig;
class UIStarterKitBt;
class UITierItem;

/// The tiers of one way to play, side by side; the one in the middle counts. Rooms with friends use it too.
class UITiersScroller final : public Component {
public:
    std::string card = "tierCard";  // the layout of a card
    Ref<ScrollerController> scrollerController;
    Ref<SceneObject> btScrollLeft, btScrollRight;
    Ref<CanvasGroup> canvasBtnLeft, canvasBtnRight;
    Ref<UIStarterKitBt> btStarterKit;
    float AlphaArrowSpeed = 5;  // a second

    /// A place above 0 is where it begins, unless TierChoice names a tier.
    void InitScroller(const RecordTable<int, TierConfig>& data, GameplayTypes validGameplay, int forcedIndex);
    /// The tiers of rooms with friends, at this one. What the player chooses there is the room's, and not remembered.
    void InitForRoom(const RecordTable<int, TierConfig>& data, GameplayTypes validGameplay, int tierId);
    /// Nothing for a tier that it hasn't.
    void MoveTo(int tierId);
    /// Their ids, in the order of the cards.
    const std::vector<int>& tierEntries() const { return scrollerEntries; }
    /// The one in the middle; null when there are none.
    const TierConfig* GetActualTierConfig() const;
    /// As many as the player has now.
    void ShowTickets();
    void Reset();
    void OnInvokeHideEnd();
    int ReadLastScrollerIdx() const;

    void Signal_OnActualItemChanged(int idx);
    void Signal_OnLeftRelease();
    void Signal_OnRightRelease();

    void OnFrame() override;

private:
    void MakeCards(const RecordTable<int, TierConfig>& data, GameplayTypes validGameplay);
    void Begin(int index);
    int StartIndex(int forcedIndex) const;
    std::vector<UITierItem*> Cards() const;
    void MoveArrows(float seconds);
    void UpdateStarterKit();
    static bool MayTurn();

    std::vector<int> scrollerEntries;
    std::string playerPrefID;
    int actualItemIdx = -1;
    bool starterKitBtnVisible = false, scrollerInitialized = false, isInRoom = false;
};
