#include "net/login/OnChangeLocale.h"

#include "config/texts/LocalizationManager.h"
#include "core/platform/PluginsUtils.h"
#include "net/GolfNetworkManager.h"
#include "protocol/Message.h"
#include "protocol/Session.h"

CALLBACK_HANDLER(OnChangeLocale)

OnChangeLocale::OnChangeLocale() {
    if (LocalizationManager* texts = LocalizationManager::Instance()) texts->LanguageChosen.Add(&OnChangeLocale::Send);
}

void OnChangeLocale::Send() {
    GolfNetworkManager::Send(golf::Message<golf::req::change_locale_request>(
        {.language_code = LocalizationManager::Instance()->CurrentLangId(), .region_code = PluginsUtils::GetLocale()}));
}
