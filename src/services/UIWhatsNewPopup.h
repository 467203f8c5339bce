#pragma once

#include "ui/screens/UIObject.h"

/// What this version brings, shown once. Its layout says it all.
class UIWhatsNewPopup final : public UIPopup {};
