#include "customization/looks/ResourcesUnloaderManager.h"

#include "engine/device/Device.h"
#include "ui/screens/UIManager.h"

REGISTER(ResourcesUnloaderManager) {}

void ResourcesUnloaderManager::OnWake() {
    Manager::OnWake();
    Start(Check());
}

void ResourcesUnloaderManager::RequestUnloadUnusedAssets(float seconds) {
    unloadRequests++;
    delay += seconds;
}

void ResourcesUnloaderManager::RequestUnloadUnusedAssetsNow() {
    Unload();
}

Routine ResourcesUnloaderManager::Check() {
    while (!UIManager::Instance) co_await NextFrame();
    UIManager::Instance->Pages().PageChanged.Do(this, [this](UIObject*) { OnPageChanged(); });
    for (;;) {
        co_await NextFrame();
        while (delay > 0) co_await Seconds(std::exchange(delay, 0.0f));
        if (std::exchange(pageChanged, false) && unloadRequests > 0) Unload();
    }
}

void ResourcesUnloaderManager::Unload() {
    unloadRequests = 0;
    Device::LowMemory().Raise();
}
