#pragma once

#include <string>
#include <vector>

#include "engine/objects/Component.h"

namespace Corvalen::PromoSystem {

/// A part of an offer's layout that fills itself, and does so anew when something it shows was set.
class IReloadableComponent {
public:
    virtual ~IReloadableComponent() = default;
    virtual void ReloadComponent() = 0;
};

/// What one name of a set does to a part of the layout: "SetActive" shows or hides an object, any other method is one that a part which
/// can be reloaded has registered, such as SetBaseTag of a text.
struct SetNodeItemInformation {
    std::string SetName, MethodName;
    Ref<SceneObject> Target;
};

/// Lets several offers share one layout: each says by names what is different in it.
///
///     <PromoSetComponent><promoSetDictionary> <item SetName="ribbon" MethodName="SetActive" Target="ribbon"/>
///     </promoSetDictionary></PromoSetComponent> setsDataJsonString='{"ribbon": false}'
class PromoSetComponent final : public Component {
public:
    std::vector<SetNodeItemInformation> promoSetDictionary;

    void ProcessPromoSet(const std::string& setsData);
};

}  // namespace Corvalen::PromoSystem
