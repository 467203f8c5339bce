#pragma once

#include <cstdint>
#include <vector>

#include "config/document/RecordTable.h"
#include "core/scene/Manager.h"

namespace ZOCollections {

/// Clubs and things for the ball that belong together.
struct CollectionsConfigData {
    uint32_t CollectionId = 0;
    std::vector<uint32_t> ItemsList;  // each once, in the order of the sheet
};

}  // namespace ZOCollections

/// Knows the collections that the configuration makes of the catalogue.
class GolfCollectionsManager final : public Manager<GolfCollectionsManager> {
public:
    const RecordTable<uint32_t, ZOCollections::CollectionsConfigData>& GetCollections() const { return *collections; }
    void SetupItemInCollectionsData(uint32_t itemId, uint32_t collectionId);

    void OnWake() override;

private:
    void TakeConfiguration();

    NotCloned<RecordTable<uint32_t, ZOCollections::CollectionsConfigData>> collections;
};
