#include "core/scene/TagComponent.h"

#include "engine/objects/TypeInfo.h"

using Development::GolfTagComponent;

REGISTER(GolfTagComponent) {
    Field("tagType", &GolfTagComponent::tagType);
    Field("tagExtraData", &GolfTagComponent::tagExtraData);
}
