#pragma once

#include <string>

#include "engine/canvas/Text.h"
#include "engine/objects/Asset.h"

/// A text widget and its key, for layouts that fill their texts themselves.
struct TextToTranslate : Part {
    Ref<Text> tfText;
    std::string translationId;
};
