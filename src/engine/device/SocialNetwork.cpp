#include "engine/device/SocialNetwork.h"

#include <array>
#include <random>

#include "engine/data/Json.h"
#include "engine/data/Text.h"
#include "engine/device/Device.h"
#include "engine/device/OutsideApps.h"
#include "engine/storage/Files.h"

namespace {

const std::string offline = "no network";

bool IsOffline() {
    return Device::Network() == Reachability::None;
}

std::string PersonFile() {
    return Files::PlayerFolder() + "/practicePerson.json";
}

Json KnownPerson() {
    return Json::Parse(Files::Read(PersonFile()).value_or("")).value_or(Json());
}

/// Only of the device's own person, not of one that was set from outside.
void RememberSignIn(bool isSignedIn) {
    Json person = KnownPerson();
    if (person["token"].AsText().empty() || person["signedIn"].AsSwitch() == isSignedIn) return;
    person.Set("signedIn", isSignedIn);
    Files::WriteSecret(PersonFile(), person.Write());
}

}  // namespace

/// Who has signed in stays so, as on a phone, until he signs out.
void SocialNetworkStandIn::Initialize(std::function<void()> done) {
    if (!loggedIn && KnownPerson()["signedIn"].AsSwitch()) {
        FindPerson();
        loggedIn = true;
    }
    Services::Tell(done, delay);
}

/// Fields that were set from outside stay as they are.
void SocialNetworkStandIn::FindPerson() {
    if (!token.empty()) return;
    constexpr std::array names = {"Robin Green", "Alex Brook", "Sam Field",  "Charlie Hill",
                                  "Kim Rivers",  "Jo Meadows", "Toni Banks", "Andy Woods"};
    Json person = KnownPerson();
    if (person["token"].AsText().empty()) {
        std::random_device random;
        const std::string id = Format("{}", 1000000 + random() % 9000000), called = names[random() % names.size()];
        person =
            Json::Object({{"id", id}, {"name", called}, {"token", Format("practice:{}:{:08x}{:08x}:{}", id, random(), random(), called)}});
        Files::WriteSecret(PersonFile(), person.Write());
    }
    if (userId.empty()) userId = person["id"].AsText();
    if (name.empty()) name = person["name"].AsText();
    token = person["token"].AsText();
}

void SocialNetworkStandIn::Ask(const std::string& question, const std::string& agree, std::function<void(const std::string&)> answered) {
    NativeDialog::Show({"Practice network", question, {"Cancel", "No network", agree}}, std::move(answered));
}

void SocialNetworkStandIn::LogIn(std::vector<std::string>, std::function<void(LoginAnswer)> done) {
    FindPerson();
    if (!asksPlayer) return FinishLogIn({loginError, loginCancelled}, std::move(done));
    Ask("Sign in as " + name + "?", "Sign in", [done = std::move(done)](const std::string& answer) {
        if (const auto* network = dynamic_cast<SocialNetworkStandIn*>(&Services::Get<SocialNetwork>()))
            network->FinishLogIn({answer == "No network" ? offline : "", answer == "Cancel"}, done);
    });
}

void SocialNetworkStandIn::FinishLogIn(LoginAnswer answer, std::function<void(LoginAnswer)> done) const {
    if (IsOffline()) answer = {offline};
    Services::Answer(
        [answer = std::move(answer), done = std::move(done)] {
            // Looked up again: the service may have been replaced meanwhile
            if (auto* network = dynamic_cast<SocialNetworkStandIn*>(&Services::Get<SocialNetwork>()))
                if (answer.error.empty() && !answer.cancelled) RememberSignIn(network->loggedIn = true);
            if (done) done(answer);
        },
        delay);
}

void SocialNetworkStandIn::LogOut() {
    RememberSignIn(loggedIn = false);
}

void SocialNetworkStandIn::ShowAppRequest(AppRequest request, std::function<void(AppRequestAnswer)> done) {
    AppRequestAnswer sent{"", false, Format("request-{}", requests.size() + 1), request.recipients.empty() ? invited : request.recipients};
    const std::string text = request.message;
    requests.push_back(std::move(request));
    Send("Send to a friend:\n" + text, "Send",
         [sent = std::move(sent), done = std::move(done)](const std::string& error, bool isCancelled) {
             const bool isSent = error.empty() && !isCancelled;
             if (done) done(isSent ? sent : AppRequestAnswer{error, isCancelled, "", {}});
         });
}

void SocialNetworkStandIn::Feed(FeedPost post, std::function<void(bool)> done) {
    const std::string text = post.contentDescription + "\n" + post.contentTitle;
    posts.push_back(std::move(post));
    Send("Show to your friends:\n" + text, "Post", [done = std::move(done)](const std::string& error, bool isCancelled) {
        if (done) done(error.empty() && !isCancelled);
    });
}

void SocialNetworkStandIn::Send(const std::string& question, const std::string& agree, Sent done) const {
    if (asksPlayer)
        Ask(question, agree,
            [done = std::move(done)](const std::string& answer) { done(answer == "No network" ? offline : "", answer == "Cancel"); });
    else
        Services::Answer([done = std::move(done), error = IsOffline() ? offline : requestError,
                          isCancelled = requestCancelled] { done(error, isCancelled); },
                         delay);
}

void SocialNetworkStandIn::Graph(std::string path, std::string method, std::function<void(GraphAnswer)> done) {
    graphCalls.push_back(method + " " + path);
    Services::Tell(done, delay, method == "GET" ? AnswerTo(path) : GraphAnswer{"", R"({"success":true})", ""});
}

SocialNetwork::GraphAnswer SocialNetworkStandIn::AnswerTo(const std::string& path) const {
    if (IsOffline()) return {offline, "", ""};
    if (auto scripted = graph.find(path); scripted != graph.end()) return {"", scripted->second, ""};
    if (!loggedIn) return {"not logged in", "", ""};
    std::string_view what = path;
    if (what.starts_with('/')) what.remove_prefix(1);
    if (what.starts_with("me/permissions")) {
        Json list = Json::List();
        for (const std::string& permission : grantedPermissions)
            list.Add(Json::Object({{"permission", permission}, {"status", "granted"}}));
        return {"", Json::Object({{"data", list}}).Write(), ""};
    }
    if (what.starts_with("me/friends")) return {"", R"({"data":)" + friends + "}", ""};
    if (what.starts_with("me/invitable_friends")) return {"", R"({"data":)" + invitableFriends + "}", ""};
    if (what.starts_with("me/apprequests")) return {"", R"({"data":)" + appRequests + "}", ""};
    if (what.starts_with("me?fields=token_for_business"))
        return {"", Json::Object({{"token_for_business", tokenForBusiness}, {"id", userId}}).Write(), ""};
    if (what.starts_with("me?")) return {"", Json::Object({{"id", userId}, {"name", name}, {"email", email}}).Write(), ""};
    return {"unknown path", "", ""};
}
