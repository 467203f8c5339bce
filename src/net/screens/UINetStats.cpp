#include "net/screens/UINetStats.h"

#include <algorithm>
#include <cmath>

#include "core/time/TimeManager.h"
#include "engine/canvas/RectPlace.h"
#include "engine/data/Numbers.h"
#include "net/GolfNetworkManager.h"

REGISTER(RoundTripGraph, Graphic) {}

REGISTER(UINetStats, UIPopup) {
    FIELDS(root, CurrRtt, MeanRTT, MaxRTTEver, Scale, TcpByteSent, TcpByteReceived, TcpTotal, BpsTcpSent, BpsTcpReceived, TcpBpsTotal,
           UdpByteSent, UdpByteReceived, UdpTotal, BpsUdpSent, BpsUdpReceived, UdpBpsTotal, GraphRenderer);
}

namespace {

constexpr float pointDistance = 15, lineWidth = 2;  // units
constexpr float topOfGraph = 140;                   // units; the scale label tells how many milliseconds that is
constexpr double secondsBetweenPoints = 1;

void Write(const Ref<Text>& label, const std::string& text) {
    if (label) label->SetText(text);
}
std::string OneDecimal(double number, const char* unit) {
    return Numbers::Fixed(number, 1) + unit;
}

}  // namespace

// The graph

void RoundTripGraph::Add(float milliseconds) {
    values.push_back(milliseconds);
    if (values.size() > points) values.pop_front();
    MarkForRebuild();
}

float RoundTripGraph::VerticalScale() const {
    const float highest = values.empty() ? 0 : *std::ranges::max_element(values);
    return highest > 0 ? height / highest : 1;
}

void RoundTripGraph::BuildMesh(CanvasMesh& mesh, float) {
    const float scale = VerticalScale();
    const auto point = [&](size_t i) { return Vector2(static_cast<float>(i) * pointDistance, values[i] * scale); };
    mesh.Use({});
    for (size_t i = 1; i < values.size(); i++) {
        const Vector2 from = point(i - 1), to = point(i), along = to - from;
        const Vector2 across = Vector2(-along.y, along.x) * (lineWidth / 2 / std::hypot(along.x, along.y));
        const auto first = static_cast<uint32_t>(mesh.vertices.size());
        for (const Vector2& corner : {from - across, from + across, to + across, to - across})
            mesh.vertices.push_back({corner, {}, Tint()});
        mesh.AddTriangle(first, first + 1, first + 2);
        mesh.AddTriangle(first, first + 2, first + 3);
    }
}

// The numbers

void UINetStats::Traffic::ShowBytes(const NetStats& stats) const {
    Write(sent, std::to_string(stats.bytesSent));
    Write(received, std::to_string(stats.bytesReceived));
}

void UINetStats::Traffic::ShowRates(const NetStats& stats, double seconds) {
    const double sentRate = (stats.bytesSent - lastSent) / seconds, receivedRate = (stats.bytesReceived - lastReceived) / seconds;
    lastSent = stats.bytesSent;
    lastReceived = stats.bytesReceived;
    Write(sentPerSecond, " - " + OneDecimal(sentRate, "Bytes/Sec"));
    Write(receivedPerSecond, " - " + OneDecimal(receivedRate, "Bytes/Sec"));
    Write(total, std::to_string(stats.bytesSent + stats.bytesReceived));
    Write(totalPerSecond, OneDecimal(sentRate + receivedRate, "Bytes/Sec"));
}

void UINetStats::OnWake() {
    UIPopup::OnWake();
    tcp = {TcpByteSent, TcpByteReceived, TcpTotal, BpsTcpSent, BpsTcpReceived, TcpBpsTotal};
    udp = {UdpByteSent, UdpByteReceived, UdpTotal, BpsUdpSent, BpsUdpReceived, UdpBpsTotal};
    Write(MaxRTTEver, OneDecimal(maxRTTValue, " ms"));
}

void UINetStats::SwapVisibility() {
    visible = !visible;
    if (root) root->SetActive(visible);
}

void UINetStats::OnFrame() {
    const GolfNetworkManager* connection = GolfNetworkManager::Instance();
    if (!connection) return;
    const NetworkManager& network = connection->GetNetworkManager();
    const NetStats tcpStats = network.GetStats(NetworkManager::ConnectionType::Tcp);
    const NetStats udpStats = network.GetStats(NetworkManager::ConnectionType::Udp);
    tcp.ShowBytes(tcpStats);
    udp.ShowBytes(udpStats);
    const auto roundTrip = static_cast<float>(tcpStats.currentRtt);
    Write(CurrRtt, OneDecimal(roundTrip, "ms"));
    if (roundTrip > maxRTTValue) {
        maxRTTValue = roundTrip;
        Write(MaxRTTEver, OneDecimal(maxRTTValue, " ms"));
    }

    const double now = TimeManager::time();
    if (now - lastSecond < secondsBetweenPoints) return;
    lastSecond = now;
    tcp.ShowRates(tcpStats, secondsBetweenPoints);
    udp.ShowRates(udpStats, secondsBetweenPoints);
    lastRTTSum += roundTrip;
    Write(MeanRTT, OneDecimal(lastRTTSum / static_cast<float>(++rttSamples), "ms"));
    if (!GraphRenderer) return;
    GraphRenderer->Add(roundTrip);
    Write(Scale, Format("{}ms", topOfGraph / GraphRenderer->VerticalScale()));
}
