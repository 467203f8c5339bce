#include "ui/popups/UIFlyersRequestsManager.h"

REGISTER(UIFlyersRequestsManager) {}
