#pragma once

#include <string>

#include "config/TerrainType.h"
#include "engine/canvas/ImageView.h"
#include "engine/canvas/Sprite.h"
#include "engine/canvas/Text.h"

/// How a terrain shows itself among the clubs. Named "Sand".
class UIClubsTerrainData final : public Asset {
public:
    Ref<Sprite> TerrainIcon;
    Color TerrainBgColor = Color::white, TerrainBgColorLine = Color::white;

    /// Plain white when nobody designed one.
    static const UIClubsTerrainData& Of(TerrainType terrain);
};

/// A button that stands for the clubs of a terrain, with the number of those that wait for the player: <terrainTab clubType="Sand"/>
class UIClubsItemSelector final : public Component {
public:
    Ref<SceneObject> EnabledObj, DisabledObj, LockedObj, selectedArrowGo, unSelectedArrowGo, upgradeCountGO;
    Ref<ImageView> icon;
    Ref<Text> tfTitle, tfUpgradeCount;
    TerrainType clubType = TerrainType::Grass;
    std::string equipCategory;  // in place of a terrain: "trail"

    Event<UIClubsItemSelector&> OnClick;

    void ToggleSelectedStatus(bool selected);
    /// Nothing waits behind a lock.
    void SetLockedActive(bool locked);
    void SetUpgradeCount(int count);
    void OnItemClick() { OnClick.Raise(*this); }
    void OnStart() override;
};
