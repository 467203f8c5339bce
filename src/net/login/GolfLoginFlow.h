#pragma once

#include <optional>
#include <string>

#include "net/login/LoginFlow.h"
#include "protocol/Session.h"

using Corvalen::ZOLoginFlow::IdSource;

/// Signs the player in: at the start, as a guest, with Facebook or Apple, and links a guest's account with those.
/// Part of the first scene; stays for the whole game.
class GolfLoginFlow final : public Corvalen::ZOLoginFlow::LoginFlow {
public:
    /// What the player hears when the new session begins.
    enum class FinalFeedback { None, AccountLinked, AccountRestored };

    /// Null before the first scene and in tests of single features.
    static GolfLoginFlow* Instance();

    /// At the start of the main scene: as the last time, or the choice of a login after a log-out.
    void InitialLogin();
    void LoginWithLastUsedCredentials();
    void LoginAsGuest();
    void LoginWithFacebook();
    void LoginWithApple();
    /// Towards this identity, without a word to the player.
    void StartWrappedLoginFlow(IdSource source);

    /// The player wants to leave, and to choose a login the next time.
    void LogOut() override;
    void LogOutWithoutSaving();
    /// For those who know the player's friends from Facebook: that has ended, too.
    Event<> LoggedOut;
    static void SignOutFromIdSourceNetworks();
    /// Ends a running login, and what it would have told in the end.
    void Abort() override;
    void ShowUiLoginPage();
    bool CanSeeAppleLogin() const;

    // A login that must wait for the session that is just being opened.
    void RequestLoginAtNextSessionState(IdSource source) { loginAtNextSessionState = source; }
    void ClearLoginRequestForTheNextSessionState() { loginAtNextSessionState.reset(); }
    /// For the session start, once; nothing when none waits.
    std::optional<IdSource> TakeQueuedLogin() { return std::exchange(loginAtNextSessionState, std::nullopt); }
    /// Such a login took the place of the session's start and came to nothing: the player goes back in as before. False in any other case.
    bool ReturnToInterruptedSession();

    /// Texts about an identity end in its name.
    static std::string TextEnding(IdSource source);
    void SetFinalFeedback(FinalFeedback feedback, IdSource source) { finalFeedback = {feedback, source}; }
    /// Tells the player when an account was linked or found again.
    void ShowLoginFinalFeedbackPopup();

    static IdSource ConvertRealmToIdSource(golf::create_session::realm_enum realm);
    IdSource GetCurrentIdSource() const override;

    void OnWake() override;

private:
    Routine LogInAfterLastWords();
    std::unique_ptr<Corvalen::ZOLoginFlow::LoginDataPersistence> CreateLoginDataPersistence() override;
    IdSources CreateLoginIdSources() override;
    Corvalen::ZOLoginFlow::LoginFlowStep& CreateLastUsedCredentialLogin(Corvalen::ZOLoginFlow::LoginFlowGraph& login) override;
    Corvalen::ZOLoginFlow::LoginFlowStep& CreateIdSourceLogin(Corvalen::ZOLoginFlow::LoginFlowGraph& login) override;

    std::optional<IdSource> loginAtNextSessionState;
    struct {
        FinalFeedback feedback = FinalFeedback::None;
        IdSource source = IdSource::None;
    } finalFeedback;
};
