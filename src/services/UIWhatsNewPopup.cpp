#include "services/UIWhatsNewPopup.h"

REGISTER(UIWhatsNewPopup, UIPopup) {}
