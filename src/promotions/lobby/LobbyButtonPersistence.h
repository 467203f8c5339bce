#pragma once

#include <map>
#include <string>

namespace Orv_LobbyButton {

/// Which offers the button of the home page has shown to a player, and for how many sessions. Kept in the settings under his id.
class LobbyButtonPersistence {
public:
    /// Reads what is kept, and counts this session.
    void OnNewSession(const std::string& userId);

    /// Chosen last; empty when the last choice was none.
    const std::string& CurrentPromo() const { return lastVisiblePromoId; }
    bool HasCurrentPromo() const { return !lastVisiblePromoId.empty(); }
    bool IsTheCurrentlyVisible(const std::string& promoId) const { return promoId == lastVisiblePromoId; }
    bool HasEverSeen(const std::string& promoId) const { return lastActivationTimestampByPromoIds.contains(promoId); }
    bool HasEverSeenAny() const { return !lastActivationTimestampByPromoIds.empty(); }
    /// -1 for one that was never shown.
    int64_t GetLastActivationTimestamp(const std::string& promoId) const;
    int NumSessionsWithVisiblePromo() const { return numSessionsWithVisiblePromo; }
    int NumSessionsWithoutPromo() const { return numSessionsWithoutPromo; }

    /// The choice; empty for none.
    void SetPromoAsCurrent(const std::string& promoId);
    void OnPromoActivated(const std::string& promoId);

private:
    void LoadSeenPromos();
    void LoadLastPromoParameters();
    void IncrementSessionCounters();
    void UpdateNumSessionsWithVisiblePromo(int count);
    void UpdateNumSessionsWithoutPromo(int count);

    std::string userId, lastVisiblePromoId;
    std::map<std::string, int64_t> lastActivationTimestampByPromoIds;
    int numSessionsWithVisiblePromo = 0, numSessionsWithoutPromo = 0;
};

}  // namespace Orv_LobbyButton
