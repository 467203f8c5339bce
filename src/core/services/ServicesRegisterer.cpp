#include "core/services/ServicesRegisterer.h"

#include "core/services/ServiceProvider.h"
#include "engine/objects/TypeInfo.h"

namespace Corvalen::Core {

void ServiceImplementationsContainer::RegisterServices() {
    for (const Ref<Asset>& service : services)
        if (auto* implementation = dynamic_cast<IServiceImplementation*>(service.Get())) implementation->SetSelfAsImplementation();
}

void ServicesRegistererComponent::OnStart() {
    if (registerOnStart) RegisterServices();
}

}  // namespace Corvalen::Core

using Corvalen::Core::ServiceImplementationsContainer;
using Corvalen::Core::ServicesRegistererAsset;
using Corvalen::Core::ServicesRegistererComponent;

REGISTER(ServiceImplementationsContainer) {
    FIELDS(services);
}
REGISTER(ServicesRegistererAsset) {
    FIELDS(services);
}
REGISTER(ServicesRegistererComponent) {
    FIELDS(registerOnStart, services);
}
