#pragma once

#include <optional>

#include "config/CustomizationEnumerations.h"
#include "config/player/BoxItem.h"
#include "engine/objects/Component.h"
#include "rewards/RevealEffectsElement.h"

class UICard;

/// The face of a reward card: shows one prize, and knows how rare it is. Each kind of prize has its own class and a layout of that name.
class UICardContent : public Component {
public:
    /// The layout for a kind of prize; null for kinds without a face.
    static const char* LayoutFor(BoxItem::BoxItemType type);

    virtual void Setup(const std::shared_ptr<BoxItem>& item, UICard& card);
    /// What the player wears has changed.
    virtual void Refresh() {}

    // The card turns
    virtual void OnStartRotation();
    virtual void OnShown() {}
    virtual void OnEndRotation() {}

    /// The prize is rarer than what this box usually holds: the card doesn't turn at the first tap.
    virtual bool IsDifferentRarityLevel(CustomizationItemRarity usual) const;
    /// How the card glows; none for common prizes.
    virtual std::optional<RevealEffectsTypes> Glow(CustomizationItemRarity usual) const;

    /// Of a duplicate nothing can be put on.
    void SetInputEnabled(bool on);

protected:
    virtual CustomizationItemRarity Rarity() const { return CustomizationItemRarity::common; }
    BoxItem& Item() const { return *item; }
    UICard& Card() const { return *card; }

private:
    std::shared_ptr<BoxItem> item;
    Ref<UICard> card;
};
