#pragma once

#include <set>
#include <string>
#include <string_view>

namespace Corvalen::AppleSignInFlowWrapper {

enum class AuthorizationScope { FullName, Email };

/// Who signed in with Apple. The tokens are secrets: no text or log line is ever made from them.
struct AppleCredentials {
    std::string Email, FirstName, FamilyName, UserId, UserData;
    std::set<AuthorizationScope> AuthorizedScopes;
    std::string IdentityToken, AuthorizationCode, RefreshToken;
    bool IsRealUser = false;

    bool AreValid() const { return !UserId.empty() && !IdentityToken.empty() && !AuthorizationCode.empty(); }
    /// Apple tells names and addresses only once: what the newer credentials lack stays. The refresh token is always the newer one.
    void UpdateFrom(const AppleCredentials& newer);
};

/// Credentials as a JSON object. The user id is not in it: it stands in the name of the setting.
namespace AppleCredentialsSerialization {
std::string Write(const AppleCredentials& credentials);
/// Empty credentials from anything but an object.
AppleCredentials Read(const std::string& userId, std::string_view json);
}  // namespace AppleCredentialsSerialization

/// What the device remembers of those who signed in.
class AppleSignInPersistence {
public:
    static std::string LoadCurrentUserId();
    static void SaveCurrentUserId(const std::string& userId);
    static void ClearCurrentUserId();
    static AppleCredentials LoadCredentials(const std::string& userId);
    static void SaveCredentials(const AppleCredentials& credentials);
};

}  // namespace Corvalen::AppleSignInFlowWrapper
