#include "services/GolfBackButton.h"

#include "core/text/Translation.h"
#include "engine/canvas/TextField.h"
#include "engine/device/Input.h"
#include "engine/device/OutsideApps.h"
#include "menu/doors/Newsfeed.h"
#include "ui/screens/UIManager.h"

REGISTER(GolfBackButton) {}

void GolfBackButton::OnFrame() {
    if (Input::BackPressed()) HandleBackKeyPressed();
}

void GolfBackButton::HandleBackKeyPressed() {
    if (TextField::EndEditing()) return;  // on a phone the key puts the keyboard away first
    INewsfeed* news = RoomAbove<INewsfeed>();
    if (news && news->DismissBoard()) return;
    if (UIManager::Instance) UIManager::Instance->HandleBackButton();
}

void GolfBackButton::QuitGame() {
    const std::string stay = Translation::Text("menu_no"), leave = Translation::Text("menu_yes");
    NativeDialog::Show({.message = Translation::Text("feedback_backbutton_quit_confirm"), .buttons = {stay, leave}, .pausesGame = false},
                       [leave](const std::string& answer) {
                           if (answer == leave) World::Current().Quit();
                       });
}
