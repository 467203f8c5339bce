#include "net/login/OnChangeLocale.h"

#include "config/texts/LocalizationManager.h"
#include "core/platform/PluginsUtils.h"
#include "net/GolfNetworkManager.h"
#include "protocol/Session.h"

CALLBACK_HANDLER(OnChangeLocale)

OnChangeLocale::OnChangeLocale() {
    if (LocalizationManager* texts = LocalizationManager::Instance()) texts->LanguageChosen.Add(&OnChangeLocale::Send);
}

void OnChangeLocale::Send() {
    golf::req message;
    message.type = golf::req::change_locale_request;
    message.change_locale_request_data =
        golf::locale_info{.language_code = LocalizationManager::Instance()->CurrentLangId(), .region_code = PluginsUtils::GetLocale()};
    GolfNetworkManager::Send(std::move(message));
}
