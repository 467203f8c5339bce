#include "progression/badges/BadgesManager.h"

REGISTER(BadgesManager) {}

void BadgesManager::OnWake() {
    Manager::OnWake();
    ServeRoomsBelow<IBadgeOwner>(this);
}
