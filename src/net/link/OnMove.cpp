#include "net/link/OnMove.h"

#include <cmath>
#include <cstring>

#include "protocol/Request.h"

namespace {

constexpr size_t MoveSize = 33;  // kind, packet id, match player id, position, velocity

template <typename T>
T Take(std::string_view& bytes) {
    T value;
    std::memcpy(&value, bytes.data(), sizeof value);  // the wire is little-endian, as we are
    bytes.remove_prefix(sizeof value);
    return value;
}

}  // namespace

void OnMove::ReceiveUdp(std::string_view datagram) {
    if (datagram.size() != MoveSize) return;
    datagram.remove_prefix(1);
    MoveData data;
    data.packetId = Take<std::uint32_t>(datagram);
    data.matchId = Take<std::uint32_t>(datagram);
    for (auto* triple : {&data.position, &data.velocity}) {
        for (float& part : *triple) {
            part = Take<float>(datagram);
            if (!std::isfinite(part)) return;
        }
    }
    AddPacket(data);
}

void OnMove::AddPacket(const MoveData& data) {
    MoveData& stored = udpBufferDictionary[data.matchId];
    if (stored.packetId < data.packetId) stored = data;
}

const OnMove::MoveData* OnMove::Latest(std::uint32_t matchId) const {
    auto found = udpBufferDictionary.find(matchId);
    return found == udpBufferDictionary.end() ? nullptr : &found->second;
}

std::string OnMove::PingDatagram(std::int32_t pingId) {
    std::string datagram(1 + sizeof pingId, static_cast<char>(golf::req::ping));
    std::memcpy(datagram.data() + 1, &pingId, sizeof pingId);
    return datagram;
}
