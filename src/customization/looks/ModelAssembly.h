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

    void Put(SceneObject& root, const CharacterCustomizationModelSO& model);
    void TakeOff(SceneObject& root, const CharacterCustomizationModelSO& model);
    /// Everything that was ever put on is switched off.
    void HideAll();
    /// The same, and the models themselves may go.
    void Forget();
    /// After changes, with all that is worn now, in its order.
    void SettleNeededAndExcluded(SceneObject& root, const std::vector<const CharacterCustomizationModelSO*>& worn, const Fit& fit);
    void SettleAlternatives(SceneObject& root, const std::vector<const CharacterCustomizationModelSO*>& worn);
    /// When everything is painted: other objects take over the main one's materials.
    void ShareMaterials(SceneObject& root, const std::vector<const CharacterCustomizationModelSO*>& worn);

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
    struct Parts {
        Ref<SceneObject> main;
        std::vector<Alternative> alternatives;
        Objects related, sharing;
        std::vector<Objects> needed, excluded;
    };

    const Parts& PartsOf(SceneObject& root, const CharacterCustomizationModelSO& model);
    void Hide(const Parts& parts);
    void ApplyAppearances(SceneObject& object, const std::vector<Appearance>& appearances);

    std::unordered_map<const CharacterCustomizationModelSO*, Parts> known;
    Objects hidden;  // by what is worn
};
