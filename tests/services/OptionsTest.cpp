// What the player can choose: it takes effect, and is there again the next time.
#include "config/Sheets.h"
#include "config/player/PlayerData.h"
#include "engine/canvas/Toggle.h"
#include "presentation/CameraChoice.h"
#include "presentation/audio/GameAudioManager.h"
#include "services/options/UILanguagePanel.h"
#include "services/options/UIOptionsPage.h"
#include "ui/UiWorld.h"

namespace {

// Works the options page as a player would, by tapping objects found by name, and compares what is
// shown with the settings behind it.
class OptionsTest : public testing::Test {
protected:
    void Open() {
        screens.Show<UIOptionsPage>();
        world.RunFor(0.5);
    }
    void Tap(const std::string& name) {
        world.Tap(*screens.CanvasForeground->Object().FindDeep(name));
        world.RunFor(0.5);
    }

    // Declared before the world, so the languages are configured when the world is built and
    // outlast it. The last of the seven, Russian, serves for the check of scrolling.
    HandlersFor configuration{R"({"languageList": [{"id": "en", "languageName": "English"}, {"id": "de", "languageName": "Deutsch"},
        {"id": "fr"}, {"id": "it"}, {"id": "es"}, {"id": "pt"}, {"id": "ru", "languageName": "Русский"}]})"};
    UiWorld world;
    UIManager& screens = world.Screens();
    PlayerData& player = SceneObject::Create("Player").Add<PlayerData>();
    GameAudioManager& audio = SceneObject::Create("Audio").Add<GameAudioManager>();
};

TEST_F(OptionsTest, SwitchesTakeEffectAndStay) {
    // Each switch is paired with the setting it drives, read from its owner and not from the
    // toggle, so both sides can be compared.
    const struct {
        const char* name;
        std::function<bool()> isOn;
    } switches[] = {{"audioToggle", [&] { return audio.SoundsEnabled; }},
                    {"musicToggle", [&] { return audio.MusicsEnabled; }},
                    {"automaticCameraToggle", [] { return CameraChoice::TurnsByItself(); }}};
    for (const auto& [name, isOn] : switches) {
        SCOPED_TRACE(name);
        Open();
        const bool before = isOn();
        // The reference is used again after the page was hidden and reopened, so this relies on
        // the page being kept and not built anew.
        const Toggle& toggle = *screens.Get<UIOptionsPage>()->Object().FindDeep(name)->Get<Toggle>();
        EXPECT_EQ(toggle.IsOn(), before);
        Tap(name);
        EXPECT_NE(isOn(), before);
        screens.HideAll<UIPage>();
        Open();
        EXPECT_EQ(toggle.IsOn(), !before);
    }
}

TEST_F(OptionsTest, ALanguageCountsWhenItIsConfirmed) {
    const LocalizationManager& texts = *LocalizationManager::Instance();
    Open();
    const std::string before = texts.CurrentLangId();
    Tap("btLanguage");
    Tap("language_de");
    // Closing the popup with a language picked but not confirmed must leave the current one alone.
    screens.HideAll<UIPopup>();
    EXPECT_EQ(texts.CurrentLangId(), before);

    Tap("btLanguage");
    Tap("language_de");
    screens.Get<UILanguagePanel>()->Signal_OnConfirmRelease();
    world.RunFor(0.5);
    EXPECT_EQ(texts.CurrentLangId(), "de");
    // The header was already on screen, so its text has to follow the change without the page
    // being opened again.
    EXPECT_EQ(screens.FindShown("UIHeader")->Object().FindDeep("PageDescriptionText")->Get<Text>()->GetText(), "Optionen");

    // The panel is opened with the last language current, and must scroll down to it by itself; a
    // position of 0 is the lower end.
    LocalizationManager::Instance()->ChangeLanguage("ru");
    Tap("btLanguage");
    EXPECT_FLOAT_EQ(screens.Get<UILanguagePanel>()->languages->NormalizedPosition().y, 0) << "the last one is in sight";
}

}  // namespace
