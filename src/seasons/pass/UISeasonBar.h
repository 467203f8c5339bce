#pragma once

#include "content/downloads/PackRecords.h"
#include "engine/canvas/Effects.h"
#include "engine/canvas/ImageView.h"
#include "engine/canvas/Text.h"

/// The rank that the player is on, and how far he is on it.
class UISeasonBar final : public Component {
public:
    Ref<ImageView> background, fill, rankIcon;
    Ref<Text> tfValue, tfRank;
    Ref<Outline> valueOutline;

    /// With the season's look, if it's here.
    void Init(const SeasonBundleData* theme);
};
