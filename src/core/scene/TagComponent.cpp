#include "core/scene/TagComponent.h"

#include "engine/objects/TypeInfo.h"

using Development::GolfTagComponent;

REGISTER(GolfTagComponent) {
    FIELDS(tagType, tagExtraData);
}
