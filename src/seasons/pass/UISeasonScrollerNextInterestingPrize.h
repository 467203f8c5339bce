#pragma once

#include "engine/animation/ClipPlayer.h"
#include "engine/canvas/ImageView.h"
#include "engine/canvas/Text.h"

/// Beside the track: the next prize further down that is worth playing for. Fades out before another one takes its place.
class UISeasonScrollerNextInterestingPrize final : public Component {
public:
    Ref<SceneObject> root;
    Ref<ClipPlayer> anim;
    Ref<Text> tfRank;
    Ref<ImageView> picture;

    void Init();
    void Setup(int prizeRank);
    void Hide() { isVisible = false; }

    void OnFrame() override;

private:
    void SetupGfx(int prizeRank);

    bool isVisible = false;
    int currentPrizeRank = -1, nextPrizeRankToShow = -1;  // -1 for none
};
