#include "menu/FBLoginPrizeData.h"

#include <map>

#include "config/ConfigurationHandlers.h"
#include "config/handlers/BoxesConfigurationHandler.h"
#include "config/handlers/GeneralConfigHandler.h"
#include "config/player/ProductIdsMapper.h"
#include "core/text/StringUtils.h"
#include "core/text/Translation.h"
#include "engine/canvas/Sprite.h"
#include "engine/data/Utf8.h"

namespace {

struct BoxLook {
    const char *sprite, *name;
};

/// Null for a product that is no box.
const BoxLook* BoxOf(int productId) {
    static const std::map<BoxCategory, BoxLook> looks = {{BoxCategory::common, {"sp_BoxCommon", "timed_bag_timedcommon"}},
                                                         {BoxCategory::premium, {"sp_BoxPremium", "timed_bag_timedpremium"}},
                                                         {BoxCategory::vip, {"sp_BoxVip", "timed_bag_timedvip"}},
                                                         {BoxCategory::timedCommon, {"sp_BoxTimedCommon", "timed_bag_timedcommon"}},
                                                         {BoxCategory::timedPremium, {"sp_BoxTimedPremium", "timed_bag_timedpremium"}},
                                                         {BoxCategory::timedVip, {"sp_BoxTimedVip", "timed_bag_timedvip"}}};
    const BoxesConfigurationHandler& boxes = *ConfigurationHandlers::Current().BoxesConfigs;
    const BoxConfig* box = ProductIdsMapper::ProductIsBag(productId) ? boxes.GetBoxConfig(productId) : nullptr;
    const TimedBoxConfig* timedBox = ProductIdsMapper::ProductIsTimedBag(productId) ? boxes.GetTimedBoxConfig(productId) : nullptr;
    if (!box && !timedBox) return nullptr;
    const auto look = looks.find(box ? box->Category : timedBox->Category);
    return look == looks.end() ? nullptr : &look->second;
}

}  // namespace

FBLoginPrizeData FBLoginPrizeData::Configured() {
    const FacebookLoginPrizeInfo prize = ConfigurationHandlers::Current().GeneralConfigs->GetLoginPrizeInfo();
    return Of(prize.productID, prize.amount);
}

FBLoginPrizeData FBLoginPrizeData::Of(int productId, int amount) {
    constexpr const char *descA = "fb_login_invite_descr_box", *descB = "fb_login_invite_descr1b";
    if (const BoxLook* box = BoxOf(productId))
        return {box->sprite, descA, descB, "fb_login_prize_get_a", Translation::Text(box->name), amount};
    return {ProductIdsMapper::ProductIsHardCurrency(productId) ? "sp_HardCurrency_1" : "sp_SoftCurrency_1",
            descA,
            descB,
            "menu_login_fb_prize",
            {},
            amount};
}

Sprite* FBLoginPrizeData::GetSprite() const {
    return Sprite::Find(spriteName);
}

std::string FBLoginPrizeData::Fill(const std::string& key) const {
    const std::string number = KDT::Core::StringUtils::FormatGroupSeparator(amount);
    return std::string(Utf8::Trimmed(Translation::Text(key, {{"$q", number}, {"$i", itemName}, {"$", number}})));
}
