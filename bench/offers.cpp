// A hundred offers that run at once take next to nothing from a frame.

#include "Ratio.h"
#include "engine/data/Text.h"
#include "engine/objects/World.h"
#include "engine/storage/TemporaryPlayerFolder.h"
#include "engine/time/Clocks.h"
#include "promotions/offers/PromoManager.h"

using namespace Corvalen::PromoSystem;

namespace {

struct Player final : DataAccessDelegate {
    // Answers 5 whatever is asked, which lies between the Min of 2 and the Max of 999 in each
    // offer of the campaign.
    PropertyValue Execute(int, const std::vector<Json>&) override { return 5; }
};
// Ignores requests for assets, so no delivery work gets into the measured time.
struct Content final : DeliveryDelegate {
    void RequestVisualAssets(OfferConfig&) override {}
    void UnloadAll() override {}
};

/// Each with times of its own, and asking for the player's level.
std::string Campaign(int offers) {
    std::string text = "<assets>";
    // The offer's number is appended to a digit, which keeps the times above zero and different
    // between offers: offer 7 gets 17, 97 and 37, offer 42 gets 142, 942 and 342. Braces of the
    // JSON are doubled because Format takes single ones as places for its arguments.
    for (int i = 0; i < offers; i++)
        text += Format(R"(<OfferConfig name="offer{0}" offerId="offer{0}" campaignId="all" offerType="Triggered" badgePriority="{0}">
            <displayConfigs> <display Type="StartPagePopup" AssetPath="some.xml"/> </displayConfigs>
            <popupTriggerConfig type="TriggerOnDeltaTimeConfig" TriggerName="again" DeltaTime="1{0}"/>
            <badgeEndTriggerConfig type="TriggerOnDeltaTimeConfig" TriggerName="end" DeltaTime="9{0}"/>
            <wakeUpTriggerConfig type="TriggerOnDeltaTimeConfig" TriggerName="rest" DeltaTime="3{0}"/>
            <DataAccessDictionary>
                <access PropertyName="IsEnabled" jsonSerializedData='{{"MethodId": 10, "Value": false, "Entries": [
                    {{"UserPropertyInfo": {{"IntUserPropertyInfo": {{"Min": 2, "Max": 999}}}}, "Value": true}}]}}'/>
            </DataAccessDictionary>
        </OfferConfig>)",
                       i);
    return text + "</assets>";
}

}  // namespace

int main() {
    constexpr double frame = 1.0 / 60;
    const TemporaryPlayerFolder folder;
    ManualClocks clocks;
    World world;
    Assets::LoadText(Campaign(100), "campaign");
    PromoManager engine({std::make_unique<ActionDelegate>(), std::make_unique<Player>(), std::make_unique<Content>(), "me"});
    engine.LoadCampaign(Assets::All<OfferConfig>());
    // Done before the timing starts, so that what loading left in the queue isn't charged to a
    // frame.
    engine.PublishQueuedEvents();

    Ratios ratios;
    const double time = ratios.Time([&] {
        // Each sample moves the clocks on by one frame, then hands the time to the engine.
        clocks.Advance(frame);
        engine.SetCurrentTimestamp(PromoTime::Now());
    });
    // The count shows how many of the hundred offers were active after the measurement.
    std::printf("%d offers run: %.1f us\n", static_cast<int>(engine.ActiveOffers().size()), time * 1e6);
    // A hundredth of a 60 Hz frame is about 167 microseconds.
    ratios.AtMost("the part of a frame that a hundred offers take", time / frame, 0.01);
    return ratios.Result();
}
