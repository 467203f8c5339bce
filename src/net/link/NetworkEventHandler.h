#pragma once

#include <functional>
#include <memory>
#include <string>
#include <unordered_map>

#include "engine/objects/Event.h"

namespace golf {
struct req;
}

enum class NetworkEventType { ConnectionSuccess, ConnectionFail, ConnectionLost, ExceptionCatched, Message, UdpMessage };

/// What a network event tells; one of the fields is set.
struct OnMessageReceivedEventArgs {
    std::shared_ptr<const golf::req> response;  // a received message
    std::string message;                        // "tcp" or "udp" for connect results; a type name or "writing stream" for errors
    std::string byteArray;                      // a raw datagram
};

/// The events of one connection, or of the whole client. For the main thread only.
class NetworkEventHandler {
public:
    using NetworkEvent = Event<const OnMessageReceivedEventArgs&>;
    using Receiver = std::function<void(const golf::req&)>;

    NetworkEvent ConnectionSuccess, ConnectionFail, ConnectionLost, ExceptionMessage, GenericMessage, UdpMessage;

    NetworkEvent& EventOf(NetworkEventType type);

    /// The one receiver for each kind of message.
    std::unordered_map<std::int32_t, Receiver> MessageReceived;
    /// Hands a message to the receiver of its kind; without one it is dropped.
    void OnMessageReceived(const golf::req& message) const;
};
