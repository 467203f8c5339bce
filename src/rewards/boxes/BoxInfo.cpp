#include "rewards/boxes/BoxInfo.h"

#include "config/ConfigurationHandlers.h"
#include "core/platform/DeviceUtils.h"
#include "core/text/Translation.h"
#include "engine/data/Utf8.h"
#include "ui/screens/UIManager.h"

REGISTER(UIBoxCardsInfoItem) {
    FIELDS(premiumCards, vipCards, ParticleSystemByCount, tfAmount, tfDescription);
}
REGISTER(OddsEntry) {
    FIELDS(EntryID, titleID, descID);
    METHODS(Signal_OnInfoButtonClick);
}
REGISTER(UIOddsInfoPopup, UIPopup) {
    FIELDS(tfTitle, tfDescription);
    METHODS(Signal_OnViewLinkRelease);
}

namespace {

/// Only web addresses go to the browser; it looks itself.
void OpenLink(const std::string& entryID) {
    if (const OddsInfoEntryConfig* entry = ConfigurationHandlers::Current().OddsConfigs->GetOddsInfoConfig(entryID))
        Corvalen::KRPrime::Webpage::OpenWebpage(entry->Link);
}

bool IsBlank(const std::string& key) {
    return key.empty() || Utf8::Trimmed(Translation::Text(key)).empty();
}

}  // namespace

void UIBoxCardsInfoItem::Setup(const BoxConfig& box, bool vip) {
    const int count = vip ? box.VipCards : box.PremiumCards;
    const auto show = [](const std::vector<Ref<SceneObject>>& cards, int most) {
        for (size_t i = 0; i < cards.size(); i++) cards[i]->SetActive(static_cast<int>(i) < most);
    };
    show(vipCards, vip ? count : 0);
    show(premiumCards, vip ? 0 : count);
    for (const Ref<SceneObject>& effect : ParticleSystemByCount) effect->SetActive(false);
    const int most = static_cast<int>(ParticleSystemByCount.size());
    if (count > 0 && count <= most) ParticleSystemByCount[static_cast<size_t>(count - 1)]->SetActive(true);
    tfAmount->SetText("x" + std::to_string(count));
    tfDescription->SetKey(std::string(vip ? "card_vip_" : "card_premium_") + (count == 1 ? "singular" : "plural"));
}

void OddsEntry::Signal_OnInfoButtonClick() {
    if (titleID.empty() || descID.empty() || (IsBlank(titleID) && IsBlank(descID))) return OpenLink(EntryID);
    UIManager::Instance->Show<UIOddsInfoPopup>()->Setup(EntryID, titleID, descID);
}

void UIOddsInfoPopup::Setup(const std::string& entryID, const std::string& titleID, const std::string& descID) {
    entry = entryID;
    tfTitle->SetKey(titleID);
    tfDescription->SetKey(descID);
}

void UIOddsInfoPopup::Signal_OnViewLinkRelease() {
    OpenLink(entry);
}
