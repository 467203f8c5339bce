#include "config/texts/TextToTranslate.h"

#include "engine/objects/TypeInfo.h"

REGISTER(TextToTranslate) {
    FIELDS(tfText, translationId);
}
