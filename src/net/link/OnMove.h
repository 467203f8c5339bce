#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <string_view>
#include <unordered_map>

/// The latest ball movement of every participant, from datagrams that may come late or twice.
class OnMove {
public:
    struct MoveData {
        std::uint32_t packetId = 0;
        std::uint32_t matchId = 0;
        std::array<float, 3> position{}, velocity{};
        float rtt = 0;
    };

    /// Takes a datagram with a movement; anything else is ignored.
    void ReceiveUdp(std::string_view datagram);
    /// Only a packet newer than the stored one counts; the first may not be number 0.
    void AddPacket(const MoveData& data);
    void ResetPacketCounter() { udpBufferDictionary.clear(); }

    const MoveData* Latest(std::uint32_t matchId) const;

    /// The datagram form of a ping.
    static std::string PingDatagram(std::int32_t pingId);

private:
    std::unordered_map<std::uint32_t, MoveData> udpBufferDictionary;  // by match player id
};
