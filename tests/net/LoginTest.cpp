// What the login keeps on the device, and what it makes of what earlier versions left there.
#include <gtest/gtest.h>

#include "TestWorld.h"
#include "config/player/PlayerData.h"
#include "core/time/DateTimeUtil.h"
#include "engine/device/Services.h"
#include "engine/storage/ProtectedSettings.h"
#include "engine/storage/Settings.h"
#include "engine/storage/TemporaryPlayerFolder.h"
#include "net/login/AppleSignInWrapper.h"
#include "net/login/GolfLoginDataPersistence.h"
#include "net/login/LoginDates.h"

using namespace Corvalen::AppleSignInFlowWrapper;
using Corvalen::ZOLoginFlow::IdSource;
using GolfZoLoginFlow::GolfLoginDataPersistence;

namespace {
class Login : public testing::Test {
protected:
    TemporaryPlayerFolder folder;
    Settings& settings = Settings::Player();
};
}  // namespace

TEST_F(Login, TokensOfEarlierVersionsAreSealed) {
    settings.SetText("realm_id", "guest");
    settings.SetText("token_guest_id", "from an earlier version");
    GolfLoginDataPersistence persistence;
    persistence.Initialize();
    EXPECT_EQ(persistence.Data().LastUsedIdSource, IdSource::Guest);
    EXPECT_EQ(persistence.Data().GuestToken, "from an earlier version");
    EXPECT_TRUE(SecretBox::IsSealed(settings.GetText("token_guest_id")));
    EXPECT_EQ(ProtectedSettings::Player().GetText("token_guest_id"), "from an earlier version");
}

TEST_F(Login, ARefusedLoginForgetsOnlyItsOwnTokens) {
    GolfLoginDataPersistence persistence;
    persistence.Initialize();
    EXPECT_EQ(persistence.Data().LastUsedIdSource, IdSource::None);
    persistence.SaveSessionData(IdSource::Guest, "guest token");
    persistence.SaveSessionData(IdSource::Facebook, "of Facebook", "alternate token");
    persistence.OnIncorrectLogin(false);

    GolfLoginDataPersistence next;
    next.Initialize();
    EXPECT_EQ(next.Data().LastUsedIdSource, IdSource::None);
    EXPECT_EQ(next.Data().GuestToken, "guest token");
    EXPECT_EQ(next.Data().AlternateToken, "");
}

TEST_F(Login, TheWishToBeLoggedOutIsTakenOverOnce) {
    EXPECT_FALSE(GolfLoginDataPersistence::LastChoiceWasToBeLoggedOut());
    settings.SetText("last_login_choice", "LoggedOut");
    EXPECT_TRUE(GolfLoginDataPersistence::LastChoiceWasToBeLoggedOut());
    EXPECT_FALSE(settings.Has("last_login_choice"));
    GolfLoginDataPersistence::SaveWhetherUserChoseToBeLoggedOut(false);
    EXPECT_FALSE(GolfLoginDataPersistence::LastChoiceWasToBeLoggedOut());
}

TEST_F(Login, DaysAreCountedFromTheFirstLogin) {
    TestWorld world;
    SceneObject::Create("Player").Add<PlayerData>().CoreDetails->Id = "7";
    struct Case {
        double daysAgo;
        int days;
    };
    for (const auto [daysAgo, days] : {Case{0, 0}, Case{0.9, 0}, Case{1.1, 1}, Case{400, 400}, Case{-3, 0}}) {
        SCOPED_TRACE(daysAgo);
        settings.SetText("ppk_first_login_date7", DateTimeUtil::DateTimeToDateStr(DateTime::LocalNow().AddDays(-daysAgo)));
        LoginDates::OnSessionState();
        EXPECT_EQ(LoginDates::DaysSinceFirstLogin, days);
    }
    EXPECT_EQ(DateTimeUtil::DateStrToDateTime(settings.GetText("ppk_first_login_date7"))->Date().ticks, DateTime::LocalNow().Date().ticks)
        << "a date in the future can't have been the first one";
}

TEST_F(Login, AppleTellsNamesOnlyOnceSoTheyAreKept) {
    TestWorld world;
    Services::Reset();
    auto& device = Services::Script<IdentityProviderStandIn>();
    device.supported = true;
    AppleSignInWrapper& apple = SceneObject::Create("Apple").Add<AppleSignInWrapper>();
    world.RunFrame();
    int answers = 0;
    apple.SignIn([&](const AppleSignInResponse& answer) { answers += answer.IsSuccessful; });
    apple.SignIn([&](const AppleSignInResponse& answer) { EXPECT_FALSE(answer.IsSuccessful) << "one at a time"; });
    world.RunFor(0.1);
    EXPECT_EQ(answers, 1);
    apple.UpdateCredentials("refresh");

    device.firstName = device.familyName = "";
    apple.SignIn([&](const AppleSignInResponse& answer) { answers += answer.IsSuccessful; });
    world.RunFor(0.1);
    EXPECT_EQ(answers, 2);
    const AppleCredentials stored = AppleSignInPersistence::LoadCredentials(device.userId);
    EXPECT_EQ(stored.FirstName, "Robin");
    EXPECT_EQ(stored.AuthorizationCode, device.authorizationCode);
    EXPECT_EQ(stored.RefreshToken, "refresh");
    EXPECT_EQ(stored.AuthorizedScopes.size(), 2u);
    EXPECT_TRUE(SecretBox::IsSealed(settings.GetText("ppk_asi_cdls_" + device.userId)));

    device.Revoke();
    world.RunFor(0.1);
    EXPECT_FALSE(apple.IsLoggedIn());
    EXPECT_FALSE(AppleCredentialsSerialization::Read("7", "[1]").AreValid());
}
