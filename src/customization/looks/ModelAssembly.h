#pragma once

#include <functional>
#include <unordered_map>
#include <vector>

#include "customization/looks/CharacterCustomizationModelSO.h"
#include "customization/looks/ModelPainter.h"
#include "engine/objects/SceneObject.h"

class Renderer;

/// Puts the looks of worn items on one ball or club: shows the objects that they name, changes their materials, and settles what one item
/// hides and another one needs. Objects are only switched on and off, never made.
class ModelAssembly {
public:
    /// How well an alternative goes with everything that is worn.
    using Fit = std::function<int(const GOAlternatives&)>;

    ModelPainter Painter;

    void EquipModel(SceneObject& root, const CharacterCustomizationModelSO& model);
    void UnequipModel(SceneObject& root, const CharacterCustomizationModelSO& model);
    /// Everything that was ever put on is switched off.
    void ForceCleanupAllItems();
    /// The same, and the models themselves may go.
    void Forget();
    /// After changes, with all that is worn now, in its order.
    void CheckNeededAndExcludedGOs(SceneObject& root, const std::vector<const CharacterCustomizationModelSO*>& worn, const Fit& fit);
    void CheckAlternativeGOToUse(SceneObject& root, const std::vector<const CharacterCustomizationModelSO*>& worn);
    /// When everything is painted: other objects take over the main one's materials.
    void CheckRuntimeMaterialSharingObjects(SceneObject& root, const std::vector<const CharacterCustomizationModelSO*>& worn);

    /// Materials that were replaced by anybody, until somebody takes the count.
    static inline int ReplacedMaterials = 0;

private:
    using Objects = std::vector<Ref<SceneObject>>;
    struct Alternative {
        bool needsAll = false;
        Objects conditions;
        Ref<SceneObject> object;
    };
    /// The objects that a model names, empty where there is none.
    struct CharacterCustomizationModelInGame {
        Ref<SceneObject> GO;
        std::vector<Alternative> AlternativeGO;
        Objects RelatedGOs, RuntimeMaterialSharingGOs;
        std::vector<Objects> NeededGOs, ExcludedGOs;
    };

    const CharacterCustomizationModelInGame& PartsOf(SceneObject& root, const CharacterCustomizationModelSO& model);
    void ForceCleanupItem(const CharacterCustomizationModelInGame& parts);
    void ApplyAppearances(SceneObject& object, const std::vector<Appearance>& appearances);

    std::unordered_map<const CharacterCustomizationModelSO*, CharacterCustomizationModelInGame> known;
    Objects hidden;  // by what is worn
};
