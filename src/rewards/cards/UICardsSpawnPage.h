#pragma once

#include <optional>
#include <string>
#include <vector>

#include "customization/clubs/Club.h"
#include "engine/picture/Camera.h"
#include "engine/picture/Lighting.h"
#include "rewards/boxes/BoxesManager.h"
#include "rewards/cards/UICard.h"
#include "ui/screens/UIObject.h"

enum class TerrainType;

/// Base of the pages on which prizes come as cards: out of a box, a piggy bank, a starter kit. Shows the 3D scene of the menus, lays the
/// cards out and turns them one after the other. What the player doesn't collect is credited when he leaves.
class UICardsSpawnPage : public UIPage {
public:
    std::string card = "rewardCard";  // a layout

    /// In the order in which they came out.
    const std::vector<Ref<UICard>>& Cards() const { return cards; }

    // For cards and their faces
    virtual void OnEquipTokenShown(UICard& card);
    void RefreshCards();
    std::shared_ptr<BoxItem> PrizeInPlaceOf(const BoxItem& duplicate) const;
    /// What the player wore when the page opened; null and 0 for nothing.
    Club* GetClubOnEnter(TerrainType terrain) const;
    int ItemOnEnter(int typeId) const;

    /// The page that shows cards now; null when there is none.
    static UICardsSpawnPage* Current();

    void InvokeShowStart() override;
    void InvokeHideEnd() override;

protected:
    /// A prize of the lucky shot, which goes on afterwards.
    static bool IsInLuckyShot();
    /// Enters the 3D scene, before the cards come.
    virtual void EnterScene() = 0;
    /// So many come out of the box before anybody knows what is in it.
    virtual int DefineSpawnSetup() const { return 2; }
    virtual CustomizationItemRarity GetDefaultRarityType() const { return CustomizationItemRarity::premium; }
    virtual void OnAllTokensShown() {}

    // Card by card
    /// A box opens: places for so many cards as DefineSpawnSetup says.
    void RetrieveTokensSpawnPositions();
    /// Null when all places are taken.
    UICard* SpawnCard(SceneObject& from);
    /// All cards to their places, with what they hold. Those too many fall apart.
    void LayOut(SceneObject& from);
    /// The next one that hasn't been turned. While it flies, all of them make haste.
    void TapCards();
    /// All of them, one after the other.
    Routine TurnCards();
    void ClearEquipTokens();
    /// One after the other, with effect; the seconds that it takes.
    float DestroyCards();
    /// Whatever wasn't collected.
    void CreditPrizes();

    bool AreAllTokensReady() const;
    bool AreAllTokensShownForBackBtn() const;  // cards that wait for a video don't count
    bool HasCards() const { return !cards.empty(); }
    int CardCount() const { return static_cast<int>(cards.size()); }
    UICard* VideoCard() const;

    Ref<SceneObject> CardsPositions, CardsRoot;
    Prizes m_kReceivedItems;
    bool canRevealEffectBefore = false;
    int currrentSpawnSetup = 0;  // places of the layout, later the number of prizes

private:
    void UseLayout(int places);
    void HurryCards();
    void RememberEquipment();

    std::vector<Ref<SceneObject>> places;
    std::vector<Ref<UICard>> cards;
    int tokenShownCount = 0;
    std::optional<Lighting> lightSettings;  // of the scene behind
    std::vector<int> clubsOnEnter, ballItemsOnEnter;
};
