#pragma once

#include "debug/UIDebugPage.h"

/// The live or the development back-end for each outside service, and how the stand-ins answer in their place.
class UIDebugConfigurationServicesPage final : public UIDebugPage {
    void Write() override;
    void WriteEnvironments();
    void WriteSelling();
    void WritePeople();
    void AskForFriends();
    void WriteTelling();

    std::string friends = "Friends";  // the social network's last answer
};
