#include "promotions/displays/PromoPanelController.h"

REGISTER(PromoPanelController, OfferPopup) {}
