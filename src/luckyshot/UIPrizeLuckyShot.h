#pragma once

#include <string>
#include <vector>

#include "engine/canvas/ImageView.h"
#include "engine/canvas/Text.h"

/// One prize of the lucky shot: its picture and amount, and the colour of the ring that wins it.
class UIPrizeLuckyShot final : public Component {
public:
    Ref<Text> PrizeText;
    Ref<ImageView> PrizeIcon, Circle;
    Ref<SceneObject> CheckIcon;
    bool namesBox = true;  // else its picture has to do

    void Show(const std::string& type, int amount, int icon, bool isGolden, const Color& ring);
    void SetAchieved(bool isWon);

    /// What can be won now: the cup's prize first, then those of the rings.
    static void ShowAll(const std::vector<Ref<UIPrizeLuckyShot>>& prizes);
};
