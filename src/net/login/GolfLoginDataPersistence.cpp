#include "net/login/GolfLoginDataPersistence.h"

#include "engine/storage/ProtectedSettings.h"
#include "engine/storage/Settings.h"

namespace GolfZoLoginFlow {

using Corvalen::ZOLoginFlow::PersistedData;

namespace {

constexpr const char* realmID = "realm_id";
constexpr const char* tokenGuestID = "token_guest_id";
constexpr const char* tokenFBID = "token_fb_id";  // of earlier versions
constexpr const char* alternateTokenID = "alternate_token_id";
constexpr const char* choseLogoutID = "choseLogout_key";
constexpr const char* lastLoginChoice = "last_login_choice";  // the same in earlier versions

/// Earlier versions kept tokens in the clear: they are sealed here, and lie so on the disk after the next save.
std::string ReadToken(const char* key) {
    std::string token = ProtectedSettings::Player().GetText(key);
    const bool isInTheClear = !token.empty() && !SecretBox::IsSealed(Settings::Player().GetText(key));
    if (isInTheClear) ProtectedSettings::Player().SetText(key, token);
    return token;
}

}  // namespace

bool GolfLoginDataPersistence::LastChoiceWasToBeLoggedOut() {
    Settings& settings = Settings::Player();
    const std::string earlierChoice = settings.GetText(lastLoginChoice);
    if (settings.GetInt(choseLogoutID, -1) < 0 && !earlierChoice.empty()) {
        settings.Delete(lastLoginChoice);
        SaveWhetherUserChoseToBeLoggedOut(earlierChoice == "LoggedOut");
    }
    return settings.GetInt(choseLogoutID, -1) == 1;
}

void GolfLoginDataPersistence::SaveWhetherUserChoseToBeLoggedOut(bool choice) {
    Settings::Player().SetInt(choseLogoutID, choice ? 1 : 0);
}

PersistedData GolfLoginDataPersistence::LoadPersistedData() {
    PersistedData data{.GuestToken = ReadToken(tokenGuestID), .AlternateToken = ReadToken(alternateTokenID)};
    const std::string realm = Settings::Player().GetText(realmID);
    if (realm == "guest" && !data.GuestToken.empty()) data.LastUsedIdSource = IdSource::Guest;
    if (realm == "facebook") data.LastUsedIdSource = IdSource::Facebook;
    if (realm == "apple") data.LastUsedIdSource = IdSource::Apple;
    return data;
}

void GolfLoginDataPersistence::SaveLastUsedIdSource(IdSource idSource) {
    const char* realm = "";
    if (idSource == IdSource::Guest) realm = "guest";
    if (idSource == IdSource::Facebook) realm = "facebook";
    if (idSource == IdSource::Apple) realm = "apple";
    Settings::Player().SetText(realmID, realm);
}

void GolfLoginDataPersistence::SaveGuestToken(const std::string& token) {
    ProtectedSettings::Player().SetText(tokenGuestID, token);
}
void GolfLoginDataPersistence::SaveAlternateToken(const std::string& token) {
    ProtectedSettings::Player().SetText(alternateTokenID, token);
}

void GolfLoginDataPersistence::DeleteLastUsedIdSource() {
    Settings::Player().Delete(realmID);
}
void GolfLoginDataPersistence::DeleteGuestToken() {
    Settings::Player().Delete(tokenGuestID);
}
void GolfLoginDataPersistence::DeleteFacebookToken() {
    Settings::Player().Delete(tokenFBID);
}
void GolfLoginDataPersistence::DeleteAlternateToken() {
    Settings::Player().Delete(alternateTokenID);
}
void GolfLoginDataPersistence::CommitSave() {
    Settings::Player().Save();
}

}  // namespace GolfZoLoginFlow
