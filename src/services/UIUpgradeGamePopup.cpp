#include "services/UIUpgradeGamePopup.h"

#include "config/ConfigurationHandlers.h"
#include "config/handlers/GeneralConfigHandler.h"
#include "core/text/StringUtils.h"
#include "core/text/Translation.h"
#include "engine/device/Device.h"
#include "engine/device/OutsideApps.h"

REGISTER(UIUpgradeGamePopup, UIPopup) {
    FIELDS(tfTitle, tfDescr, tfPrize, tfBottomDescr, tfButtonDescr, iconProduct, closeBtn, storePage);
    METHODS(SetupPopup, Signal_OnContinueRelease, Signal_OnCloseRelease);
}

void UIUpgradeGamePopup::SetupPopup(bool isSkippable) {
    skippable = isSkippable;
    tfTitle->SetKey("upgrade_title");
    tfDescr->SetKey(skippable ? "upgrade_prize_descr" : "upgrade_hard_update_descr");
    tfButtonDescr->SetKey(skippable ? "upgrade_update_now" : "menu_continue");
    if (skippable) ShowPrize();
    closeBtn->SetActive(skippable);
    for (SceneObject* ofPrize : {&tfPrize->Object(), &tfBottomDescr->Object(), &iconProduct->Object()}) ofPrize->SetActive(skippable);
}

void UIUpgradeGamePopup::ShowPrize() {
    const GeneralConfigHandler& configured = *ConfigurationHandlers::Current().GeneralConfigs;
    const bool isHard = configured.GetBoolValue("upgradeCashRewardIsHardCurrency", true);
    iconProduct->SetSpriteNamed(isHard ? "sp_HardCurrency_3" : "sp_SoftCurrency_3");
    tfPrize->SetText(Translation::Text("upgrade_prize",
                                       {{"#", KDT::Core::StringUtils::FormatGroupSeparator(configured.GetIntValue("upgradeCashReward", 0))},
                                        {"$", Translation::Text(isHard ? "shop_hardcurrency" : "shop_softcurrency")}}));
    tfBottomDescr->SetKey("upgrade_footer");
}

void UIUpgradeGamePopup::Signal_OnContinueRelease() {
    Browser::Open(storePage + Device::Facts().packageId);
    if (skippable) Signal_OnCloseRelease();
}

void UIUpgradeGamePopup::OnBackButton() {
    if (skippable) Signal_OnCloseRelease();
}
