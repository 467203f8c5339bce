#include "progression/missions/UIClaimRewardPopup.h"

REGISTER(UIClaimRewardPopup, UIPopup) {}
