#include "customization/looks/ModelAssembly.h"

#include <algorithm>
#include <set>

#include "customization/looks/ItemTextures.h"
#include "customization/looks/MaterialSharer.h"
#include "engine/picture/TrailRenderer.h"

namespace {

using Objects = std::vector<Ref<SceneObject>>;

Objects FindAll(const SceneObject& root, const std::vector<std::string>& names) {
    Objects found;
    for (const std::string& name : names) found.emplace_back(root.FindDeep(name));
    return found;
}

std::vector<Objects> FindAll(const SceneObject& root, const std::vector<GOAlternatives>& alternatives) {
    std::vector<Objects> found;
    for (const GOAlternatives& alternative : alternatives) found.push_back(FindAll(root, alternative.GONames));
    return found;
}

void Activate(const Ref<SceneObject>& object, bool on) {
    if (object) object->SetActive(on);
}

/// The first one wins unless a later one fits strictly better.
size_t BestOf(const std::vector<GOAlternatives>& alternatives, const ModelAssembly::Fit& fit) {
    size_t best = 0;
    int bestFit = 0;
    for (size_t i = 1; i < alternatives.size(); i++) {
        const int found = fit(alternatives[i]);
        if (found > bestFit) {
            bestFit = found;
            best = i;
        }
    }
    return best;
}

void Tint(Material& material, const Appearance& appearance) {
    if (!appearance.SetTint) return;
    material.SetColor(appearance.CustomTintName.empty() ? "_Color" : appearance.CustomTintName, appearance.Tint);
    material.SetColor("_SpecularColor", appearance.Specular);
}

void ApplyModificationForTrailRenderer(SceneObject& object, const CharacterCustomizationModelSO& model) {
    TrailRenderer* trail = object.GetInChildren<TrailRenderer>(true);
    if (!trail) return;
    if (model.IsTrailRenderer) {
        static const CharacterCustomizationTrailEffectModelSO usual;
        const CharacterCustomizationTrailEffectModelSO* own = model.TrailEffectModelSO.Get();
        const CharacterCustomizationTrailEffectModelSO& effect = own ? *own : usual;
        trail->textureMode = effect.TextureMode;
        trail->time = effect.Time;
        trail->minVertexDistance = effect.MinVerterxDistance;
        trail->widthMultiplier = effect.Width;
    } else if (object.name.find("trail") != std::string::npos) {
        trail->textureMode = LineTexture::DistributePerSegment;
    }
}

}  // namespace

const ModelAssembly::CharacterCustomizationModelInGame& ModelAssembly::PartsOf(SceneObject& root,
                                                                               const CharacterCustomizationModelSO& model) {
    auto [place, isNew] = known.try_emplace(&model);
    CharacterCustomizationModelInGame& parts = place->second;
    if (!isNew) return parts;
    if (!model.GOName.empty()) parts.GO = root.FindDeep(model.GOName);
    for (const ObjectsRelation& relation : model.AlternativeGOs) {
        const bool isSingle = relation.KConditionRelation == ConditionRelation::Single;
        Alternative alternative;
        alternative.needsAll = relation.KConditionRelation == ConditionRelation::And;
        alternative.conditions = FindAll(root, isSingle ? std::vector{relation.ConditionName} : relation.ConditionNames);
        std::erase_if(alternative.conditions, [](const Ref<SceneObject>& object) { return !object; });
        if (!relation.GOName.empty()) alternative.object = root.FindDeep(relation.GOName);
        parts.AlternativeGO.push_back(std::move(alternative));
    }
    for (const RelatedModelSpecs& related : model.RelatedModelSpecsList)
        parts.RelatedGOs.emplace_back(root.FindDeep(related.RelatedGOName));
    parts.NeededGOs = FindAll(root, model.NeededObjects);
    parts.ExcludedGOs = FindAll(root, model.ExcludedObjects);
    parts.RuntimeMaterialSharingGOs = FindAll(root, model.RuntimeMaterialSharingGOs);
    return parts;
}

void ModelAssembly::EquipModel(SceneObject& root, const CharacterCustomizationModelSO& model) {
    const CharacterCustomizationModelInGame& parts = PartsOf(root, model);
    if (parts.GO) {
        parts.GO->SetActive(true);
        ApplyAppearances(*parts.GO, model.AppearancesList);
        ApplyModificationForTrailRenderer(*parts.GO, model);
    }
    Painter.Enable(model.BlitRulesList);
    for (size_t i = 0; i < parts.RelatedGOs.size(); i++)
        if (parts.RelatedGOs[i]) ApplyAppearances(*parts.RelatedGOs[i], model.RelatedModelSpecsList[i].AppearancesList);
}

void ModelAssembly::UnequipModel(SceneObject& root, const CharacterCustomizationModelSO& model) {
    const CharacterCustomizationModelInGame& parts = PartsOf(root, model);
    Painter.Disable(model.BlitRulesList);
    ForceCleanupItem(parts);
}

/// What others need, too, comes back when the parts are settled.
void ModelAssembly::ForceCleanupItem(const CharacterCustomizationModelInGame& parts) {
    Activate(parts.GO, false);
    for (const Alternative& alternative : parts.AlternativeGO) Activate(alternative.object, false);
    for (const Objects& way : parts.NeededGOs)
        for (const Ref<SceneObject>& object : way) {
            Activate(object, false);
            hidden.push_back(object);
        }
}

void ModelAssembly::ForceCleanupAllItems() {
    for (const auto& [model, parts] : known) ForceCleanupItem(parts);
}

void ModelAssembly::Forget() {
    ForceCleanupAllItems();
    known.clear();
    hidden.clear();
    Painter.Forget();
}

void ModelAssembly::ApplyAppearances(SceneObject& object, const std::vector<Appearance>& appearances) {
    if (appearances.empty()) return;
    Renderer* renderer = object.GetInChildren<Renderer>(true);
    if (!renderer) return;
    std::vector<int> changed;
    const size_t count = std::min(appearances.size(), renderer->SharedMaterials().size());
    for (size_t i = 0; i < count; i++) {
        const Appearance& appearance = appearances[i];
        const int index = static_cast<int>(i);
        if (appearance.Material) {
            renderer->SetSharedMaterial(appearance.Material, index);
            ReplacedMaterials++;
        }
        const std::shared_ptr<Material> own = renderer->OwnMaterial(index);
        if (!own) continue;
        if (!appearance.MainTexture.empty())
            own->SetTexture(own->HasProperty("_Texture") ? "_Texture" : "_MainTex", ItemTextures::Load(appearance.MainTexture));
        for (const ShaderTextureDefinition& texture : appearance.OtherTextures)
            own->SetTexture(texture.TextureName, ItemTextures::Load(texture.Texture));
        Tint(*own, appearance);
        if (appearance.Material || !appearance.MainTexture.empty() || !appearance.OtherTextures.empty()) changed.push_back(index);
    }
    if (MaterialSharer* sharer = renderer->Get<MaterialSharer>()) sharer->OnMaterialChanged();
    Painter.CheckBlitClashesWithModifiedMaterials(object.name, changed);
}

void ModelAssembly::CheckNeededAndExcludedGOs(SceneObject& root, const std::vector<const CharacterCustomizationModelSO*>& worn,
                                              const Fit& fit) {
    // What was hidden for the sake of others may show itself again.
    for (const CharacterCustomizationModelSO* model : worn) {
        const Ref<SceneObject>& main = PartsOf(root, *model).GO;
        if (main && std::find(hidden.begin(), hidden.end(), main) != hidden.end()) main->SetActive(true);
    }
    hidden.clear();
    for (const CharacterCustomizationModelSO* model : worn) {
        if (model->ExcludedObjects.empty()) continue;
        for (const Ref<SceneObject>& object : PartsOf(root, *model).ExcludedGOs[BestOf(model->ExcludedObjects, fit)]) {
            if (!object) continue;
            hidden.push_back(object);
            object->SetActive(false);
        }
    }
    // What somebody needs is seen, whoever excludes it.
    std::set<SceneObject*> shown;
    for (const CharacterCustomizationModelSO* model : worn) {
        if (model->NeededObjects.empty()) continue;
        const std::vector<Objects>& needed = PartsOf(root, *model).NeededGOs;
        const size_t best = BestOf(model->NeededObjects, fit);
        for (size_t i = 0; i < needed.size(); i++)
            for (const Ref<SceneObject>& object : needed[i])
                if (i != best && !shown.contains(object.Get())) Activate(object, false);
        for (const Ref<SceneObject>& object : needed[best]) {
            Activate(object, true);
            shown.insert(object.Get());
        }
    }
}

void ModelAssembly::CheckAlternativeGOToUse(SceneObject& root, const std::vector<const CharacterCustomizationModelSO*>& worn) {
    auto isSeen = [](const Ref<SceneObject>& object) { return object && object->IsActiveSelf(); };
    for (const CharacterCustomizationModelSO* model : worn) {
        std::set<SceneObject*> shown;
        for (const Alternative& alternative : PartsOf(root, *model).AlternativeGO) {
            if (!alternative.object) continue;
            const Objects& conditions = alternative.conditions;
            const bool holds = alternative.needsAll ? std::all_of(conditions.begin(), conditions.end(), isSeen)
                                                    : std::any_of(conditions.begin(), conditions.end(), isSeen);
            if (holds) {
                alternative.object->SetActive(true);
                ApplyAppearances(*alternative.object, model->AppearancesList);
                shown.insert(alternative.object.Get());
            } else if (!shown.contains(alternative.object.Get())) {
                alternative.object->SetActive(false);
            }
        }
    }
}

void ModelAssembly::CheckRuntimeMaterialSharingObjects(SceneObject& root, const std::vector<const CharacterCustomizationModelSO*>& worn) {
    for (const CharacterCustomizationModelSO* model : worn) {
        const CharacterCustomizationModelInGame& parts = PartsOf(root, *model);
        const Renderer* main = parts.GO ? parts.GO->Get<Renderer>() : nullptr;
        if (!main) continue;
        for (const Ref<SceneObject>& object : parts.RuntimeMaterialSharingGOs) {
            Renderer* renderer = object && object->IsActiveSelf() ? object->Get<Renderer>() : nullptr;
            if (!renderer) continue;
            const size_t count = std::min(main->SharedMaterials().size(), renderer->SharedMaterials().size());
            for (int i = 0; i < static_cast<int>(count); i++)
                if (const std::shared_ptr<Material> material = main->SharedMaterial(i)) renderer->SetSharedMaterial(material->Copy(), i);
        }
    }
}
