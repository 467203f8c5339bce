#pragma once

#include <functional>
#include <memory>
#include <type_traits>

#include "engine/data/Expect.h"
#include "engine/objects/Ref.h"

namespace golf {
struct req;
template <auto type>
struct ContentOf;
}  // namespace golf

/// A request and its answer. Whoever asks hears exactly once, whatever becomes of the link:
///
///     using req = golf::req;
///     Question::Ask<req::claim_prize_response>(golf::Message<req::claim_prize_request>({.id = prize}), this, [this](const auto& answer) {
///         if (const auto* prize = answer.Success()) Show(Delivery(*answer).Take(prize->update_data));
///     });
///
/// A request that the server didn't get goes out again with the next session, and its answer counts on top of that session's state. One
/// that it did get, but whose answer was lost, is in that state already: then there is none. So nothing is worked out ahead: what the
/// answer gives and takes is applied when it is heard, to what the player has then.
class Question {
public:
    template <typename Content>
    class Answer {
    public:
        Answer(const golf::req* message, const Content* told, bool wasInterrupted)
            : wasInterrupted(wasInterrupted), message(message), told(told) {}

        /// What the server has done. Null when it refused, and when the state of a new session tells what came of the request.
        const Content* Success() const { return told && IsGranted(*told) ? told : nullptr; }
        /// The same for a refusal, too: for whoever must know why. Null when there is no answer, or nothing in it.
        const Content* Told() const { return told; }
        /// False when the state of a new session tells.
        explicit operator bool() const { return message != nullptr; }
        const golf::req& operator*() const {
            Expect(message != nullptr, "there is no answer: the session's state tells");
            return *message;
        }

        /// The link was lost in between: the player does something else by now, and no screen should come up.
        const bool wasInterrupted;

    private:
        static bool IsGranted(const Content& told) {
            if constexpr (requires { told.result == Content::success; }) return told.result == Content::success;
            if constexpr (requires { told.status == Content::success; }) return told.status == Content::success;
            return true;
        }
        const golf::req* message;
        const Content* told;
    };

    /// `heard` is a function, or a member function of the asker, and takes an `Answer` of what the answer's kind carries. It isn't called
    /// any more once the asker is destroyed.
    template <auto kind, typename T, typename F>
    static Question Ask(const golf::req& request, T* asker, F heard) {
        return Ask(request, kind, [who = Ref<T>(asker), heard = std::move(heard)](const golf::req* message, bool wasInterrupted) {
            if (!who) return;
            const auto* part = message ? &(message->*golf::ContentOf<kind>::field) : nullptr;
            const Answer<typename golf::ContentOf<kind>::Type> answer(message, part && *part ? &**part : nullptr, wasInterrupted);
            if constexpr (std::is_member_function_pointer_v<F>)
                (who.Get()->*heard)(answer);
            else
                heard(answer);
        });
    }

    /// Nothing was asked.
    Question() = default;
    /// Not answered yet, and the player may be kept waiting: as long as the link stands, and not for longer than that. The answer counts
    /// whenever it comes.
    bool IsAwaited(double seconds = 10) const;

    // For the link, and for tests that play the server
    /// Goes to the first who waits for an answer of this kind.
    static void Hear(const golf::req& message);
    static void OnSentAgain(std::uint32_t number, std::uint32_t newNumber);
    static void OnConnectionEnded();
    /// The session's state is taken in: it answers what was asked up to this request.
    static void OnSessionStarted(std::uint32_t lastNumber);

private:
    struct Open;
    struct All;
    using Heard = std::function<void(const golf::req* message, bool wasInterrupted)>;
    static Question Ask(const golf::req& request, std::int32_t answer, Heard heard);

    std::shared_ptr<const Open> asked;
};
