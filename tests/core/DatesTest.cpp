#include <gtest/gtest.h>

#include "core/persistence/PersistentData.h"
#include "core/time/DateTimeUtil.h"
#include "core/time/TimeRecords.h"
#include "core/time/UnixTime.h"
#include "engine/data/Log.h"
#include "engine/storage/Settings.h"
#include "engine/storage/TemporaryPlayerFolder.h"
#include "engine/time/Clocks.h"

namespace {

using Corvalen::Core::UnixTimeHelper;
using Orv_ServicesUtils::UnixTimeStampUtil;
using Orv_ServicesUtils::Cooldown::Cooldown;

std::string Shown(const std::optional<DateTime>& date) {
    return date ? date->Text("yyyy-MM-dd HH:mm:ss") : "none";
}

TEST(DateTimeUtil, KeepsDatesAsShortTexts) {
    DateTime date = *DateTime::From(2019, 3, 7, 9, 5, 2, 999);
    EXPECT_EQ(DateTimeUtil::DateTimeToDateStr(date), "2019_3_7_9_5_2");
    struct Case {
        const char *text, *expected;
    };
    for (auto [text, expected] : {Case{"2019_3_7_9_5_2", "2019-03-07 09:05:02"}, Case{"2019_3_7", "2019-03-07 00:00:00"},
                                  Case{"", "0001-01-01 00:00:00"}, Case{"2019_x_7", "none"}, Case{"2019_3_7_24", "none"}})
        EXPECT_EQ(Shown(DateTimeUtil::DateStrToDateTime(text)), expected) << text;
}

TEST(DateTimeBuilder, TellsTheFormsOfACellApart) {
    ManualClocks clocks(1'750'000'000, 3600);
    using enum DateTimeBuilder::DefaultTimezone;
    struct Case {
        const char* cell;
        DateTimeBuilder::DefaultTimezone zone;
        const char* expected;
    };
    for (auto [cell, zone, expected] : {
             Case{"43531.5", Utc, "2019-03-07 12:00:00"},
             Case{"1552000000", Utc, "2019-03-07 23:06:40"},
             Case{"1552000000000", Utc, "2019-03-07 23:06:40"},
             Case{"-5", Utc, "none"},
             Case{"199999.9", Utc, "2447-07-29 21:36:00"},
             Case{"200000", Utc, "1970-01-03 07:33:20"},
             Case{"1e300", Utc, "none"},
             Case{"soon", Utc, "none"},
             Case{" 2019-03-07 10:00 ", Utc, "2019-03-07 10:00:00"},
             Case{"2019-03-07 10:00", Local, "2019-03-07 09:00:00"},
             Case{"2019-03-07T10:00:00+02:00", Local, "2019-03-07 08:00:00"},
         })
        EXPECT_EQ(Shown(DateTimeBuilder::FromObject(cell, zone)), expected) << cell;
}

TEST(UnixTime, CountsAsTheDateReadsOrByItsKind) {
    ManualClocks clocks(1'750'000'000, 3600);
    DateTime epoch(WallClock::unixEpochTicks, DateKind::Utc);
    EXPECT_EQ(UnixTimeStampUtil::ConvertToLongSeconds(epoch.AddSeconds(1.5)), 2);
    EXPECT_EQ(UnixTimeStampUtil::ConvertToLongSeconds(epoch.AddSeconds(0.5)), 0);
    EXPECT_EQ(UnixTimeStampUtil::ConvertToSeconds(epoch.WithKind(DateKind::Local)), 0);
    EXPECT_EQ(UnixTimeHelper::ToUnixTimestamp(epoch.WithKind(DateKind::Local)), -3600);

    LogCapture log;
    EXPECT_EQ(UnixTimeHelper::ToUnixTimestamp(epoch.WithKind(DateKind::Unspecified)), -3600);
    EXPECT_EQ(log.Count(LogLevel::Warning), 1);
}

class StoredTimes : public testing::Test {
protected:
    StoredTimes() { Settings::Reopen(); }
    ~StoredTimes() override { Settings::Reopen(); }
    TemporaryPlayerFolder folder;
    ManualClocks clocks;
};

TEST_F(StoredTimes, RecordsLastOncePersisted) {
    TimeRecords records("gifts");
    EXPECT_EQ(records.GetRecordForKey("friend"), 0);
    records.UpdateRecord("friend", 77);
    EXPECT_FALSE(TimeRecords("gifts").HasRecordForKey("friend"));
    records.PersistRecords();
    EXPECT_EQ(Settings::Player().GetText("time_records_gifts"), R"({"friend":77})");
    EXPECT_EQ(TimeRecords("gifts").GetRecordForKey("friend"), 77);

    records.Clear();
    EXPECT_FALSE(Settings::Player().Has("time_records_gifts"));
    records.PersistRecords();
    EXPECT_TRUE(TimeRecords("gifts").HasRecordForKey("friend"));
    records.DeleteRecord("friend");
    records.PersistRecords();
    EXPECT_FALSE(Settings::Player().Has("time_records_gifts"));

    for (const char* broken : {"[1]", "{\"a\":", "\xff"}) {
        Settings::Player().SetText("time_records_gifts", broken);
        EXPECT_FALSE(TimeRecords("gifts").HasRecordForKey("a"));
    }
}

TEST_F(StoredTimes, CooldownOutlivesItsObject) {
    Cooldown("offer", 60).StartCooldown();
    clocks.Advance(30);
    EXPECT_TRUE(Cooldown("offer").IsInCooldown());
    clocks.Advance(31);
    EXPECT_FALSE(Cooldown("offer").IsInCooldown());
    EXPECT_FALSE(Settings::Player().Has("offer_cd_date_ppk"));
    Cooldown none("offer");
    none.StartCooldown(0);
    EXPECT_FALSE(none.IsInCooldown());
    EXPECT_THROW(Cooldown(""), std::invalid_argument);
}

TEST_F(StoredTimes, PersistentDataReadsStrictly) {
    auto& data = *KDT::Core::PersistentData::Implementation;
    data.SetLong("k", -5'000'000'000);
    EXPECT_EQ(data.GetLong("k", 7), -5'000'000'000);
    for (const char* text : {" 5", "5 ", "1,000", "+5", ""}) {
        data.SetString("k", text);
        EXPECT_EQ(data.GetLong("k", 7), 7) << text;
    }
    EXPECT_EQ(data.GetUtcDate("none").ticks, 0);
    DateTime local = DateTime::LocalNow();
    data.SetUtcDate("date", local);
    EXPECT_EQ(data.GetUtcDate("date").ticks, local.ticks);
    EXPECT_EQ(data.GetUtcDate("date").kind, DateKind::Utc);
    data.SetInt("two", 2);
    EXPECT_FALSE(data.GetBool("two", true));
    EXPECT_TRUE(data.GetBool("missing", true));
}

}  // namespace
