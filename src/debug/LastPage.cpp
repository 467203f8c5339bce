#include "debug/LastPage.h"

#include "engine/objects/TypeInfo.h"
#include "engine/storage/Settings.h"
#include "engine/time/Clocks.h"
#include "menu/Menu.h"
#include "net/GameStatus.h"
#include "ui/screens/UIManager.h"

REGISTER(LastPage) {}

namespace {

constexpr const char *lastPage = "developersPage", *lastSeen = "developersPageSeen";
constexpr int moment = 15;  // seconds

int Now() {
    return static_cast<int>(WallClock::UnixSeconds());
}

}  // namespace

void LastPage::OnStart() {
    const Settings& settings = Settings::Player();
    if (Now() - settings.GetInt(lastSeen) <= moment) wanted = settings.GetText(lastPage);
}

void LastPage::OnFrame() {
    const GameStatus* status = GameStatus::Instance();
    if (!UIManager::Instance || !status || status->CurrentGameState() != GameStateTypes::Menu) return;
    const UIObject* page = UIManager::Instance->Pages().CurrentPage.Get();
    if (!page) return;
    Settings& settings = Settings::Player();
    const std::string name = page->Type().name;
    if (!wanted.empty() && name == "UIMain") Menu::Open(std::exchange(wanted, {}));
    if (wanted.empty() && name != known) settings.SetText(lastPage, known = name);
    if (settings.GetInt(lastSeen) != Now()) settings.SetInt(lastSeen, Now());
}
