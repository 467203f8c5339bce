#include "customization/looks/CharacterCustomizationModelSO.h"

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
}
REGISTER(CharacterCustomizationOtherModelSO) {
    Field("EquipIcon", &CharacterCustomizationOtherModelSO::EquipIcon);
    Field("apparence", &CharacterCustomizationOtherModelSO::apparence);
    Field("duration", &CharacterCustomizationOtherModelSO::duration);
}
