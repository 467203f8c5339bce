#include "rewards/prizes/ProductPicture.h"

#include "config/ConfigurationHandlers.h"
#include "config/handlers/GameplayFeaturesHandlers.h"
#include "config/handlers/ProductsDataHandler.h"
#include "config/handlers/TiersConfigurationHandler.h"
#include "config/player/ProductIdsMapper.h"
#include "content/PackPictures.h"
#include "core/text/Translation.h"
#include "customization/CharacterCustomizationManager.h"
#include "customization/clubs/ClubsManager.h"
#include "engine/canvas/Sprite.h"
#include "engine/data/Numbers.h"
#include "menu/doors/CollectionFrames.h"
#include "rewards/boxes/BoxesManager.h"

using Ids = ProductIdsMapper;

std::string ProductPicture::Describe(int amount) const {
    if (isCurrency) return Translation::Text("prize_amount", {{"#", Numbers::Grouped(amount)}, {"$", name}});
    if (name.empty()) return sprite || isComing ? "x" + std::to_string(amount) : "";
    return amount > 1 ? "x" + std::to_string(amount) + " " + name : name;
}

static ProductPicture OfRandomItem(int id) {
    const RandomItemConfig* item = ConfigurationHandlers::Current().productsPlaceholders->GetItem(id);
    if (!item) return {};
    const std::string rarity = item->IsVip() ? "vip" : "premium", kind = item->IsClub() ? "club" : "ball";
    return {.sprite = Sprite::Find(std::string("sp_Random") + (item->IsVip() ? "Vip" : "Premium") + (item->IsClub() ? "Club" : "Ball")),
            .name = Translation::Text("shop_" + rarity + "_" + kind),
            .rarity = item->Rarity};
}

static Sprite* PileOf(const std::string& currency, int amount) {
    return Sprite::Find(currency + (amount > 50'000 ? "_5" : amount > 10'000 ? "_4" : "_3"));
}

/// After the first tier that it opens.
static std::string NameOfTicket(int id) {
    for (const TierConfig& tier : ConfigurationHandlers::Current().TiersConfigs->TiersConfigByID)
        if (tier.FreeTicketId == id) return Translation::Text("tier_free_ticket", {{"$", tier.GetTierName()}});
    return {};
}

ProductPicture ProductPicture::Of(int id, int amount) {
    if (Ids::ProductIsHardCurrency(id))
        return {.sprite = PileOf("sp_HardCurrency", amount),
                .name = Translation::Text("shop_hardcurrency"),
                .rarity = CustomizationItemRarity::vip,
                .isCurrency = true};
    if (Ids::ProductIsSoftCurrency(id))
        return {.sprite = PileOf("sp_SoftCurrency", amount),
                .name = Translation::Text("shop_softcurrency"),
                .rarity = CustomizationItemRarity::premium,
                .isCurrency = true};
    if (Ids::ProductIsBag(id) || Ids::ProductIsTimedBag(id))
        return {.sprite = BoxesManager::GetBoxSpriteFromInt(id, false), .name = BoxesManager::GetChestStringNameFromInt(id)};
    if (Ids::ProductIsClubQuantity(id) || Ids::ProductIsClub(id)) {
        ClubsManager* clubs = ClubsManager::Instance();
        const Club* club = !clubs ? nullptr : Ids::ProductIsClub(id) ? clubs->GetClub(id) : clubs->GetClubByQuantityId(id);
        if (!club) return {};
        Sprite* icon = club->GetClubIconForUi();
        return {.sprite = icon, .name = Translation::Text(club->Config->Tag), .rarity = club->Config->Rarity, .isComing = !icon};
    }
    if (Ids::ProductIsCustomizationItem(id)) {
        const auto* catalogue = CharacterCustomizationManager::Instance();
        const CustomizationItemData* item = catalogue ? catalogue->GetCustomizationItem(id) : nullptr;
        if (!item) return {};
        Sprite* icon = item->Icon();
        return {.sprite = icon, .name = Translation::Text(item->Config->Tag), .rarity = item->Config->Rarity, .isComing = !icon};
    }
    if (Ids::ProductIsBallPower(id)) {
        const BallPowerConfig* power = ConfigurationHandlers::Current().BallPowersConfigs->powersConfigByID.Find(id);
        if (!power) return {};
        return {.sprite = Sprite::Find("icon_" + power->DisplayName), .name = Translation::Text(power->DisplayName)};
    }
    if (Ids::ProductIsLuckyShot(id)) return {.sprite = Sprite::Find("sp_ModeExtra"), .name = Translation::Text("golden_shot_0")};
    if (Ids::ProductIsPlaceholderItem(id)) return OfRandomItem(id);
    if (Ids::ProductIsTierFreeTicket(id)) {
        Sprite* ticket = PackPictures::FreeTicket(id);
        return {.sprite = ticket, .name = NameOfTicket(id), .isComing = !ticket};
    }
    if (Ids::ProductIsPiggyBank(id)) return {.sprite = Sprite::Find("icon_piggy"), .name = Translation::Text("piggy_bank")};
    if (id == Ids::SeasonPass) return {.sprite = Sprite::Find("icon_season"), .name = Translation::Text("season_pass")};
    if (Ids::ProductIsFrame(id)) {
        const ICollectionFrames* frames = RoomAbove<ICollectionFrames>();
        const std::string next = frames ? frames->FrameToClaim() : "";
        Sprite* frame = next.empty() ? nullptr : frames->FindFrame(next);
        return {.sprite = frame, .name = Translation::Text("collection_acquisition_new_frame"), .isComing = !next.empty() && !frame};
    }
    return {};
}
