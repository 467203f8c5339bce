#pragma once

#include <string>
#include <vector>

#include "engine/objects/SceneObject.h"

/// Places in the layout of an offer that the game needs, whatever they are called there. "exit_button_container" is one for the popup's
/// button.
class GolfPromoVisualReferences final : public Component {
public:
    struct Reference {
        std::string key;
        Ref<SceneObject> value;
    };
    std::vector<Reference> references;

    /// Null when there is none of that name.
    SceneObject* GetReference(const std::string& key) const;
};
