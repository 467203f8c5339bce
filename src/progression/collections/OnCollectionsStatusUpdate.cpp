#include "progression/collections/OnCollectionsStatusUpdate.h"

#include "progression/collections/GolfCollectionsManager.h"
#include "protocol/Collections.h"
#include "protocol/Message.h"

CALLBACK_HANDLER(OnCollectionsStatusUpdate)

OnCollectionsStatusUpdate::OnCollectionsStatusUpdate() {
    RegisterEvent<golf::req::collections_update_rank_response>(&OnCollectionsStatusUpdate::Receive);
}

void OnCollectionsStatusUpdate::Receive(const golf::collections_update_rank_response& told) {
    if (GolfCollectionsManager* collections = GolfCollectionsManager::Instance()) collections->ReceiveCollectionUpdateResponse(told);
}
