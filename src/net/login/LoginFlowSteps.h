#pragma once

#include "core/time/TimeOut.h"
#include "engine/objects/Routine.h"
#include "net/login/LoginFlowStep.h"

// Steps that every game's logins have. Where they need the game, it completes them.

namespace Corvalen::ZOLoginFlow {

/// Waits for something, but not for ever.
class WaitingLoginFlowStep : public BranchingLoginFlowStep, private Corvalen::Core::TimeOutListener {
public:
    explicit WaitingLoginFlowStep(const std::string& id) : timeOut(id) {}

    void OnResult(std::string_view resultId) override;

protected:
    void StartTimeOut(float seconds);
    void StopTimeOut() { timeOut.StopTimeOut(); }
    virtual void OnTimeOut() = 0;
    void PerformStepAbort() override { StopTimeOut(); }

private:
    void OnTimeOut(const std::string& id) final;

    Corvalen::Core::TimeOut timeOut;
};

/// Whose account was used last: "none", "guest", "facebook" or "apple"; "timeout" when the device doesn't tell in time.
class EvaluatePreviousCredentials : public WaitingLoginFlowStep {
public:
    EvaluatePreviousCredentials() : WaitingLoginFlowStep("LoginFlow_EvaluatePreviousCredentials") {}

protected:
    virtual float GetTimeOutSeconds() const = 0;

private:
    void PerformStep() override;
    void Evaluate();
    void OnTimeOut() override { OnResult("timeout"); }
};

/// Signs in where the login target's identity comes from: "success", "failure" or "ongoing_server_connection".
class IdSourceNetworkLogin : public WaitingLoginFlowStep {
public:
    IdSourceNetworkLogin() : WaitingLoginFlowStep("LoginFlow_IdSourceNetworkLogin_Initialization") {}

protected:
    virtual float GetInitializationTimeoutSeconds() const = 0;
    virtual bool IsThereAnOngoingServerConnection() const = 0;

private:
    void PerformStep() override;
    Routine PollInitialization();
    void LogIn();
    void Finish();
    void OnTimeOut() override;
    void PerformStepAbort() override;

    RoutineHandle initializationPoll;
};

/// Asks the server to link the present account with the new identity.
class LinkAttempt : public WaitingLoginFlowStep {
public:
    LinkAttempt() : WaitingLoginFlowStep("LoginFlow_LinkAttempt") {}

protected:
    virtual float GetTimeoutSeconds() const = 0;
    virtual void TriggerRequest(const std::string& token) = 0;
    virtual void InvalidateRequest() = 0;

private:
    void PerformStep() override;
    void OnTimeOut() override;
};

/// Keeps the login data and goes to the server.
class ServerLogin : public LoginFlowStep {
protected:
    virtual void DoLogin() = 0;

private:
    void PerformStep() override;
};

/// The account that was used last is the one to log in with; a guest's when there was none.
void SetLoginTargetToLastUsedCredentials(LoginFlowState& state);
// Out of where an identity comes from: the one that was to be logged in with, and the present one.
void IdSourceNetworkLogoutNewIdentity(LoginFlowState& state);
void IdSourceNetworkLogoutOldIdentity(LoginFlowState& state);

}  // namespace Corvalen::ZOLoginFlow
