#pragma once

#include "engine/objects/Component.h"

/// Asks the server once a second whether it is still there, and measures how long the answers take.
class PingPangHandler final : public Component {
public:
    int PingPangWarningTime = 3;  // unanswered pings; every further one warns
    int PingPangTimeout = 10;     // unanswered pings; beyond them the link counts as dead
    float pingFrequency = 1;      // seconds

    Event<> PingTimeout;
    Event<int> OnPingPangWarning;  // with the number of unanswered pings
    Event<> PingReceived;

    /// The first ping goes out at once.
    void StartPingPangLoop();
    void EndPingPangLoop();
    /// The same on the UDP path, once it is open. Nobody counts what isn't answered there.
    void StartUdpPingPangLogic();
    /// The answer to a ping: the time counts from the latest one.
    void TcpPingPangRECEIVED();

    // Round trips in milliseconds
    float GetRawRTT() const { return lastRTT_Raw; }
    float GetRTTLERP() const { return lastRTT_LERP; }  // smoothed
    float GetRTTMax() const { return lastRTT_MAX; }    // the slowest player of the match, as the server says
    void UpdateMAXRTT(float value) { lastRTT_MAX = value; }
    /// Seconds that this player waits at the start of a match, so that the slowest one begins at the same moment. Negative for a player
    /// who has become slower than that.
    float ComputeSyncWaitTime() const;

    int GetPingResponseNotArrived() const { return pingResponseNotArrived; }
    void ResetPingResponseNotArrived() { pingResponseNotArrived = 0; }

private:
    Routine Loop(void (PingPangHandler::*send)());
    void TcpPingSEND();
    void UdpPingSEND();

    RoutineHandle loop, udpLoop;
    int pingId_RTT = 0;
    double pingSentTimer_RTT = -1;  // real time: the calendar jumps when the device corrects it
    int pingResponseNotArrived = 0;
    float lastRTT_Raw = 0, lastRTT_LERP = 0, lastRTT_MAX = 0;
};
