#include "progression/collections/GolfCollectionsManager.h"

#include <algorithm>

#include "config/ConfigurationHandlers.h"
#include "config/ConfigurationManager.h"
#include "config/handlers/CustomizationDataHandler.h"

REGISTER(GolfCollectionsManager) {}

void GolfCollectionsManager::OnWake() {
    Manager::OnWake();
    if (ConfigurationManager* configuration = ConfigurationManager::Instance())
        configuration->ConfigurationFileProcessed.Add(this, &GolfCollectionsManager::TakeConfiguration);
    TakeConfiguration();
}

void GolfCollectionsManager::TakeConfiguration() {
    *collections = {};
    for (const CustomizationItemConfig& item : ConfigurationHandlers::Current().CustomizationConfigs->GetItems())
        if (item.CollectionId > 0) SetupItemInCollectionsData(static_cast<uint32_t>(item.ID), static_cast<uint32_t>(item.CollectionId));
}

void GolfCollectionsManager::SetupItemInCollectionsData(uint32_t itemId, uint32_t collectionId) {
    collections->AddUnique(collectionId, {collectionId, {}});
    std::vector<uint32_t>& items = collections->Find(collectionId)->ItemsList;
    if (std::ranges::find(items, itemId) == items.end()) items.push_back(itemId);
}
