#pragma once

#include <functional>
#include <memory>
#include <type_traits>

#include "engine/data/Expect.h"
#include "engine/objects/Ref.h"
#include "protocol/Request.h"

/// A request and its answer. Whoever asks hears exactly once, whatever becomes of the link:
///
///     Question::Ask(std::move(request), golf::req::claim_prize_response, this, [this](const Question::Answer& answer) {
///         if (const auto* prize = answer.Success(&golf::req::claim_prize_response_data)) Show(Delivery(*answer).Take(prize->update_data));
///     });
///
/// A request that the server didn't get goes out again with the next session, and its answer counts on top of that session's state. One
/// that it did get, but whose answer was lost, is in that state already: then there is none. So nothing is worked out ahead: what the
/// answer gives and takes is applied when it is heard, to what the player has then.
class Question {
public:
    class Answer {
    public:
        Answer(const golf::req* message, bool wasInterrupted) : wasInterrupted(wasInterrupted), message(message) {}

        /// What the server has done. Null when it refused, and when the state of a new session tells what came of the request.
        template <typename T>
        const T* Success(golf::Optional<T> golf::req::*content) const {
            if (!message || !(message->*content)) return nullptr;
            const T& told = *(message->*content);
            return IsGranted(told) ? &told : nullptr;
        }
        /// False when the state of a new session tells.
        explicit operator bool() const { return message != nullptr; }
        const golf::req& operator*() const {
            Expect(message != nullptr, "there is no answer: the session's state tells");
            return *message;
        }

        /// The link was lost in between: the player does something else by now, and no screen should come up.
        const bool wasInterrupted;

    private:
        template <typename T>
        static bool IsGranted(const T& told) {
            if constexpr (requires { told.result == T::success; }) return told.result == T::success;
            if constexpr (requires { told.status == T::success; }) return told.status == T::success;
            return true;
        }
        const golf::req* message;
    };
    using Heard = std::function<void(const Answer&)>;

    /// Nobody is called any more once the asker is destroyed.
    template <typename T, typename F>
    static Question Ask(golf::req request, golf::req::type_enum answer, T* asker, F heard) {
        return Ask(std::move(request), answer, [who = Ref<T>(asker), heard = std::move(heard)](const Answer& what) {
            if (!who) return;
            if constexpr (std::is_member_function_pointer_v<F>)
                (who.Get()->*heard)(what);
            else
                heard(what);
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
    static Question Ask(golf::req request, golf::req::type_enum answer, Heard heard);

    std::shared_ptr<const Open> asked;
};
