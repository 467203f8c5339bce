#include <gmock/gmock.h>

#include "analytics/Halvern.h"
#include "analytics/HalvernEvents.h"
#include "core/events/EventDispatcher.h"
#include "engine/data/Json.h"
#include "engine/data/Log.h"
#include "engine/storage/Files.h"
#include "engine/storage/TemporaryPlayerFolder.h"

using Corvalen::Halvern;

namespace {

TEST(Halvern, KeepsTheNewestWhileNothingMayBeSent) {
    const TemporaryPlayerFolder folder;
    const std::string file = folder.Path() + "/Halvern.data";
    const auto kept = [&] { return EventBatch::Deserialize(Files::Read(file).value_or("")); };
    const auto asked = [](const std::string&) { return Halvern::Consent::Nothing; };
    {
        Halvern client({}, file, asked);
        client.Start();
        EXPECT_FALSE(client.Queue("chest", "{}")) << "nobody plays";
        client.SetPlay("u", "1");
        EXPECT_FALSE(client.Queue("chest", "null"));
        for (int i = 0; i < 1234; i++) EXPECT_TRUE(client.Queue("chest", "{\"n\":" + std::to_string(i) + "}"));
        client.Queue("client_init", "{}");
        client.Transmit();
        EXPECT_FALSE(client.IsTransmitting());
    }
    ASSERT_LE(kept().size(), 1000u);
    ASSERT_GE(kept().size(), 900u);
    EXPECT_EQ(kept().back().type, "client_init");
    EXPECT_EQ(kept()[kept().size() - 2].json, R"({"n":1233})");

    const size_t before = kept().size();
    Halvern next({}, file, asked);
    next.Start();
    EXPECT_EQ(kept().size(), before) << "a crash would lose nothing";
    next.Stop();
    EXPECT_EQ(kept().size(), before);
}

TEST(HalvernEvents, PublishesWhatTheServiceAnswers) {
    auto& dispatcher = Corvalen::Core::EventDispatcher<>::GlobalInstance();
    std::string told;
    dispatcher.AddSubscriberToAllEvents([&](const std::string& topic, const std::vector<std::any>& arguments) {
        told += " " + topic;
        if (const auto* list = std::any_cast<std::vector<HalvernEvents::HalvernResponseContent>>(&arguments.front()))
            for (const auto& [key, value] : *list) told += " " + key + "=" + value.Write();
    });
    const struct {
        const char *reply, *told;
    } cases[] = {
        {R"({})", " client_init"},
        {R"({"content":[]})", ""},
        {R"({"content":[{"type":"cms","model":"m","segment":1},{"type":"tamsel","test":"B"},{"type":"cms","model":"m","segment":2}]})",
         R"( cms tamsel cms client_init test="B" m=2)"},
        {R"({"content":[{"type":"news"},{"type":"feature","name":"a","value":"b"}]})", " feature"},
        {R"({"content":[{"type":"optimove","template_id":1,"end_date_ts":86400},{"type":"optimove","template_id":12.5,"end_date_ts":1},{"type":"feature"}]})",
         " optimove"},
        {"[]", ""},
    };
    const LogCapture log;
    for (const auto& [reply, expected] : cases) {
        told.clear();
        HalvernEvents::send(*Json::Parse(reply), "client_init");
        EXPECT_EQ(told, expected) << reply;
    }
    dispatcher.RemoveAllSubscribers();
}

}  // namespace
