#pragma once

#include <cstdint>
#include <map>
#include <vector>

#include "engine/objects/Event.h"

namespace golf {
struct customization_info;
struct session_state;
}  // namespace golf

enum class CustomizationSlotId { None, BallItems, Clubs };

/// Ids in the order in which they were equipped.
using EquippedIds = std::map<CustomizationSlotId, std::vector<int>>;

/// What everybody wears, by id. The player's is kept with the server.
class CustomizationDataHolder {
public:
    static inline Event<> OnNewPlayerDataReceivedFromServer, OnNewOpponentDataReceivedFromServer;
    /// A card of a box that was won in a lucky shot is being equipped: only then is the equipment of a lucky shot told and kept.
    static inline bool EquipFromCardItem = false;
    static inline Event<> KeptFromLuckyShot;

    /// Another player signed in: what the last one wore is no longer what the server knows.
    static void OnUserChanged();
    static void ReadPlayerDataFromServer(const golf::session_state& state);
    static bool PlayerDataReady();
    /// Nothing when it is what the server knows.
    static void SendPlayerDataToServer();
    // The server keeps only what the player owns, and never answers what it is told.
    /// Asks it, when it was told anything since the last time.
    static void CheckWhatWasTold();
    /// From its profile of the player: when it has kept something else, that is worn from now on.
    static void CompareWithServer(const golf::customization_info& kept);
    /// As a request to play carries it.
    static golf::customization_info AsMessage();
    /// Null before the first session.
    static const std::vector<int>* GetDataList(CustomizationSlotId slot);
    /// With what is worn when nothing of a type is: items by their types. An empty table leaves the one that there is.
    static void SetDataList(CustomizationSlotId slot, std::vector<int> ids, const std::map<int, int>& fallbacks = {});
    static const std::map<int, int>& GetDataFallbacks(CustomizationSlotId slot);

    // By the participant's id in the match
    static void ClearOpponentsData();
    static void ReadOpponentDataFromServer(std::uint32_t playerId, const golf::customization_info& worn);
    static void SetOpponentDataReady();
    static const EquippedIds* GetAllOpponentDataBySlot(std::uint32_t playerId);
};
