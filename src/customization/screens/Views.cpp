#include "customization/screens/Views.h"

#include "menu/UIHeader.h"
#include "ui/GameSounds.h"
#include "ui/popups/UIBalloon.h"
#include "ui/screens/UIManager.h"

void Views::LookInBoxes() {
    GameSounds::Play("click");
    UIManager::Instance->HideAll<UIPopup>();
    UIManager::Instance->Get<UIHeader>()->GoToShopSection("Boxes");
}

void Views::TellHowToGet(const SceneObject& thing, CustomizationSpecialCollectionTag collection) {
    GameSounds::Play("refused");
    const bool isInBoxes = collection == CustomizationSpecialCollectionTag::none;
    const Vector3 place = thing.Position();
    UIManager::Instance->Get<UIBalloon>()->Setup(isInBoxes ? "how_to_find_in_boxes" : WhereToFind(collection), {place.x, place.y});
    UIManager::Instance->Show<UIBalloon>();
}
