#include "promotions/offers/PromoSetComponent.h"

#include "engine/data/Json.h"
#include "engine/data/Log.h"
#include "engine/objects/SceneObject.h"
#include "engine/objects/TypeInfo.h"

using namespace Corvalen::PromoSystem;

REGISTER(SetNodeItemInformation) {
    FIELDS(SetName, MethodName, Target);
}
REGISTER(PromoSetComponent) {
    FIELDS(promoSetDictionary);
}

static void Apply(const SetNodeItemInformation& item, const Json& value) {
    if (!item.Target) return;
    if (item.MethodName == "SetActive" && value.GetKind() == Json::Kind::Switch) return item.Target->SetActive(value.AsSwitch());
    for (Component* part : item.Target->Components())
        if (auto* reloadable = dynamic_cast<IReloadableComponent*>(part); reloadable && part->Call(item.MethodName, value.AsText()))
            return reloadable->ReloadComponent();
    Log::Warning("The set {} of an offer can't do {} with {} to {}", item.SetName, item.MethodName, value.Write(), item.Target->name);
}

void PromoSetComponent::ProcessPromoSet(const std::string& setsData) {
    if (setsData.empty()) return;
    std::string fault;
    const std::optional<Json> sets = Json::Parse(setsData, &fault);
    if (!sets) return Log::Warning("an offer's sets can't be read: {}", fault);
    for (const Json::Member& set : sets->Members())
        for (const SetNodeItemInformation& item : promoSetDictionary)
            if (item.SetName == set.name) Apply(item, set.value);
}
