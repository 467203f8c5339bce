#include "net/link/NetworkEventHandler.h"

#include "engine/objects/Fault.h"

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

void NetworkEventHandler::OnMessageReceived(const golf::req& message) const {
    auto found = MessageReceived.find(message.type);
    if (found == MessageReceived.end()) return;
    Receiver receiver = found->second;  // it may register another one for its kind while it runs
    try {
        receiver(message);
    } catch (const std::exception& fault) {  // the messages behind this one still count
        Faults::Report("The receiver of a message", nullptr, fault.what());
    }
}
