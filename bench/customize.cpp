#include <cstdio>
#include <string>

#include "Ratio.h"
#include "config/ConfigurationHandlers.h"
#include "config/document/ConfigurationParser.h"
#include "config/player/PlayerData.h"
#include "config/texts/LocalizationManager.h"
#include "core/time/TimeManager.h"
#include "customization/clubs/ClubsManager.h"
#include "customization/equipment/PlayerCustomizationDataManager.h"
#include "customization/screens/UICustomizationTabsPage.h"
#include "engine/canvas/CanvasAssets.h"
#include "engine/data/Json.h"
#include "engine/device/Screen.h"
#include "engine/objects/Layout.h"
#include "engine/storage/Files.h"
#include "engine/storage/TemporaryPlayerFolder.h"
#include "protocol/Request.h"
#include "ui/screens/UIManager.h"

namespace {

constexpr float frame = 1.0f / 60;

/// The game's sheets, with so many more ball skins.
void ReadSheets(int moreSkins) {
    std::string text = *Files::Read(ASSETS "/config/GameConfiguration.json");
    const std::string sheet = "\"customizationList\": [";
    std::string rows;
    for (int i = 0; i < moreSkins; i++)
        rows +=
            R"({"id": {"_value": )" + std::to_string(10'000 + i) +
            R"(}, "type": {"_value": 1}, "group": {"_value": 1}, "tag": {"_value": "ball_dots"}, )" +
            R"("rarity": {"_value": "common"}, "defaultItemId": {"_value": 0}, "characterMask": {"_value": "Ball"}, "foundInBags": {"_value": "YES"}},)";
    text.insert(text.find(sheet) + sheet.size(), rows);
    const Json document = Json::Parse(text).value();
    ConfigurationParser::Initialize(std::make_shared<const Json>(document["gameConfig"]));
    VersionMatrix::Rebuild();
    ConfigurationHandlers::Current().InitializeHandlers();
}

struct Page {
    double slowestFrame = 0;     // seconds, of those in which it opens
    double scrolling = 0;        // a frame of it
    size_t items = 0, seen = 0;  // there are, and on the page
    int farthest = 0;            // seen in the middle of it
};

Page Measure(const Ratios& ratios, int moreSkins) {
    TemporaryPlayerFolder folder;
    CanvasAssets::Load();
    World world;
    ReadSheets(moreSkins);
    Assets::LoadFolder(ASSETS "/clips");
    for (const char* file : {"data/looks.xml", "data/cards.xml"})
        Assets::LoadText(Files::Read(std::string(ASSETS "/") + file).value(), file);
    for (const char* part : {"/objects", "/screens"}) Layout::AddFolder(std::string(ASSETS) + part);
    SceneObject::Create("Texts").Add<LocalizationManager>();
    Layout::Create("screens");
    TimeManager::Instance();
    SceneObject::Create("Player").Add<PlayerData>();
    SceneObject& equipment = SceneObject::Create("Equipment");
    auto& catalogue = equipment.Add<CharacterCustomizationManager>();
    equipment.Add<ClubsManager>().initialize();
    auto& worn = equipment.Add<PlayerCustomizationDataManager>();
    worn.BallItems = &SceneObject::Create("BallItems", &equipment).Add<CharacterCustomizationHandler>();
    golf::session_state state;
    state.equipped_items = golf::customization_info{.clubs = {500}, .ball_items = {0, 1000, 1500}};
    CustomizationDataHolder::ReadPlayerDataFromServer(state);
    for (int i = 0; i < 30; i++) world.RunFrame(frame);

    auto& page = *UIManager::Instance->Get<UICustomizationTabsPage>();
    page.openingTab = UICustomizationTabsPage::CustomizationTabs::Effects;
    page.Prepare();  // as the game does while it starts
    UIManager::Instance->Show(page);
    Page result;
    result.items = catalogue.GetAllItems().size();
    for (int i = 0; i < 60; i++) {
        const auto start = std::chrono::steady_clock::now();
        world.RunFrame(frame);
        result.slowestFrame =
            std::max(result.slowestFrame, std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count());
    }
    result.seen = page.effectsScroller->Object().GetAllInChildren<UICustomizationItem>().size();
    RectPlace& content = *page.effectsScroller->MyScrollerContent;
    float position = 0;
    result.scrolling = ratios.Time([&] {
        position = position + 40 < content.Height() - 1500 ? position + 40 : 0;
        content.SetAnchoredPosition({0, position});
        world.RunFrame(frame);
    });
    content.SetAnchoredPosition({0, content.Height() / 2});
    world.RunFrame(frame);
    for (const UICustomizationItem* cell : page.effectsScroller->Object().GetAllInChildren<UICustomizationItem>())
        result.farthest = std::max(result.farthest, cell->IndexInScroller);
    Layout::ForgetAll();
    Assets::UnloadAll();
    return result;
}

/// The best of a few: other programs run, too.
Page MeasureBest(const Ratios& ratios, int moreSkins) {
    Page best = Measure(ratios, moreSkins);
    for (int i = 0; i < 3; i++) best.slowestFrame = std::min(best.slowestFrame, Measure(ratios, moreSkins).slowestFrame);
    return best;
}

}  // namespace

int main() {
    Ratios ratios;
    Files::SetGameFolder(ASSETS);
    Screen::SetSize(720, 1280);

    const Page few = MeasureBest(ratios, 0), many = MeasureBest(ratios, 1920);
    std::printf("opens in %.2f ms with %zu items, %.2f ms with %zu; scrolls in %.2f and %.2f ms a frame; %zu are seen\n",
                few.slowestFrame * 1000, few.items, many.slowestFrame * 1000, many.items, few.scrolling * 1000, many.scrolling * 1000,
                many.seen);
    Expect(many.seen > 0 && many.farthest > 900, "the page shows nothing, or doesn't scroll");
    ratios.AtMost("The slowest frame while 2,000 items open, in frames of 1/60 s", many.slowestFrame * 60, 1);
    ratios.AtMost("A frame of scrolling through them, in frames of 1/60 s", many.scrolling * 60, 0.5);
    ratios.AtMost("The same, compared with 81 items", many.scrolling / few.scrolling, 3);
    return ratios.Result();
}
