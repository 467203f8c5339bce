#pragma once

#include <vector>

#include "engine/objects/Asset.h"
#include "engine/objects/Component.h"

namespace Corvalen::Core {

class IServicesRegisterer {
public:
    virtual ~IServicesRegisterer() = default;
    virtual void RegisterServices() = 0;
};

/// Service implementations that designers chose. Registering lets each make itself the current one, in order; other assets are skipped.
class ServiceImplementationsContainer final : public IServicesRegisterer {
public:
    std::vector<Ref<Asset>> services;
    void RegisterServices() override;
};

class ServicesRegistererAsset final : public Asset, public IServicesRegisterer {
public:
    ServiceImplementationsContainer services;
    void RegisterServices() override { services.RegisterServices(); }
};

class ServicesRegistererComponent final : public Component, public IServicesRegisterer {
public:
    bool registerOnStart = false;
    ServiceImplementationsContainer services;
    void RegisterServices() override { services.RegisterServices(); }
    void OnStart() override;
};

}  // namespace Corvalen::Core
