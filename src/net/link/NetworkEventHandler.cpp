#include "net/link/NetworkEventHandler.h"

#include <set>

#include "engine/data/Enumeration.h"
#include "engine/data/Log.h"
#include "engine/objects/Fault.h"
#include "protocol/Message.h"

NetworkEventHandler::NetworkEvent& NetworkEventHandler::EventOf(NetworkEventType type) {
    switch (type) {
        case NetworkEventType::ConnectionSuccess: return ConnectionSuccess;
        case NetworkEventType::ConnectionFail: return ConnectionFail;
        case NetworkEventType::ConnectionLost: return ConnectionLost;
        case NetworkEventType::ExceptionCatched: return ExceptionMessage;
        case NetworkEventType::Message: return GenericMessage;
        case NetworkEventType::UdpMessage: return UdpMessage;
    }
    FailExpectation("there is no such network event", std::source_location::current());
}

/// Whoever adds a message, and forgets who takes it, reads it here.
static void TellUnheard(golf::req::type_enum type) {
    static std::set<golf::req::type_enum> told;
    if (told.insert(type).second) Log::Warning("game server: nobody here receives the message {}", Name(type));
}

void NetworkEventHandler::OnMessageReceived(const golf::req& message) const {
    auto found = MessageReceived.find(message.type);
    if (found == MessageReceived.end()) return TellUnheard(message.type);
    Receiver receiver = found->second;  // it may register another one for its kind while it runs
    try {
        receiver(message);
    } catch (const std::exception& fault) {  // the messages behind this one still count
        Faults::Report("The receiver of a message", nullptr, fault.what());
    }
}
