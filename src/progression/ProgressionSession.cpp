#include "progression/ProgressionSession.h"

#include "progression/collections/GolfCollectionsManager.h"

void ProgressionSession::StartCollections(bool isNewUser) {
    if (GolfCollectionsManager* collections = GolfCollectionsManager::Instance()) collections->OnSessionStateReceived(isNewUser);
}
