#include "net/Question.h"

#include <algorithm>
#include <deque>
#include <set>

#include "engine/objects/World.h"
#include "engine/time/Clocks.h"
#include "net/GolfNetworkManager.h"
#include "net/link/MessageNumbering.h"
#include "net/session/OnSessionState.h"
#include "protocol/Message.h"

struct Question::Open {
    std::int32_t answer;
    Heard heard;
    std::uint32_t number = 0;  // of the request, when it went out last
    double askedAt = RealTime::Now();
    bool wasInterrupted = false;
};

/// Of the running game, in the order in which they were asked: the server answers in that order.
struct Question::All final : System {
    std::deque<std::shared_ptr<Open>> open;
    std::set<std::int32_t> kinds;  // of answers that come here

    /// The first one that this holds for; null when there is none.
    template <typename Condition>
    std::shared_ptr<Open> Take(Condition isMeant) {
        const auto found = std::ranges::find_if(open, [&](const auto& one) { return isMeant(*one); });
        if (found == open.end()) return nullptr;
        std::shared_ptr<Open> taken = *found;
        open.erase(found);
        return taken;
    }
    static void Tell(Open& one, const golf::req* message) { std::exchange(one.heard, nullptr)(message, one.wasInterrupted); }
};

Question Question::Ask(const golf::req& request, std::int32_t answer, Heard heard) {
    All& all = World::Current().Get<All>();
    Question question;
    const auto open = std::make_shared<Open>(Open{answer, std::move(heard)});
    question.asked = open;
    all.open.push_back(open);
    if (GolfNetworkManager* link = GolfNetworkManager::Instance()) {
        if (all.kinds.insert(answer).second) link->RegisterToEventByType(answer, &Question::Hear);
        GolfNetworkManager::Send(request);
        open->number = static_cast<std::uint32_t>(link->Numbering().ClientMsgId());
    }
    return question;
}

bool Question::IsAwaited(double seconds) const {
    return asked && asked->heard && !asked->wasInterrupted && RealTime::Now() < asked->askedAt + seconds;
}

void Question::Hear(const golf::req& message) {
    if (OnSessionState::IsOlderThanSession(message)) return;  // who asked has heard that the session's state tells
    const auto asked = World::Current().Get<All>().Take([&](const Open& one) { return one.answer == message.type; });
    if (!asked) return;
    // The server has got it, and all that was asked before.
    if (const GolfNetworkManager* link = GolfNetworkManager::Instance())
        link->Numbering().ClearConfirmedClientRequests(static_cast<std::int32_t>(asked->number));
    All::Tell(*asked, &message);
}

void Question::OnSentAgain(std::uint32_t number, std::uint32_t newNumber) {
    for (const auto& one : World::Current().Get<All>().open) {
        if (one->number != number) continue;
        one->number = newNumber;
        one->wasInterrupted = true;
    }
}

void Question::OnConnectionEnded() {
    for (const auto& one : World::Current().Get<All>().open) one->wasInterrupted = true;
}

void Question::OnSessionStarted(std::uint32_t lastNumber) {
    All& all = World::Current().Get<All>();
    while (const auto settled = all.Take([&](const Open& one) { return one.number <= lastNumber; })) All::Tell(*settled, nullptr);
}
