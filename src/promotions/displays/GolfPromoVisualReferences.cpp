#include "promotions/displays/GolfPromoVisualReferences.h"

#include <algorithm>

#include "engine/objects/TypeInfo.h"

using Reference = GolfPromoVisualReferences::Reference;

REGISTER(Reference) {
    FIELDS(key, value);
}
REGISTER(GolfPromoVisualReferences) {
    FIELDS(references);
}

SceneObject* GolfPromoVisualReferences::GetReference(const std::string& key) const {
    const auto found = std::ranges::find(references, key, &Reference::key);
    return found == references.end() ? nullptr : found->value.Get();
}
