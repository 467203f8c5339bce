#pragma once

#include "engine/canvas/ImageView.h"
#include "seasons/leaderboards/Boards.h"

/// The picture of a board: the league's emblem, the country's flag, friends, or the world.
class UIBoardEmblem final : public Component {
public:
    Ref<ImageView> image;

    void Show(LeaderboardCategories category, int league, const std::string& country);
};
