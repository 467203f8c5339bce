#include "promotions/offers/DataAccessComponent.h"

#include "engine/data/Log.h"
#include "engine/objects/SceneObject.h"
#include "promotions/offers/PromoManager.h"

using namespace Corvalen::PromoSystem;

REGISTER(DataAccessComponent) {
    FIELDS(DataAccessDictionary, TargetComponent);
}

void DataAccessComponent::OnWake() {
    for (DataAccess& access : DataAccessDictionary)
        access.Load([&](std::string_view mistake) { Log::Warning("{}: {}", ObjectName(), mistake); });
}

void DataAccessComponent::ReloadComponent() {
    PromoManager* engine = PromoManager::Instance();
    if (!engine) return;
    for (const DataAccess& access : DataAccessDictionary)
        if (const Json& value = engine->PlayerValues().Resolve(access.tree); !value.IsNull()) Fill(access.PropertyName, value);
}

void DataAccessComponent::Fill(std::string_view field, const Json& value) {
    const SceneObject& target = TargetComponent ? *TargetComponent : Object();
    for (Component* part : target.Components()) {
        if (part == this || !DataAccess::Write(value, field, *part)) continue;
        if (auto* reloadable = dynamic_cast<IReloadableComponent*>(part)) reloadable->ReloadComponent();
        return;
    }
    Log::Warning("{} has no field {} for what depends on the player", target.name, field);
}
