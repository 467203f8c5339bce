#pragma once

#include <vector>

#include "engine/objects/Ref.h"

class SceneObject;

/// Parts of a layout that are drawn anew for each language, because they are more than texts.
namespace LanguageContents {

/// Of objects named "en", "pt" or "pt-br" those of the player's language show.
void Show(const std::vector<Ref<SceneObject>>& contents);

}  // namespace LanguageContents
