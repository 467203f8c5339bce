#include "net/login/LoginDataPersistence.h"

#include <ranges>
#include <utility>

namespace Corvalen::ZOLoginFlow {

void LoginDataPersistence::Initialize() {
    RegisterToImplementationReady([this] {
        data = LoadPersistedData();
        isInitialized = true;
        const auto waiting = std::exchange(listeners, {});
        for (const auto& listener : std::views::reverse(waiting)) listener();
    });
}

void LoginDataPersistence::SaveSessionData(IdSource idSource, const std::string& authenticationToken, const std::string& alternateToken) {
    const bool isOtherSource = idSource != data.LastUsedIdSource;
    const bool isNewGuestToken = idSource == IdSource::Guest && !authenticationToken.empty() && authenticationToken != data.GuestToken;
    if (isOtherSource) SaveLastUsedIdSource(data.LastUsedIdSource = idSource);
    if (isNewGuestToken) SaveGuestToken(data.GuestToken = authenticationToken);
    if (!alternateToken.empty()) SaveAlternateToken(data.AlternateToken = alternateToken);
    if (isOtherSource || isNewGuestToken || !alternateToken.empty()) CommitSave();
}

void LoginDataPersistence::UpdateAlternateToken(const std::string& token) {
    SaveAlternateToken(data.AlternateToken = token);
    CommitSave();
}

void LoginDataPersistence::ClearGuestToken() {
    data.GuestToken.clear();
    DeleteGuestToken();
    CommitSave();
}

void LoginDataPersistence::OnLogOut() {
    data.AlternateToken.clear();
    DeleteAlternateToken();
    CommitSave();
}

void LoginDataPersistence::OnHostChanged() {
    data = {};
    DeleteLastUsedIdSource();
    DeleteGuestToken();
    DeleteFacebookToken();
    DeleteAlternateToken();
    CommitSave();
}

void LoginDataPersistence::OnIncorrectLogin(bool isGuest) {
    if (isGuest) {
        data.GuestToken.clear();
        DeleteGuestToken();
    } else {
        data.AlternateToken.clear();
        DeleteFacebookToken();
        DeleteAlternateToken();
    }
    data.LastUsedIdSource = IdSource::None;
    DeleteLastUsedIdSource();
    CommitSave();
}

}  // namespace Corvalen::ZOLoginFlow
