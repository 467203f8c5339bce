// Campaigns as designers get them wrong: each mistake is told, and all other offers go on.
#include <gtest/gtest.h>

#include <filesystem>

#include "TestWorld.h"
#include "core/persistence/PersistenceService.h"
#include "engine/data/Log.h"
#include "engine/storage/Files.h"
#include "engine/storage/TemporaryPlayerFolder.h"
#include "promotions/Mistake.h"
#include "promotions/offers/PromoManager.h"

using namespace Corvalen::PromoSystem;

namespace {

class Properties final : public DataAccessDelegate {
    PropertyValue Execute(int methodId, const std::vector<Json>&) override {
        return methodId == 10 ? PropertyValue(2) : PropertyValue(true);
    }
    bool Knows(int methodId) const override { return methodId == 10 || methodId == 70; }
};
struct Shop final : ActionDelegate {
    ActionResult Purchase(const std::string&) override { return ActionResult::Success; }
    ActionResult OpenURL(const std::string&) override { return ActionResult::Success; }
};
class Content final : public DeliveryDelegate {
    void RequestVisualAssets(OfferConfig& offer) override { PromoManager::Instance()->SetIsReady(offer.name); }
    void UnloadAll() override {}
};
bool MayHappen(const std::string& event) {
    return event == "SESSION_STARTED" || event == "LOBBY_BUTTONS_RESET" || event == "promo_welcome_START_EVENT" ||
           event == "OutOfCoins_START_EVENT" || event == "lobby_friends_START_EVENT" || event == "pom_spring_KILL_EVENT";
}

class Campaigns : public testing::Test {
protected:
    Campaigns() {
        memory.SetSelfAsImplementation();
        const std::string packs = std::filesystem::canonical(ASSETS "/screens").parent_path() / "packs/promotions";
        for (const char* campaign : {"welcome", "boxes", "coins", "spring", "lobby"})
            texts.push_back(Files::Read(packs + "/camp_" + campaign + "/offers.xml").value());
    }
    ~Campaigns() override { Assets::UnloadAll(); }

    /// All of them, with another text for one; plays a year of some player's life. How many offers there were.
    size_t Play(size_t changed, const std::string& text, const std::string& user, Random& chance) {
        Assets::UnloadAll();
        for (size_t i = 0; i < texts.size(); i++) Assets::LoadText(i == changed ? text : texts[i], "campaign" + std::to_string(i));
        PromoManager engine({std::make_unique<Shop>(), std::make_unique<Properties>(), std::make_unique<Content>(), user});
        engine.delegates.mayHappen = MayHappen;
        engine.LoadCampaign(Assets::All<OfferConfig>());
        engine.PublishQueuedEvents();
        for (int step = 0; step < 20; step++) {
            world.clocks.Advance(std::vector<double>{1, 60, 3600, 86'400, 5'000'000}[static_cast<size_t>(chance.Whole(0, 5))]);
            engine.SetCurrentTimestamp(PromoTime::Now());
            for (const char* event : {"SESSION_STARTED", "promo_welcome_START_EVENT", "OutOfCoins_START_EVENT", "LOBBY_BUTTONS_RESET"})
                if (chance.Chance(0.3f)) engine.Publish(event);
            for (const auto& offer : engine.AllOffers())
                if (chance.Chance(0.1f) && !offer->Config->actionConfigs.empty())
                    engine.ExecuteAction(*offer, offer->Config->actionConfigs.front().ActionId);
            engine.GetAllNotifications();
        }
        return engine.AllOffers().size();
    }

    /// What was kept for this player comes back otherwise.
    void Damage(const std::string& user, Random& chance) {
        using Corvalen::Persistence::PersistenceScope;
        for (const std::string& domain : memory.GetDomains(PersistenceScope::User, user))
            for (const std::string& key : memory.GetDomainKeys(domain, PersistenceScope::User, user)) {
                const auto stored = memory.GetValue(key, domain, PersistenceScope::User, user);
                if (const std::string* text = std::get_if<std::string>(&stored); text && !text->empty())
                    memory.SetValue(key, Mistake(*text, chance.Next()).OfText(), domain, PersistenceScope::User, user);
            }
    }

    const TemporaryPlayerFolder folder;
    TestWorld world;
    Corvalen::Persistence::VolatilePersistenceService memory;
    std::vector<std::string> texts;
};

}  // namespace

TEST_F(Campaigns, PlayOnBesideOneThatIsWrong) {
    for (uint64_t seed = 0; seed < 600; seed++) {
        SCOPED_TRACE(seed);
        Random chance(seed);
        const size_t wrong = static_cast<size_t>(chance.Whole(0, 5));
        std::string text = texts[wrong];
        if (chance.Chance(0.3f))
            text = Mistake(text, chance.Next()).OfText();
        else
            for (int count = chance.Whole(1, 6); count > 0; count--) text = Mistake(text, chance.Next()).OfCampaign();
        LogCapture log;
        const std::string user = std::to_string(seed);
        const size_t played = Play(wrong, text, user, chance);
        EXPECT_GE(played, 4u);
        EXPECT_TRUE(played == 5 || log.Count(LogLevel::Warning) > 0) << "nobody heard of it:\n" << text;
        EXPECT_LT(log.Lines().size(), 60u) << log.Lines().back().text;
        EXPECT_EQ(Play(wrong, texts[wrong], user, chance), 5u) << "it was mended, for the same player";
        Damage(user, chance);
        EXPECT_EQ(Play(wrong, texts[wrong], user, chance), 5u) << "his memory is damaged";
    }
}

TEST_F(Campaigns, TellEachMistakeWithItsPlace) {
    struct Case {
        const char *written, *instead, *told;
        bool isPlayed;
    };
    const size_t boxes = 1, spring = 3;
    const auto check = [&](size_t campaign, const Case& one) {
        SCOPED_TRACE(one.instead);
        std::string text = texts[campaign];
        text.replace(text.find(one.written), std::string_view(one.written).size(), one.instead);
        LogCapture log;
        Random chance(1);
        EXPECT_EQ(Play(campaign, text, one.instead, chance), one.isPlayed ? 5u : 4u);
        const std::string place = "campaign" + std::to_string(campaign) + ":";
        const auto lines = log.Lines();
        EXPECT_TRUE(std::ranges::any_of(lines, [&](const auto& line) {
            return line.text.starts_with(place) && line.text.find(one.told) != std::string::npos;
        })) << (lines.empty() ? "nothing was told" : lines.front().text);
    };
    for (const Case& one : {
             // What can't be read isn't played.
             Case{"offerType=", "offerKind=", "no field \"offerKind\"", false},
             {"=\"1200\"", "=\"soon\"", "\"soon\"", false},
             {"TriggerOnDeltaTimeConfig", "TriggerOnTimeConfig", "wants a list", false},
             {"ShopOffersSection", "ShopOfferSection", "ShopOfferSection", false},
             {" offerType", " startDate='99999999999999' offerType", "date that no calendar knows", false},
             // What makes little sense is.
             {"=\"1200\"", "=\"0\"", "over must define a deltaTime.", true},
             {"ActionSuccess_offer_box_buy", "ActionSuccess_offer_box_bye", "which nobody publishes", true},
             {"\"Purchase\"", "\"Purchse\"", "can't do \"Purchse\"", true},
             {" offerType", " startDate='200' endDate='100' offerType", "EndDate must be later than startDate", true},
         })
        check(boxes, one);
    for (const Case& one : {
             Case{"\"MethodId\": 10", "\"MethodId\": 11", "property 11", false},
             {"\"Min\": 2", "\"Least\": 2", "can't be compared", false},
             {"\"Entries\"", "\"Entry\"", "no \"Entry\"", false},
             {"\"Value\": true", "\"Value\": \"yes\"", "IsEnabled can't be", false},
             {"\"Value\": false}", "\"Value\": false", "IsEnabled can't depend on the player", false},
             {"PropertyName=\"IsEnabled\"", "PropertyName=\"IsEnabld\"", "DataAccess: PropertyInfo not defined", true},
         })
        check(spring, one);
}
