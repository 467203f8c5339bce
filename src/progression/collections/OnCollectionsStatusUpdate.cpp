#include "progression/collections/OnCollectionsStatusUpdate.h"

#include "progression/collections/GolfCollectionsManager.h"
#include "protocol/Collections.h"

CALLBACK_HANDLER(OnCollectionsStatusUpdate)

OnCollectionsStatusUpdate::OnCollectionsStatusUpdate() {
    RegisterEvent(golf::req::collections_update_rank_response, &OnCollectionsStatusUpdate::Receive);
}

void OnCollectionsStatusUpdate::Receive(const golf::req& message) {
    if (GolfCollectionsManager* collections = GolfCollectionsManager::Instance())
        collections->ReceiveCollectionUpdateResponse(message.collections_update_rank_response_data.OrDefault());
}
