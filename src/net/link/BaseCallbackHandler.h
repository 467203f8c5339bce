#pragma once

#include <concepts>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "net/link/NetworkManager.h"

namespace golf {
struct req;
template <auto type>
struct ContentOf;
}  // namespace golf

/// What one feature does with messages from the server. A handler class is named On and its subject, registers its receivers in its
/// constructor, and stands in the list of all handlers through a CALLBACK_HANDLER line in its .cpp:
///
///     CALLBACK_HANDLER(OnPang)
///     OnPang::OnPang() { RegisterEvent<golf::req::pang>(&OnPang::Received); }
///     void OnPang::Received(const golf::pang& pang) { ...
///
/// A receiver takes what the message carries (its defaults when that's missing), or the whole `golf::req`.
/// It may also have static functions that send the feature's requests. An answer goes to whoever asked for it: see Question.
class BaseCallbackHandler {
public:
    BaseCallbackHandler() = default;
    BaseCallbackHandler(const BaseCallbackHandler&) = delete;
    virtual ~BaseCallbackHandler() = default;

    /// Makes this the receiver of its kinds of messages; it must live as long as the network manager.
    void ConnectTo(NetworkManager& network) const;

protected:
    template <auto type, typename T, typename Content>
    void RegisterEvent(void (T::*receiver)(const Content&)) {
        receivers.emplace_back(type, [this, receiver](const golf::req& message) {
            T& self = *static_cast<T*>(this);
            if constexpr (std::same_as<Content, golf::req>)
                (self.*receiver)(message);
            else
                (self.*receiver)((message.*golf::ContentOf<type>::field).OrDefault());
        });
    }

private:
    std::vector<std::pair<std::int32_t, NetworkEventHandler::Receiver>> receivers;
};

/// One instance of every handler class, made at the first login.
class CallbackHandlers {
public:
    using Factory = std::unique_ptr<BaseCallbackHandler> (*)();

    /// Does nothing the second time.
    void CreateAll(NetworkManager& network);

    /// For CALLBACK_HANDLER.
    static bool Register(const char* className, Factory factory);

private:
    std::map<std::string, std::unique_ptr<BaseCallbackHandler>> handlers;  // by class name
};

#define CALLBACK_HANDLER(Type)                        \
    [[maybe_unused]] static const bool Type##Listed = \
        CallbackHandlers::Register(#Type, []() -> std::unique_ptr<BaseCallbackHandler> { return std::make_unique<Type>(); });
