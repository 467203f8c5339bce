#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/device/Services.h"

/// The social network that players sign in with and invite their friends from.
class SocialNetwork : public OutsideService {
public:
    using StandIn = class SocialNetworkStandIn;

    struct LoginAnswer {
        std::string error;  // empty when nothing went wrong
        bool cancelled = false;
    };
    enum class RequestAction { None, Send, AskFor };
    struct AppRequest {
        std::string title, message, data;
        RequestAction action = RequestAction::None;
        std::string objectId;
        std::vector<std::string> recipients;  // empty: the player chooses
        std::vector<std::string> filters;
    };
    struct AppRequestAnswer {
        std::string error;
        bool cancelled = false;
        std::string requestId;
        std::vector<std::string> recipients;
    };
    struct FeedPost {
        std::string contentURL, contentTitle, contentDescription, photoURL;
    };
    struct GraphAnswer {
        std::string error;
        std::string text;     // JSON
        std::string picture;  // encoded bytes, when a picture was asked for
    };

    virtual void Initialize(std::function<void()> done) = 0;
    virtual bool IsLoggedIn() const = 0;
    virtual std::string AccessToken() const = 0;
    virtual std::string UserId() const = 0;
    virtual void ActivateApp() = 0;
    virtual void LogIn(std::vector<std::string> permissions, std::function<void(LoginAnswer)> done) = 0;
    virtual void LogOut() = 0;
    virtual void ShowAppRequest(AppRequest request, std::function<void(AppRequestAnswer)> done) = 0;
    /// Shows the player what his friends would read. True when he sent it.
    virtual void Feed(FeedPost post, std::function<void(bool)> done) = 0;
    /// Where its pictures are.
    virtual std::string GraphAddress() const = 0;
    /// `method` is GET or DELETE.
    virtual void Graph(std::string path, std::string method, std::function<void(GraphAnswer)> done) = 0;
};

/// Knows one person for each device: who that is comes out at the first sign-in, and stays.
class SocialNetworkStandIn final : public SocialNetwork {
public:
    using Interface = SocialNetwork;

    // What it answers
    std::string userId, name, email = "robin@example.com";
    std::string token, tokenForBusiness = "practice-business";  // the token tells the practice server id and name
    std::vector<std::string> grantedPermissions = {"public_profile", "email", "user_friends"};
    bool loggedIn = false;
    std::string loginError;
    bool loginCancelled = false;
    std::string requestError;
    bool requestCancelled = false;
    std::vector<std::string> invited = {"1000012"};  // whom the player chooses in the invite dialogue
    // JSON lists
    std::string friends = R"([{"id":"1000002","name":"Alex Brook"},{"id":"1000003","name":"Kim Rivers"}])",
                invitableFriends = R"([{"id":"1000012","name":"Lou Heath"},{"id":"1000013","name":"Max Woods"}])", appRequests = "[]";
    std::string graphAddress = "https://graph.example.com";
    std::map<std::string, std::string> graph;  // answers by path, before the built-in ones
    bool asksPlayer = false;                   // whoever plays chooses how signing in and inviting end
    float delay = 0;                           // seconds until any answer

    // What it was asked
    int activations = 0;
    std::vector<AppRequest> requests;
    std::vector<FeedPost> posts;
    std::vector<std::string> graphCalls;  // "GET /me"

    void Initialize(std::function<void()> done) override;
    bool IsLoggedIn() const override { return loggedIn; }
    std::string AccessToken() const override { return loggedIn ? token : ""; }
    std::string UserId() const override { return loggedIn ? userId : ""; }
    void ActivateApp() override { activations++; }
    void LogIn(std::vector<std::string> permissions, std::function<void(LoginAnswer)> done) override;
    void LogOut() override;
    void ShowAppRequest(AppRequest request, std::function<void(AppRequestAnswer)> done) override;
    void Feed(FeedPost post, std::function<void(bool)> done) override;
    std::string GraphAddress() const override { return graphAddress; }
    void Graph(std::string path, std::string method, std::function<void(GraphAnswer)> done) override;

private:
    using Sent = std::function<void(const std::string& error, bool isCancelled)>;
    /// Ends as whoever plays chooses, or as the fields say.
    void Send(const std::string& question, const std::string& agree, Sent done) const;
    /// In a dialogue that says what this is. The game's time stands still, as under a screen of the phone.
    static void Ask(const std::string& question, const std::string& agree, std::function<void(const std::string& answer)> answered);
    void FinishLogIn(LoginAnswer answer, std::function<void(LoginAnswer)> done) const;
    void FindPerson();
    GraphAnswer AnswerTo(const std::string& path) const;
};
