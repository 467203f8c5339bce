#include "menu/UIWayTo.h"

#include "engine/objects/SceneObject.h"
#include "engine/objects/TypeInfo.h"
#include "menu/Menu.h"

REGISTER(UIWayTo) {
    FIELDS(screen);
}

void UIWayTo::OnWake() {
    if (!Menu::Has(screen)) Object().SetActive(false);
}
