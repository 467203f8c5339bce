#include "customization/screens/Views.h"

#include "menu/UIHeader.h"
#include "ui/GameSounds.h"
#include "ui/screens/UIManager.h"

void Views::LookInBoxes() {
    GameSounds::Play("click");
    UIManager::Instance->HideAll<UIPopup>();
    UIManager::Instance->Get<UIHeader>()->GoToShopSection("Boxes");
}
