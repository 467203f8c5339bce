#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/objects/Event.h"
#include "promotions/offers/DataAccess.h"
#include "promotions/offers/Offer.h"
#include "promotions/offers/PromoDelegates.h"
#include "promotions/offers/Trigger.h"

namespace Corvalen::PromoSystem {

class PromotionComponent;

/// The device's local date and time, counted in seconds since 1970 as if it were UTC. Everything in campaigns is meant so; -1 is no time.
namespace PromoTime {
int64_t Now();
}

/// The promotion engine: offers that begin and end by events and time, and show in the places that are there for them.
/// There is one for each session. Main thread only.
class PromoManager final : public Tracked {
public:
    struct Delegates {  // none is null
        std::unique_ptr<ActionDelegate> action;
        std::unique_ptr<DataAccessDelegate> dataAccess;
        std::unique_ptr<DeliveryDelegate> delivery;
        std::string userId;  // whose offers they are, from the beginning to the end
        std::unique_ptr<LayoutDelegate> layout = std::make_unique<LayoutDelegate>();
        std::unique_ptr<AnalyticsDelegate> analytics = std::make_unique<AnalyticsDelegate>();
        std::unique_ptr<TimerDelegate> timer = std::make_unique<TimerDelegate>();
        std::function<int64_t()> clock = PromoTime::Now;
        std::function<bool(const std::string& event)> mayHappen = [](const std::string&) { return true; };  // in the game
    };
    /// From now on this is the engine. It takes over the places that are there.
    explicit PromoManager(Delegates delegates);
    /// Saves everything.
    ~PromoManager() override;

    /// Null before the first session.
    static PromoManager* Instance();
    Delegates delegates;

    /// Answers what depends on the player.
    DataAccessPersistenceManager& PlayerValues() { return playerValues; }

    // Campaigns
    void LoadCampaign(const std::vector<OfferConfig*>& campaign);
    /// Forgets what is stored of all other campaigns, unless there are none: what was bought must not be forgotten with a lost list.
    void DeleteOldData(const std::vector<std::string>& campaignIds);
    /// Everything that is stored of a campaign for one player. An engine that plays it stores it again.
    static void DeletePackFromDisk(const std::string& campaignId, const std::string& userId);
    /// Those of the list that are for this player and run now. All others that it names keep what is stored of them.
    std::vector<std::string> TakeCampaignList(PackageFile& list);
    void SetIsReady(const std::string& offerName, bool isReady = true);
    /// Also when the player leaves the game, which may not come back.
    void SaveAllData();

    // Time and events
    /// In every frame.
    void SetCurrentTimestamp(int64_t now);
    /// What happened in the game. Waits until PublishQueuedEvents was called once.
    void Publish(const std::string& eventName);
    void PublishQueuedEvents();

    // Actions
    /// Where the button is; none for an offer that shows nowhere.
    void ExecuteAction(Offer& offer, const std::string& actionId, const PromotionComponent* component = nullptr);
    /// The end of a purchase, whoever began it. May come before its campaign, and after its offer has ended.
    void NotifyActionSuccess(const std::string& methodName, const std::string& parameter, bool success);

    // Offers
    Offer* GetOffer(std::string_view name) const;
    const std::vector<std::unique_ptr<Offer>>& AllOffers() const { return offers; }
    const std::vector<Ref<Offer>>& ActiveOffers() const { return activeOffers; }  // the most important first
    bool HasActiveOffersForDisplay(DisplayType place) const;
    /// It is active, and nobody can see it now.
    static bool IsOfferHidden(Offer& offer);
    /// It shows there, and would stay until the player leaves it, also when it ends.
    static bool IsOfferInFocusForDisplayType(Offer& offer, DisplayType place) { return IsOfferInFocusForDisplay(offer, place, {}); }
    // What the player could see now; whether each offer is for him is asked anew.
    int TotalActiveReadyAndVisibleOffers() const;
    int TotalActiveReadyAndVisibleAndNotShownOffersForDisplay(DisplayType place) const;
    /// When the next one begins that shows there, as far as that's known; else -1.
    int64_t GetTimeUntilNextOfferActivation(DisplayType place) const;
    /// What stands in the shop for this product now; nothing for most.
    std::optional<std::string> TryGetReplacementProduct(const std::string& product) const;

    Event<OfferConfig&> OnOfferActivated, OnOfferDeactivated;
    Event<OfferConfig&> OfferIsReady;  // active, and what it shows is there

    /// What the player should hear of offers while the game is closed.
    struct Notification {
        std::string Offer, Message;  // the message is a text's key
        int TimeOffset = 0;          // seconds from now
    };
    std::vector<Notification> GetAllNotifications();

    // Places
    /// Has the offer shown there now, whatever its turn is; false when that place doesn't have it.
    bool ShowOfferForDisplayType(DisplayType place, Offer& offer);
    /// Those that are switched on.
    static std::vector<Ref<PromotionComponent>> DisplayComponents();
    /// For places that remember something over restarts; each player has his own.
    void SaveInPromoSystemDomain(const std::string& key, const std::string& value);
    std::string LoadFromPromoSystemDomain(const std::string& key) const;
    static void RegisterDisplayComponent(PromotionComponent& component);
    static void UnregisterDisplayComponent(PromotionComponent& component);

private:
    friend class Offer;

    /// Told when it isn't.
    bool IsPlayable(OfferConfig& config) const;
    void TellEventsThatNeverCome() const;
    void OfferActivated(Offer& offer);
    void OfferDeactivated(Offer& offer);
    void AddOfferToComponents(Offer& offer);
    void RemoveOfferFromComponents(Offer& offer);
    /// Of a place that holds on to it, `whenLeft` is called once it lets go.
    static bool IsOfferInFocusForDisplay(Offer& offer, DisplayType place, const std::function<void()>& whenLeft);
    static bool IsOfferInFocusForAnyDisplay(Offer& offer, const std::function<void()>& whenLeft);
    void SaveOfferData(const Offer& offer);
    template <typename Use>
    void UseMemory(const std::string& domain, Use use) const;
    std::string Recall(const std::string& domain, const std::string& key) const;
    void Remember(const std::string& domain, const std::string& key, const std::string& value) const;
    std::vector<Ref<Offer>> GetOffersForComponent(PromotionComponent& component);
    /// For a purchase, while its end is awaited.
    struct WaitingAction {
        std::string offer, action, method, parameter;
        std::optional<bool> outcome;  // known, while the offer isn't
    };
    void ProcessActionInfo(Offer& offer, const std::string& actionId, bool success);
    void ProcessDelayedActionInfo(Offer& offer);
    void SaveWaitingActions();
    void LoadWaitingActions();

    PromoEventDispatcher events;
    DataAccessPersistenceManager playerValues;
    std::vector<std::string> eventQueue;
    bool addEventsToQueue = true;
    int steps = 0;
    std::vector<std::unique_ptr<Offer>> offers;
    std::vector<Ref<Offer>> activeOffers;
    std::vector<WaitingAction> waitingActions;
};

}  // namespace Corvalen::PromoSystem
