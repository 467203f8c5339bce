#pragma once

#include "debug/UIDebugPage.h"
#include "services/social/NetworkAnswers.h"

/// The live or the development back-end for each outside service, and how the stand-ins answer in their place.
class UIDebugConfigurationServicesPage final : public UIDebugPage {
    void Write() override;
    void WriteEnvironments();
    void WriteSelling();
    void WritePeople();
    void WriteRequests();
    void AskForRequests();
    void WriteTelling();

    FacebookAppRequestResponse requests;  // the social network's last answer
};
