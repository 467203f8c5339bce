#pragma once

#include <map>
#include <string>
#include <vector>

#include "content/downloads/PackRecords.h"
#include "core/scene/Manager.h"

struct TierConfig;
struct TierStarterKitsData;

/// Where the offer of one kit stands. Kept in the player's settings.
class StarterKitPromoState {
public:
    explicit StarterKitPromoState(int starterKitId);

    /// Seconds; -1 when no offer runs.
    double GetElapsedTime() const;
    bool IsCompleted() const;
    /// A first visit makes the first offer without matches.
    bool ConditionsAreMet(bool forceForFirstVisit) const;
    void StartPromo();
    void CountMatch();
    /// True the first time.
    bool SetAlreadyVisited();
    int OffersMade() const { return lastActivationTriggerIdx; }

private:
    std::string Key(const char* what) const;

    int starterKitId;
    double timer = -1;    // left at baseTime; -1 for none
    double baseTime = 0;  // native seconds
    int lastActivationTriggerIdx = 0;
    int matchPlayed = 0;  // since the last offer
    bool alreadyVisited = false;
};

/// Offers the starter kits of the tiers: for a while, after the player has looked at a tier and played enough matches there.
class TierStarterKitsManager final : public Manager<TierStarterKitsManager> {
public:
    static inline Event<int, int> Activated;  // an offer begins: the kit, and how many there were of it

    /// At every session start.
    void OnSessionStateReceived();

    /// The player looks at a tier, has finished a match there.
    void OnTierVisit(int tierId);
    void OnMatchPlayed(int tierId);

    /// The packs of kits that may be offered soon are fetched, and stay in memory while the tiers are looked at.
    void CheckBundlesToDownload();
    void NotifyUse();
    void NotifyUnuse();

    /// To be shown.
    bool IsStarterKitActive(int starterKitId) const;
    /// Seconds of the offer that are left; -1 when none runs. A kit without a clock has 1 until it is owned.
    double GetPromoElapsedTime(int starterKitId) const;
    bool IsStarterKitCompleted(int starterKitId) const;
    void StartPromo(int starterKitId);
    bool AreStarterKitAssetsReady(int starterKitId) const { return GetTierStarterKitBundleData(starterKitId) != nullptr; }
    /// Null while its pictures aren't there.
    TierStarterKitBundleData* GetTierStarterKitBundleData(int starterKitId) const;

    static bool IsOwned(int starterKitId);

private:
    /// Null for a kit that the configuration doesn't have.
    static const TierStarterKitsData* KitOf(int tierId);
    /// The tier's kit may be offered soon.
    bool IsStarterKitDownloadable(const TierConfig& tier) const;
    void OnLevelChanged(int /*level*/) { CheckBundlesToDownload(); }

    std::vector<std::string> bundlesToDownload;
    std::map<int, StarterKitPromoState> StarterKitPromoStates;  // by kit
};
