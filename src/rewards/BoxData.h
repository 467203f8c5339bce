#pragma once

#include "config/BoxCategory.h"
#include "core/scene/Database.h"
#include "engine/animation/Animator.h"
#include "engine/canvas/Sprite.h"
#include "engine/picture/Material.h"

/// How the shop shows a box.
struct ShopBoxUIInfo {
    Color particlesColor;
    float particlesSizeMin = 0.1f, particlesSizeMax = 0.4f;
    Ref<Sprite> BackgroundSprite;
};

/// How the boxes of one category look. Named after the category.
class BoxData final : public Asset {
public:
    BoxCategory category = BoxCategory::common;
    Ref<Sprite> icon;
    ShopBoxUIInfo shopUIInfo;

    std::string boxMdl;                                 // a layout: the box that opens
    Ref<AnimatorController> runtimeAnimatorController;  // its movements: "Appear" and "Open"
    std::string FxOpen, FxGolden;                       // layouts; none when empty. The first has the parts "leak" and "burst"
    Color light = Color::white;                         // around it
    std::shared_ptr<Material> MtGolden;                 // none: a golden box shows its effect alone
};

class BoxDatabase final : public Database<BoxData> {};
