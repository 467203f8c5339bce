#include "customization/CustomizationSession.h"

#include "customization/clubs/ClubsManager.h"
#include "customization/equipment/CustomizationDataHolder.h"

void CustomizationSession::TakeEquippedItems(const golf::session_state& /*state*/, bool isNewUser) {
    if (isNewUser) CustomizationDataHolder::OnUserChanged();
}

void CustomizationSession::InitializeClubs() {
    if (ClubsManager* clubs = ClubsManager::Instance()) clubs->initialize();
}

void CustomizationSession::TakePlayerData(const golf::session_state& state) { CustomizationDataHolder::ReadPlayerDataFromServer(state); }

void CustomizationSession::PreparePage() {}
