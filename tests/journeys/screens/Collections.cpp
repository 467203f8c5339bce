/*
 * Maps two collection screen names to lambdas that show them by string name.
 */
#include "journeys/screens/MenuScreens.h"
#include "ui/screens/UIManager.h"

static const MenuScreens collections = {
    {"UICollectionsPage", [] { UIManager::Instance->Show("UICollectionsPage"); }},
    {"UICollectionsInfoPopup", [] { UIManager::Instance->Show("UICollectionsInfoPopup"); }},
};
