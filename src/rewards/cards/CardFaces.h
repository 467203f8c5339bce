#pragma once

#include "customization/ICardFace.h"
#include "customization/screens/UIBallPowerItem.h"
#include "customization/screens/UIClubItem.h"
#include "customization/screens/UICustomizationItem.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/ImageView.h"
#include "engine/canvas/Text.h"
#include "rewards/cards/UICardContent.h"

enum class TerrainType;

/// Coins or gems: once the card has turned they stream into the balance.
class UICardCurrency final : public UICardContent {
public:
    Ref<ClipPlayer> iconAnim;
    Ref<SceneObject> softCurrencyIcon, hardCurrencyIcon;
    Ref<Text> tfAmount;
    Ref<ImageView> glow;
    Color glowColorSoft, glowColorHard, finishedAnimTextColor;

    void Setup(const std::shared_ptr<BoxItem>& item, UICard& card) override;
    void OnEndRotation() override;

private:
    Routine Collect();
};

/// Cards of a club: its own card, as in the bag. It can be put on from here.
class UICardClubItem final : public UICardContent, public ICardFace {
public:
    Ref<UIClubItem> widget;

    void Setup(const std::shared_ptr<BoxItem>& item, UICard& card) override;
    void Refresh() override;
    void OnEndRotation() override;

    void OnEquipRelease() override;
    void OnRelease() override {}
    Club* GetClubOnEnter(TerrainType terrain) const override;

protected:
    CustomizationItemRarity Rarity() const override;

private:
    Routine CountCards();
};

/// A ball skin, trail or hole effect; a tap puts it on, another one takes it off again.
class UICardCustomizationItem final : public UICardContent, public ICardFace {
public:
    Ref<UICustomizationItem> widget;
    Ref<Text> tfKind;

    void Setup(const std::shared_ptr<BoxItem>& item, UICard& card) override;
    void Refresh() override;

    void OnEquipRelease() override;
    void OnRelease() override;
    Club* GetClubOnEnter(TerrainType) const override { return nullptr; }

protected:
    CustomizationItemRarity Rarity() const override;
};

/// A power of the ball; a tap puts it on or takes it off.
class UICardBallPower final : public UICardContent, public ICardFace {
public:
    Ref<UIBallPowerItem> widget;
    Ref<ImageView> icon;

    void Setup(const std::shared_ptr<BoxItem>& item, UICard& card) override;
    void Refresh() override;

    void OnEquipRelease() override {}
    void OnRelease() override;
    Club* GetClubOnEnter(TerrainType) const override { return nullptr; }

    bool IsDifferentRarityLevel(CustomizationItemRarity usual) const override { return usual != CustomizationItemRarity::vip; }

protected:
    CustomizationItemRarity Rarity() const override { return CustomizationItemRarity::premium; }
};

/// Matches in one tier that cost nothing.
class UICardFreeTicketItem final : public UICardContent {
public:
    Ref<UIFreeTicketItem> widget;  // its own picture, over the usual one, once it has come
    Ref<Text> tfQuantity, tfName;

    void Setup(const std::shared_ptr<BoxItem>& item, UICard& card) override;
    std::optional<RevealEffectsTypes> Glow(CustomizationItemRarity usual) const override;
};

class UICardGoldenShot final : public UICardContent {
public:
    Ref<Text> tfLevel;

    void Setup(const std::shared_ptr<BoxItem>& item, UICard& card) override;
};

/// The next piggy bank.
class UICardPiggyBankItem final : public UICardContent {
public:
    Ref<Text> tfLevel;

    void Setup(const std::shared_ptr<BoxItem>& item, UICard& card) override;
};
