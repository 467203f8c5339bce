#include "gameplay/ball/BallMessages.h"

#include "engine/time/Clocks.h"
#include "gameplay/state/MatchState.h"
#include "net/GolfNetworkManager.h"
#include "protocol/MatchValues.h"
#include "protocol/Message.h"

namespace {

bool IsToldToServer() {
    const MatchState* match = MatchState::Instance();
    return !match || match->IsToldToServer;
}

}  // namespace

void BallMessages::ShotTaken(std::uint32_t player, int holeCounter, const Vector3& position, const Vector3& velocity) {
    if (!IsToldToServer()) return;
    GolfNetworkManager::Send(golf::Message<golf::req::shot_taken>({.packet_id = golf::PacketClock(FrameTime::Now()),
                                                                   .match_id = player,
                                                                   .hole_id = static_cast<std::uint32_t>(holeCounter),
                                                                   .velocity = golf::ToWire(velocity),
                                                                   .position = golf::ToWire(position)}));
}

void BallMessages::StopMoving(std::uint32_t player, const Vector3& position) {
    if (!IsToldToServer()) return;
    GolfNetworkManager::Send(golf::Message<golf::req::stop_moving>(
        {.packet_id = golf::PacketClock(FrameTime::Now()), .match_id = player, .position = golf::PositionText(position)}));
}

void BallMessages::HoleCompleted(std::uint32_t player, int holeId, bool hasBeenPositioned) {
    golf::req message = golf::Message(golf::req::hole_completed);
    golf::hole_completed& data = message.hole_completed_data.Make();
    data.match_id = player;
    data.hole_id = static_cast<std::uint32_t>(holeId);
    if (hasBeenPositioned) data.additional_data = "last_hole";
    GolfNetworkManager::Send(std::move(message));
}

void BallMessages::ShootoutSetup(std::uint32_t player, const Vector3& position, double flagDistance) {
    GolfNetworkManager::Send(
        golf::Message<golf::req::shootout_setup>({.match_id = player, .distance = flagDistance, .position = golf::ToWire(position)}));
}

void BallMessages::ShootoutTaken(std::uint32_t player, const Vector3& position, const Vector3& velocity) {
    GolfNetworkManager::Send(golf::Message<golf::req::shootout_taken>(
        {.match_id = player, .velocity = golf::ToWire(velocity), .position = golf::ToWire(position)}));
}

void BallMessages::ShootoutEnd(std::uint32_t player, const Vector3& position, double flagDistance) {
    GolfNetworkManager::Send(
        golf::Message<golf::req::shootout_end>({.match_id = player, .distance = flagDistance, .position = golf::PositionText(position)}));
}

void BallMessages::ChangeOwnership(std::uint32_t player, int holeId, int recordId, int databaseLevel) {
    golf::req message = golf::Message(golf::req::change_ownership);
    golf::ownership_data& data = message.update_ownership_data.Make();
    data.match_id = static_cast<std::int32_t>(player);
    data.hole_id = holeId;
    data.record_id = recordId;
    data.dbType = static_cast<golf::ownership_data::level_type>(databaseLevel);
    GolfNetworkManager::Send(std::move(message));
}
