#include "net/link/BaseCallbackHandler.h"

namespace {
std::map<std::string, CallbackHandlers::Factory>& Factories() {
    static std::map<std::string, CallbackHandlers::Factory> factories;
    return factories;
}
}  // namespace

void BaseCallbackHandler::ConnectTo(NetworkManager& network) const {
    for (const auto& [type, receiver] : receivers) network.RegisterToEventByType(type, receiver);
}

bool CallbackHandlers::Register(const char* className, Factory factory) {
    Expect(Factories().emplace(className, factory).second, "two message handlers have the same name");
    return true;
}

void CallbackHandlers::CreateAll(NetworkManager& network) {
    if (!handlers.empty()) return;
    for (const auto& [name, make] : Factories()) handlers.emplace(name, make()).first->second->ConnectTo(network);
}
