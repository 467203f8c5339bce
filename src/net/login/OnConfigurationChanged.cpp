#include "net/login/OnConfigurationChanged.h"

#include "config/ConfigurationManager.h"
#include "protocol/Message.h"
#include "protocol/Settings.h"

CALLBACK_HANDLER(OnConfigurationChanged)

OnConfigurationChanged::OnConfigurationChanged() {
    RegisterEvent<golf::req::configuration_changed>(&OnConfigurationChanged::Receive);
}

void OnConfigurationChanged::Receive(const golf::configuration_changed& change) {
    ConfigurationManager::Instance()->OnConfigChanged(change.new_configuration_version);
    Announced.Raise(change);
}
