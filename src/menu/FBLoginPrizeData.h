#pragma once

#include <string>

class Sprite;

/// How the prize for signing in with the social network looks and reads, wherever it is promised.
struct FBLoginPrizeData {
    std::string spriteName;
    std::string descA, descB, btDesc;  // text keys
    std::string itemName;              // in the player's language; empty for coins and gems
    int amount = 0;

    /// The one that the configuration promises.
    static FBLoginPrizeData Configured();
    /// Coins for a product that has no look of its own.
    static FBLoginPrizeData Of(int productId, int amount);

    Sprite* GetSprite() const;
    /// "Get 1000", "Get 1 gold bag"
    std::string GetTextDescriptionA() const { return Fill(descA); }
    std::string GetTextDescriptionB() const { return Fill(descB); }
    std::string GetButtonTextDescription() const { return Fill(btDesc); }

private:
    std::string Fill(const std::string& key) const;
};
