#include "luckyshot/UIPrizeLuckyShot.h"

#include "config/ConfigurationHandlers.h"
#include "config/handlers/LuckyShotConfigHandler.h"
#include "engine/canvas/Sprite.h"
#include "engine/data/Numbers.h"
#include "engine/data/Utf8.h"
#include "luckyshot/LuckyShotManager.h"
#include "rewards/boxes/BoxesManager.h"

REGISTER(UIPrizeLuckyShot) {
    FIELDS(PrizeText, PrizeIcon, Circle, CheckIcon, namesBox);
}

void UIPrizeLuckyShot::Show(const std::string& type, int amount, int icon, bool isGolden, const Color& ring) {
    const std::optional<int> box = Numbers::ParseInt(type);
    const bool isSoft = Utf8::Lower(type) == "coins";
    PrizeIcon->SetSprite(box ? BoxesManager::GetBoxSpriteFromInt(*box, isGolden)
                             : Sprite::Find((isSoft ? "sp_SoftCurrency_" : "sp_HardCurrency_") + std::to_string(icon)));
    PrizeText->SetText(!box ? Numbers::Grouped(amount) : namesBox ? "1 " + BoxesManager::GetChestStringNameFromInt(*box) : "1");
    Circle->SetColor(ring);
}

void UIPrizeLuckyShot::SetAchieved(bool isWon) {
    PrizeIcon->Object().SetActive(!isWon);
    PrizeText->Object().SetActive(!isWon);
    CheckIcon->SetActive(isWon);
    Circle->SetColor(Circle->GetColor().WithAlpha(isWon ? 0.4f : 1));
}

/// Where a ring was won, the next one that is left lies now. The cup stays.
static size_t RingAt(size_t prize, size_t count) {
    const LuckyShotManager& manager = *LuckyShotManager::Instance();
    size_t ring = prize;
    while (ring > 0 && ring < count && manager.IsWon(static_cast<int>(ring))) ring++;
    return ring < count ? ring : prize;
}

void UIPrizeLuckyShot::ShowAll(const std::vector<Ref<UIPrizeLuckyShot>>& prizes) {
    const LuckyShotManager& manager = *LuckyShotManager::Instance();
    const LuckyShotConfigHandler& sheets = *ConfigurationHandlers::Current().LuckyShotConfigs;
    const std::optional<golf::lucky_shot>& status = manager.Status();
    const auto* set = status ? sheets.GetGoldenShotPrizesConfig(status->prizeId) : nullptr;
    for (size_t i = 0; i < prizes.size(); ++i) {
        const bool isThere = set && i < set->PrizesList.size();
        prizes[i]->Object().SetActive(isThere);
        if (!isThere) continue;
        const auto& [type, amount] = set->PrizesList[i];
        const size_t ring = RingAt(i, prizes.size());
        const auto* disc = ring > 0 ? sheets.GetGoldenShotDiscConfig(static_cast<int>(ring) - 1) : nullptr;
        constexpr Color cup(0.09f, 0.2f, 0.3f, 1);
        prizes[i]->Show(type, amount, i < set->IconIDs.size() ? set->IconIDs[i] : 1,
                        i < status->golden_prizes.size() && status->golden_prizes[i], disc ? disc->DiscColor : cup);
        prizes[i]->SetAchieved(manager.IsWon(static_cast<int>(i)));
    }
}
