#pragma once

#include "engine/canvas/ImageView.h"
#include "engine/canvas/ScrollView.h"

/// The way through the tiers of the collections, a cell for each: how far the player is, the prize that comes next, and its frame.
/// <collectionsBar/> in a layout; whoever shows it calls ShowPlayer.
class UICollectionsBar final : public Component {
public:
    Ref<ScrollView> scrollRect;  // more tiers than fit are scrolled through
    Ref<RectPlace> cellsContainer, balloon;
    Ref<SceneObject> cell;  // a template: the line at the end of a cell
    Ref<ImageView> fill, boxImage;

    void ShowPlayer();

private:
    void MakeCells(int count, float width);

    int cells = 0;  // that were made
};
