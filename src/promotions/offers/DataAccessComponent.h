#pragma once

#include <vector>

#include "engine/objects/Component.h"
#include "promotions/offers/DataAccess.h"
#include "promotions/offers/PromoSetComponent.h"

namespace Corvalen::PromoSystem {

/// Fills fields of a layout with what depends on the player. Each goes to the first component of the object that has such a field.
///
///     <DataAccessComponent TargetComponent="price"> <DataAccessDictionary>
///       <item PropertyName="transactionId" jsonSerializedData='{"MethodId": 10, "Entries": [...], "Value": "coins_small"}'/>
///     </DataAccessDictionary> </DataAccessComponent>
class DataAccessComponent final : public Component, public IReloadableComponent {
public:
    std::vector<DataAccess> DataAccessDictionary;
    Ref<SceneObject> TargetComponent;  // empty: the object itself

    void ReloadComponent() override;
    void OnWake() override;
    void OnEnable() override { ReloadComponent(); }

private:
    void Fill(std::string_view field, const Json& value);
};

}  // namespace Corvalen::PromoSystem
