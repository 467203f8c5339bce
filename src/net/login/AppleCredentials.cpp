#include "net/login/AppleCredentials.h"

#include "engine/data/Base64.h"
#include "engine/data/Json.h"
#include "engine/storage/ProtectedSettings.h"
#include "engine/storage/Settings.h"

namespace Corvalen::AppleSignInFlowWrapper {

namespace {
constexpr const char* KEY_USER_ID = "ppk_asi_uid";
const std::string KEY_CREDENTIALS_HEADER = "ppk_asi_cdls_";

void TakeUnlessEmpty(std::string& mine, const std::string& newer) {
    if (!newer.empty()) mine = newer;
}
}  // namespace

void AppleCredentials::UpdateFrom(const AppleCredentials& newer) {
    TakeUnlessEmpty(Email, newer.Email);
    TakeUnlessEmpty(FirstName, newer.FirstName);
    TakeUnlessEmpty(FamilyName, newer.FamilyName);
    TakeUnlessEmpty(UserId, newer.UserId);
    TakeUnlessEmpty(UserData, newer.UserData);
    TakeUnlessEmpty(IdentityToken, newer.IdentityToken);
    TakeUnlessEmpty(AuthorizationCode, newer.AuthorizationCode);
    AuthorizedScopes = newer.AuthorizedScopes;
    RefreshToken = newer.RefreshToken;
    IsRealUser = newer.IsRealUser;
}

std::string AppleCredentialsSerialization::Write(const AppleCredentials& credentials) {
    Json scopes = Json::List();
    for (const AuthorizationScope scope : credentials.AuthorizedScopes) scopes.Add(static_cast<int>(scope));
    return Json::Object({
                            {"email", credentials.Email},
                            {"first_name", credentials.FirstName},
                            {"family_name", credentials.FamilyName},
                            {"user_data", credentials.UserData},
                            {"authorization_scopes", scopes},
                            {"identity_token", Base64::Encode(credentials.IdentityToken)},
                            {"authorization_code", Base64::Encode(credentials.AuthorizationCode)},
                            {"refresh_token", Base64::Encode(credentials.RefreshToken)},
                            {"is_real_user", credentials.IsRealUser ? 1 : 0},
                        })
        .Write();
}

AppleCredentials AppleCredentialsSerialization::Read(const std::string& userId, std::string_view json) {
    const std::optional<Json> stored = Json::Parse(json);
    if (!stored || !stored->IsObject()) return {};
    const auto bytes = [&](const char* member) { return Base64::Decode((*stored)[member].AsText()).value_or(""); };

    AppleCredentials credentials{
        .Email = (*stored)["email"].AsText(),
        .FirstName = (*stored)["first_name"].AsText(),
        .FamilyName = (*stored)["family_name"].AsText(),
        .UserId = userId,
        .UserData = (*stored)["user_data"].AsText(),
        .AuthorizedScopes = {},
        .IdentityToken = bytes("identity_token"),
        .AuthorizationCode = bytes("authorization_code"),
        .RefreshToken = bytes("refresh_token"),
        .IsRealUser = (*stored)["is_real_user"].AsInt() != 0,
    };
    for (const Json& scope : (*stored)["authorization_scopes"].Items())
        credentials.AuthorizedScopes.insert(static_cast<AuthorizationScope>(scope.AsInt()));
    return credentials;
}

std::string AppleSignInPersistence::LoadCurrentUserId() {
    return Settings::Player().GetText(KEY_USER_ID);
}

void AppleSignInPersistence::SaveCurrentUserId(const std::string& userId) {
    Settings::Player().SetText(KEY_USER_ID, userId);
}

void AppleSignInPersistence::ClearCurrentUserId() {
    Settings::Player().Delete(KEY_USER_ID);
}

AppleCredentials AppleSignInPersistence::LoadCredentials(const std::string& userId) {
    return AppleCredentialsSerialization::Read(userId, ProtectedSettings::Player().GetText(KEY_CREDENTIALS_HEADER + userId));
}

void AppleSignInPersistence::SaveCredentials(const AppleCredentials& credentials) {
    ProtectedSettings::Player().SetText(KEY_CREDENTIALS_HEADER + credentials.UserId, AppleCredentialsSerialization::Write(credentials));
}

}  // namespace Corvalen::AppleSignInFlowWrapper
