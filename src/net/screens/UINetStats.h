#pragma once

#include <deque>

#include "engine/canvas/Text.h"
#include "net/link/NetworkManager.h"
#include "ui/screens/UIObject.h"

/// A line through the last round trips, as high as the highest of them.
class RoundTripGraph final : public Graphic {
public:
    static constexpr size_t points = 50;
    static constexpr float height = 100;  // of the highest point, in units

    void Add(float milliseconds);
    /// Units for one millisecond.
    float VerticalScale() const;
    void BuildMesh(CanvasMesh& mesh, float pixelsPerUnit) override;

private:
    std::deque<float> values;  // the oldest first
};

/// What goes over the links to the game server, for developers.
class UINetStats final : public UIPopup {
public:
    Ref<SceneObject> root;
    Ref<Text> CurrRtt, MeanRTT, MaxRTTEver, Scale;
    Ref<Text> TcpByteSent, TcpByteReceived, TcpTotal, BpsTcpSent, BpsTcpReceived, TcpBpsTotal;
    Ref<Text> UdpByteSent, UdpByteReceived, UdpTotal, BpsUdpSent, BpsUdpReceived, UdpBpsTotal;
    Ref<RoundTripGraph> GraphRenderer;

    void SwapVisibility();

    void OnWake() override;
    void OnFrame() override;

private:
    /// One kind of connection with its labels.
    struct Traffic {
        Ref<Text> sent, received, total, sentPerSecond, receivedPerSecond, totalPerSecond;
        int lastSent = 0, lastReceived = 0;

        void ShowBytes(const NetStats& stats) const;
        void ShowRates(const NetStats& stats, double seconds);
    };

    Traffic tcp, udp;
    bool visible = false;
    double lastSecond = 0;  // game time of the last rates and point
    float maxRTTValue = 0, lastRTTSum = 0;
    int rttSamples = 0;
};
