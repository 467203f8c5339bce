#include "content/downloads/ZOAssetBundlesManager.h"

#include "config/ConfigurationManager.h"
#include "core/platform/DeviceUtils.h"
#include "engine/device/Device.h"
#include "engine/objects/TypeInfo.h"

REGISTER(ZOAssetBundlesManager) {
    Field("identifierName", &ZOAssetBundlesManager::identifierName);
    Field("ImportanceLevel", &ZOAssetBundlesManager::ImportanceLevel);
}

void ZOAssetBundlesManager::OnWake() {
    Device::LowMemory().Once(this, &ZOAssetBundlesManager::ApplicationOnLowMemory);
}

void ZOAssetBundlesManager::Begin() {
    const ConfigurationManager* configuration = ConfigurationManager::Instance();
    if (configuration && Category().empty())
        Initialize(configuration->GetAssetBundlePath() + AssetBundleUtility::GetBundleManagerSuffix(identifierName));
}

void ZOAssetBundlesManager::OnFrame() {
    if (!pause) Work();
}

void ZOAssetBundlesManager::OnDestroy() {
    Device::LowMemory().RemoveAll(this);
    Destroy();
}
