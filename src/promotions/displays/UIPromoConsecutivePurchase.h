#pragma once

#include <string>
#include <vector>

#include "engine/canvas/ImageView.h"
#include "engine/canvas/Text.h"
#include "engine/objects/Component.h"

struct SpriteToLoad {
    Ref<ImageView> img;
    std::string spriteName;
};
struct TextToResize {
    Ref<Text> text;
    int maxSize = 0;  // canvas units
};

/// For layouts of offers that are bought one after the other: pictures by name, and texts as wide as what they say, up to a limit.
class UIPromoConsecutivePurchase final : public Component {
public:
    std::vector<SpriteToLoad> spritesList;
    std::vector<TextToResize> textList;

    void OnStart() override;
};
