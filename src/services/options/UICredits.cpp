#include "services/options/UICredits.h"

#include "config/ConfigurationHandlers.h"
#include "config/handlers/PlatformServicesHandlers.h"
#include "core/text/Translation.h"

REGISTER(UICredits, UIPopup) {
    FIELDS(scroller, tfCredits);
}

void UICredits::InvokeShowStart() {
    UIPopup::InvokeShowStart();
    const CreditsConfigurationHandler& credits = *ConfigurationHandlers::Current().CreditsConfigs;
    std::string text = credits.CraditsMain;
    if (!credits.CraditsSpecialThanks.empty())
        text += "\n\n\n<size=46><color=#FFEB19FF>" + Translation::Text("credits_category_special_thanks") + "</color></size>\n\n" +
                credits.CraditsSpecialThanks;
    tfCredits->SetRichText(text);
    scroller->ScrollToTop();
}
