#include "config/texts/TextToTranslate.h"

#include "engine/objects/TypeInfo.h"

REGISTER(TextToTranslate) {
    Field("tfText", &TextToTranslate::tfText);
    Field("translationId", &TextToTranslate::translationId);
}
