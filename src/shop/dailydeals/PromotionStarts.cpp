#include "shop/dailydeals/PromotionStarts.h"

#include <algorithm>
#include <charconv>

#include "config/ConfigurationHandlers.h"
#include "config/handlers/GeneralConfigHandler.h"
#include "config/player/PlayerData.h"
#include "engine/data/Text.h"
#include "engine/storage/Settings.h"
#include "engine/time/Clocks.h"

namespace {

std::string Key() {
    return PlayerData::Instance()->Id() + "_ppk_smactivets";
}

std::uint32_t Now() {
    return static_cast<std::uint32_t>(WallClock::UnixSeconds());
}

}  // namespace

/// "spring-1750000000,summer-1750086400"
void PromotionStarts::Load() {
    PromoActivationInfoes.clear();
    const std::string text = Settings::Player().GetText(Key());
    for (size_t begin = 0; begin < text.size();) {
        const size_t end = std::min(text.find(',', begin), text.size());
        const std::string_view entry = std::string_view(text).substr(begin, end - begin);
        begin = end + 1;
        const size_t dash = entry.rfind('-');
        PromoActivationInfo one;
        if (dash == std::string_view::npos) continue;
        one.promoId = entry.substr(0, dash);
        if (std::from_chars(entry.data() + dash + 1, entry.data() + entry.size(), one.timestamp).ec == std::errc())
            PromoActivationInfoes.push_back(one);
    }
}

void PromotionStarts::SavePromoTimestamps() const {
    std::string text;
    for (const PromoActivationInfo& one : PromoActivationInfoes)
        text += (text.empty() ? "" : ",") + one.promoId + "-" + std::to_string(one.timestamp);
    Settings::Player().SetText(Key(), text);
}

void PromotionStarts::Add(const std::string& promotion) {
    if (std::ranges::find(PromoActivationInfoes, promotion, &PromoActivationInfo::promoId) != PromoActivationInfoes.end()) return;
    PromoActivationInfoes.push_back({promotion, Now()});
    SavePromoTimestamps();
}

void PromotionStarts::Remove(const std::string& promotion) {
    if (std::erase_if(PromoActivationInfoes, [&](const PromoActivationInfo& one) { return one.promoId == promotion; }) > 0)
        SavePromoTimestamps();
}

void PromotionStarts::CleanUp(const std::vector<std::string>* active) {
    constexpr std::uint32_t kept = 7 * 24 * 60 * 60;
    const auto isOver = [&](const PromoActivationInfo& one) {
        return Now() - one.timestamp > kept || (active && std::ranges::find(*active, one.promoId) == active->end());
    };
    if (std::erase_if(PromoActivationInfoes, isOver) > 0) SavePromoTimestamps();
}

bool PromotionStarts::CanShowDailyDeal() const {
    constexpr int day = 24 * 60 * 60;
    const int interval = ConfigurationHandlers::Current().GeneralConfigs->GetIntValue("suppressDealsForPromoInterval", day);
    return std::ranges::none_of(PromoActivationInfoes, [&](const PromoActivationInfo& one) {
        return Now() - one.timestamp < static_cast<std::uint32_t>(std::max(interval, 0));
    });
}
