#include "customization/looks/CharacterCustomizationModelSO.h"

#include <algorithm>

#include "customization/looks/ItemTextures.h"
#include "customization/looks/TextureBlitter.h"

REGISTER(ShaderTextureDefinition) {
    Field("TextureName", &ShaderTextureDefinition::TextureName);
    Field("Texture", &ShaderTextureDefinition::Texture);
}
REGISTER(Appearance) {
    Field("Material", &Appearance::Material);
    Field("MainTexture", &Appearance::MainTexture);
    Field("OtherTextures", &Appearance::OtherTextures);
    Field("SetTint", &Appearance::SetTint);
    Field("CustomTintName", &Appearance::CustomTintName);
    Field("Tint", &Appearance::Tint);
    Field("Specular", &Appearance::Specular);
}
REGISTER(GOAlternatives) {
    Field("GONames", &GOAlternatives::GONames);
    Field("EquippedItems", &GOAlternatives::EquippedItems);
    Field("EquippedTypes", &GOAlternatives::EquippedTypes);
}
REGISTER(RelatedModelSpecs) {
    Field("RelatedGOName", &RelatedModelSpecs::RelatedGOName);
    Field("AppearancesList", &RelatedModelSpecs::AppearancesList);
}
REGISTER(ObjectsRelation) {
    Field("KConditionRelation", &ObjectsRelation::KConditionRelation);
    Field("ConditionName", &ObjectsRelation::ConditionName);
    Field("ConditionNames", &ObjectsRelation::ConditionNames);
    Field("GOName", &ObjectsRelation::GOName);
}
REGISTER(CharacterCustomizationTrailEffectModelSO) {
    Field("TextureMode", &CharacterCustomizationTrailEffectModelSO::TextureMode);
    Field("Time", &CharacterCustomizationTrailEffectModelSO::Time);
    Field("Width", &CharacterCustomizationTrailEffectModelSO::Width);
    Field("MinVerterxDistance", &CharacterCustomizationTrailEffectModelSO::MinVerterxDistance);
}
REGISTER(CharacterCustomizationModelSO) {
    using Model = CharacterCustomizationModelSO;
    Field("GOName", &Model::GOName);
    Field("IsTrailRenderer", &Model::IsTrailRenderer);
    Field("TrailEffectModelSO", &Model::TrailEffectModelSO);
    Field("AlternativeGOs", &Model::AlternativeGOs);
    Field("AppearancesList", &Model::AppearancesList);
    Field("BlitRulesList", &Model::BlitRulesList);
    Field("RelatedModelSpecsList", &Model::RelatedModelSpecsList);
    Field("NeededObjects", &Model::NeededObjects);
    Field("ExcludedObjects", &Model::ExcludedObjects);
    Field("RuntimeMaterialSharingGOs", &Model::RuntimeMaterialSharingGOs);
    Field("UnequipWhenManuallyEquipped", &Model::UnequipWhenManuallyEquipped);
    Field("EquipIcon", &Model::EquipIcon);
    Field("AdditionalUiRotation", &Model::AdditionalUiRotation);
    Field("AssociationTags", &Model::AssociationTags);
    Field("OfficialKitTag", &Model::OfficialKitTag);
    Field("UnavailableIfOfficialKitEquipped", &Model::UnavailableIfOfficialKitEquipped);
    Field("BlitIcon", &Model::BlitIcon);
    Field("EquipIconTexture", &Model::EquipIconTexture);
    Field("EquipIconMask", &Model::EquipIconMask);
    Field("EquipIconBlitMaterial", &Model::EquipIconBlitMaterial);
    Field("EquipIconBlitTint01", &Model::EquipIconBlitTint01);
    Field("EquipIconBlitTint02", &Model::EquipIconBlitTint02);
    Field("EquipIconBlitTint03", &Model::EquipIconBlitTint03);
}
REGISTER(CharacterCustomizationOtherModelSO) {
    Field("EquipIcon", &CharacterCustomizationOtherModelSO::EquipIcon);
    Field("apparence", &CharacterCustomizationOtherModelSO::apparence);
    Field("duration", &CharacterCustomizationOtherModelSO::duration);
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
