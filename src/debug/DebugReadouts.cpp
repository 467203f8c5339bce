#include "debug/DebugReadouts.h"

#include "engine/data/Text.h"
#include "engine/time/Clocks.h"
#include "net/GolfNetworkManager.h"

REGISTER(UIFpsCounter, UISharedObject) {
    FIELDS(tfFps);
}
REGISTER(UIDebugNetworkConnection, UISharedObject) {
    FIELDS(tfState, tfPing);
}

void UIFpsCounter::OnFrame() {
    constexpr float pace = 0.5f;
    frames++;
    seconds += FrameTime::RealDelta();
    if (seconds < pace) return;
    tfFps->SetText(Format("{:.0f} frames a second", static_cast<float>(std::exchange(frames, 0)) / std::exchange(seconds, 0.0f)));
}

void UIDebugNetworkConnection::OnFrame() {
    const GolfNetworkManager* network = GolfNetworkManager::Instance();
    if (!network) return;
    tfState->SetText(Name(network->ConnectionState()));
    tfPing->SetText(Format("{:.0f} ms", network->GetRawRTT()));
}
