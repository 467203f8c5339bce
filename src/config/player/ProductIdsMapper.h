#pragma once

/// Everything that a player can own is a product, and its id alone says what kind of thing it is.
class ProductIdsMapper {
public:
    static constexpr int SoftCurrency = 8000, HardCurrency = 8001, LuckyShot = 99990;
    static constexpr int MissionReplace = 100025, MissionGetNew = 100026, PiggyBank = 100027, Frame = 100100;
    static constexpr int SeasonPass = 60000;

    static constexpr bool ProductIsSkin(int id) { return Within(id, 0, 499); }
    static constexpr bool ProductIsClub(int id) { return Within(id, 500, 999); }
    static constexpr bool ProductIsTrail(int id) { return Within(id, 1000, 1499); }
    static constexpr bool ProductIsHole(int id) { return Within(id, 1500, 2000); }  // effects of the hole
    static constexpr bool ProductIsForBall(int id) { return ProductIsSkin(id) || ProductIsTrail(id) || ProductIsHole(id); }
    static constexpr bool ProductIsCustomizationItem(int id) { return Within(id, 0, 2999); }
    static constexpr bool ProductIsBag(int id) { return Within(id, 3000, 3099); }
    static constexpr bool ProductIsTimedBag(int id) { return Within(id, 3100, 3999); }
    static constexpr bool ProductIsClubQuantity(int id) { return Within(id, 6000, 6999); }  // cards of a club
    static constexpr bool ProductIsSoftCurrency(int id) { return id == SoftCurrency; }
    static constexpr bool ProductIsHardCurrency(int id) { return id == HardCurrency; }
    static constexpr bool ProductIsBallPower(int id) { return Within(id, 9000, 9999); }
    static constexpr bool ProductIsBadge(int id) { return Within(id, 10001, 11000); }
    static constexpr bool ProductIsPomItem(int id) { return Within(id, 40000, 49999); }
    static constexpr bool ProductIsPromotion(int id) { return Within(id, 60000, 61999); }
    static constexpr bool ProductIsPlaceholderItem(int id) { return Within(id, 70000, 71999); }
    static constexpr bool ProductIsTierFreeTicket(int id) { return Within(id, 88001, 88099); }
    static constexpr bool ProductIsTierStarterKit(int id) { return Within(id, 88101, 88199); }
    static constexpr bool ProductIsLuckyShot(int id) { return id == LuckyShot; }
    static constexpr bool ProductIsMissionReplace(int id) { return id == MissionReplace; }
    static constexpr bool ProductIsMissionGetNew(int id) { return id == MissionGetNew; }
    static constexpr bool ProductIsPiggyBank(int id) { return id == PiggyBank; }
    static constexpr bool ProductIsFrame(int id) { return id == Frame; }

private:
    static constexpr bool Within(int id, int first, int last) { return first <= id && id <= last; }
};
