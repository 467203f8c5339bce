#include "customization/looks/CharacterCustomizationModelSO.h"

#include <algorithm>

#include "customization/looks/ItemTextures.h"
#include "customization/looks/TextureBlitter.h"

REGISTER(ShaderTextureDefinition) {
    FIELDS(TextureName, Texture);
}
REGISTER(Appearance) {
    FIELDS(Material, MainTexture, OtherTextures, SetTint, CustomTintName, Tint, Specular);
}
REGISTER(GOAlternatives) {
    FIELDS(GONames, EquippedItems, EquippedTypes);
}
REGISTER(RelatedModelSpecs) {
    FIELDS(RelatedGOName, AppearancesList);
}
REGISTER(ObjectsRelation) {
    FIELDS(KConditionRelation, ConditionName, ConditionNames, GOName);
}
REGISTER(CharacterCustomizationTrailEffectModelSO) {
    FIELDS(TextureMode, Time, Width, MinVerterxDistance);
}
REGISTER(CharacterCustomizationModelSO) {
    FIELDS(GOName, IsTrailRenderer, TrailEffectModelSO, AlternativeGOs, AppearancesList, BlitRulesList, RelatedModelSpecsList,
           NeededObjects, ExcludedObjects, RuntimeMaterialSharingGOs, UnequipWhenManuallyEquipped, EquipIcon, AdditionalUiRotation,
           AssociationTags, OfficialKitTag, UnavailableIfOfficialKitEquipped, BlitIcon, EquipIconTexture, EquipIconMask,
           EquipIconBlitMaterial, EquipIconBlitTint01, EquipIconBlitTint02, EquipIconBlitTint03);
}
REGISTER(CharacterCustomizationOtherModelSO) {
    FIELDS(EquipIcon, apparence, duration);
}

int CharacterCustomizationModelSO::GetScore(const std::vector<std::string>& tags) const {
    return static_cast<int>(std::count_if(AssociationTags.begin(), AssociationTags.end(),
                                          [&](const std::string& tag) { return std::find(tags.begin(), tags.end(), tag) != tags.end(); }));
}

Sprite* CharacterCustomizationModelSO::Icon() {
    if (!EquipIcon)
        if (std::shared_ptr<RenderTexture> picture = PaintIcon()) EquipIcon = &Sprite::From(std::move(picture));
    return EquipIcon.Get();
}

std::shared_ptr<RenderTexture> CharacterCustomizationModelSO::PaintIcon() const {
    if (!BlitIcon || EquipIconTexture.empty() || !EquipIconBlitMaterial) return nullptr;
    const std::shared_ptr<Texture> picture = ItemTextures::Load(EquipIconTexture);
    if (!picture) return nullptr;
    const std::shared_ptr<Material> brush = EquipIconBlitMaterial->Copy();
    brush->SetTexture("_Texture", picture);
    if (!EquipIconMask.empty()) brush->SetTexture("_ChannelMask", ItemTextures::Load(EquipIconMask));
    brush->SetColor("_Tint1", EquipIconBlitTint01);
    brush->SetColor("_Tint2", EquipIconBlitTint02);
    brush->SetColor("_Tint3", EquipIconBlitTint03);
    std::shared_ptr<RenderTexture> icon = RenderTexture::Create(picture->Width(), picture->Height());
    TextureBlitter::Blit(*icon, picture, {}, {}, brush, true);
    return icon;
}
