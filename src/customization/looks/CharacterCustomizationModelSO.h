#pragma once

#include <string>
#include <vector>

#include "customization/looks/BlitRule.h"
#include "engine/canvas/Sprite.h"
#include "engine/objects/Asset.h"
#include "engine/picture/RenderTexture.h"
#include "engine/picture/TrailRenderer.h"

// How the items of the catalogue look. An asset is named after its item's tag. What it names "object" stands below the ball or club
// that is dressed, by its name.

struct ShaderTextureDefinition {
    std::string TextureName;  // the material's property
    std::string Texture;      // a PNG
};

/// What an item changes on one part of a mesh. Empty fields leave the material as it is.
struct Appearance {
    std::shared_ptr<::Material> Material;
    std::string MainTexture;  // a PNG
    std::vector<ShaderTextureDefinition> OtherTextures;
    bool SetTint = true;
    std::string CustomTintName;  // the colour that the tint sets, when it isn't the main one
    Color Tint = Color::white, Specular = Color::white;
};

/// One of several ways to do the same thing; the one that fits best what else is worn is taken, the first when none does.
struct GOAlternatives {
    std::vector<std::string> GONames;        // objects
    std::vector<std::string> EquippedItems;  // it fits with these tags of items...
    std::vector<std::string> EquippedTypes;  // ...and of types
};

/// The look of another object that comes with the item.
struct RelatedModelSpecs {
    std::string RelatedGOName;
    std::vector<Appearance> AppearancesList;
};

enum class ConditionRelation { Single, And, Or };
VALUE_NAMES(ConditionRelation, Single, And, Or)

/// An object that the item shows as long as others are seen.
struct ObjectsRelation {
    ConditionRelation KConditionRelation = ConditionRelation::Single;
    std::string ConditionName;  // for Single
    std::vector<std::string> ConditionNames;
    std::string GOName;
};

class CharacterCustomizationTrailEffectModelSO final : public Asset {
public:
    LineTexture TextureMode = LineTexture::RepeatPerSegment;
    float Time = 0.3f;  // seconds
    float Width = 0.2f;
    float MinVerterxDistance = 0.01f;
};

/// An item that is worn.
class CharacterCustomizationModelSO final : public Asset {
public:
    std::string GOName;  // its main object; may be none
    bool IsTrailRenderer = false;
    Ref<CharacterCustomizationTrailEffectModelSO> TrailEffectModelSO;  // none: as a new one
    std::vector<ObjectsRelation> AlternativeGOs;
    std::vector<Appearance> AppearancesList;  // one for each material of the main object
    std::vector<BlitRule> BlitRulesList;
    std::vector<RelatedModelSpecs> RelatedModelSpecsList;
    std::vector<GOAlternatives> NeededObjects, ExcludedObjects;
    std::vector<std::string> RuntimeMaterialSharingGOs;    // show the main object's materials once everything is painted
    std::vector<std::string> UnequipWhenManuallyEquipped;  // tags of items that the player takes off with it

    Ref<Sprite> EquipIcon;
    /// The same, or the one that is painted; null when it has neither.
    Sprite* Icon();
    Vector3 AdditionalUiRotation;  // of the preview, in degrees

    // Some items go well together.
    std::vector<std::string> AssociationTags;
    std::string OfficialKitTag;  // none for most
    bool UnavailableIfOfficialKitEquipped = false;
    /// How many of its tags are among these.
    int GetScore(const std::vector<std::string>& tags) const;
    bool IsOfOfficialKit(const std::string& kit) const { return !OfficialKitTag.empty() && OfficialKitTag == kit; }

    // An icon that is painted in three tints instead of drawn.
    bool BlitIcon = false;
    std::string EquipIconTexture, EquipIconMask;  // PNGs
    std::shared_ptr<Material> EquipIconBlitMaterial;
    Color EquipIconBlitTint01, EquipIconBlitTint02, EquipIconBlitTint03;
    /// Null when it has none.
    std::shared_ptr<RenderTexture> PaintIcon() const;
};

/// An item that isn't worn: the effect in the cup.
class CharacterCustomizationOtherModelSO final : public Asset {
public:
    Ref<Sprite> EquipIcon;
    std::string apparence;  // a layout; none for no effect
    float duration = 0;     // seconds
};
