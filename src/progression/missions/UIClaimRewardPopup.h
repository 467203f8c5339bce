#pragma once

#include "ui/screens/UIObject.h"

/// The big prize waits: missions can be claimed again once the player has it.
class UIClaimRewardPopup final : public UIPopup {};
