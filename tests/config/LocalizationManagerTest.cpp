#include <gtest/gtest.h>

#include "TestWorld.h"
#include "config/player/PlayerData.h"
#include "config/texts/LocalizationManager.h"
#include "engine/device/Device.h"
#include "engine/storage/Files.h"
#include "engine/storage/Settings.h"
#include "engine/storage/TemporaryPlayerFolder.h"

namespace {

class Localization : public testing::Test {
protected:
    Localization() {
        Files::SetGameFolder(ASSETS);
        Files::Write(folder.Path() + "/translations.xml", R"(<?xml version="1.0"?><translations>
            <language id="en"><play><![CDATA[Play]]></play><play><![CDATA[again]]></play><nothing><![CDATA[]]></nothing><only_en><![CDATA[Here > there]]></only_en></language>
            <language id="pt"><play><![CDATA[Jogar]]></play></language><language id="pt_br"><play><![CDATA[Bora]]></play></language>
            <language id="en"><play><![CDATA[second]]></play></language><language><play><![CDATA[nameless]]></play></language></translations>)");
    }
    ~Localization() override { SetDevice("en"); }
    static void SetDevice(const std::string& language) {
        DeviceFacts facts = Device::Facts();
        facts.language = language;
        Device::SetFacts(facts);
    }
    LocalizationManager& Wake() { return SceneObject::Create("texts").Add<LocalizationManager>(); }

    TemporaryPlayerFolder folder;
    TestWorld world;
};

}  // namespace

TEST_F(Localization, FindsTheNearestLanguage) {
    LocalizationManager& texts = Wake();
    struct Case {
        const char *language, *key, *text;
    };
    for (auto [language, key, text] :
         {Case{"en", "play", "Play"}, Case{"pt-BR", "play", "Bora"}, Case{"pt-PT", "play", "Jogar"}, Case{"xx", "play", "Play"},
          Case{"pt", "only_en", "only_en"}, Case{"en", "only_en", "Here > there"}, Case{"en", "nothing", "nothing (empty)"},
          Case{"en", "missing", "missing"}, Case{"", "play", "Play"}})
        EXPECT_EQ(texts.GetLocaleStringWithLocale(language, key), text) << language;
}

TEST_F(Localization, FollowsTheDeviceUntilThePlayerChooses) {
    SetDevice("pt");
    LocalizationManager& texts = Wake();
    EXPECT_EQ(LocalizationManager::GetLocaleString("play"), "Jogar");
    int told = 0, repainted = 0;
    texts.LanguageChosen.Do(&texts, [&] { told++; });
    texts.changeLanguageDelegate.Do(&texts, [&] { repainted++; });

    SetDevice("en");
    const auto comeBack = [&] { world.world.SetPaused(true), world.world.SetPaused(false); };
    comeBack();
    EXPECT_EQ(texts.CurrentLangId(), "pt") << "nobody plays yet";
    SceneObject::Create("player").Add<PlayerData>();
    comeBack();
    EXPECT_EQ(texts.CurrentLangId(), "en");
    EXPECT_EQ(told, 1);

    texts.ChangeLanguage("pt");
    comeBack();
    EXPECT_EQ(LocalizationManager::GetLocaleString("play"), "Jogar");
    EXPECT_EQ(Settings::Player().GetText("language"), "pt");
    texts.SetCurrentLangId("zz");
    EXPECT_EQ(texts.CurrentLangID_TwoChars(), "en");
    EXPECT_EQ(repainted, 3);
}

TEST_F(Localization, FallsBackToTheTextsOfTheGame) {
    for (const char* saved : {"", "<html>", "<a><b id=\"fr\"><c><![CDATA[d]]></c></b></a>"}) {
        Files::Write(folder.Path() + "/translations.xml", saved);
        LocalizationManager& texts = Wake();
        EXPECT_EQ(texts.GetLocaleStringWithLocale("de", "menu_play"), "Spielen") << saved;
        EXPECT_EQ(texts.GetLocaleStringWithLocale("ru", "menu_play"), "Играть") << saved;
    }
}
