#include "net/heartbeat/PingPangHandler.h"

#include <algorithm>

#include "config/ConfigurationHandlers.h"
#include "config/handlers/GeneralConfigHandler.h"
#include "engine/objects/TypeInfo.h"
#include "engine/time/Clocks.h"
#include "net/heartbeat/Heartbeat.h"

REGISTER(PingPangHandler) {}

namespace {
constexpr float newMeasurementWeight = 0.5f;
}  // namespace

void PingPangHandler::StartPingPangLoop() {
    pingResponseNotArrived = 0;
    loop.Stop();
    loop = Start(Loop(&PingPangHandler::TcpPingSEND));
}

void PingPangHandler::StartUdpPingPangLogic() {
    udpLoop.Stop();
    udpLoop = Start(Loop(&PingPangHandler::UdpPingSEND));
}

void PingPangHandler::EndPingPangLoop() {
    loop.Stop();
    udpLoop.Stop();
}

Routine PingPangHandler::Loop(void (PingPangHandler::*send)()) {
    while (true) {
        (this->*send)();
        co_await RealSeconds(pingFrequency);  // a paused match doesn't stop the link
    }
}

void PingPangHandler::TcpPingSEND() {
    if (!OnTimeOutState::ConnectionTimeoutIsEnabled()) return;
    pingSentTimer_RTT = RealTime::Now();
    pingResponseNotArrived++;
    OnPing::Send(NetworkManager::ConnectionType::Tcp, pingId_RTT++, lastRTT_Raw);
    if (pingResponseNotArrived > PingPangWarningTime) OnPingPangWarning.Raise(pingResponseNotArrived);
    if (pingResponseNotArrived <= PingPangTimeout) return;  // a receiver of the warning may have begun to count anew
    PingTimeout.Raise();
    pingResponseNotArrived = 0;
}

void PingPangHandler::UdpPingSEND() {
    OnPing::Send(NetworkManager::ConnectionType::Udp, pingId_RTT, lastRTT_Raw);
}

void PingPangHandler::TcpPingPangRECEIVED() {
    pingResponseNotArrived = 0;
    lastRTT_Raw = static_cast<float>((RealTime::Now() - pingSentTimer_RTT) * 1000);
    lastRTT_LERP += (lastRTT_Raw - lastRTT_LERP) * newMeasurementWeight;
    PingReceived.Raise();
}

float PingPangHandler::ComputeSyncWaitTime() const {
    const float most = ConfigurationHandlers::Current().GeneralConfigs->GetFloatValue("maxWaitSyncTime", 2);
    return std::min((lastRTT_MAX * 0.5f - lastRTT_LERP * 0.5f) * 0.001f, most);
}
