#include "customization/CustomizationSession.h"

#include "customization/clubs/ClubsManager.h"
#include "customization/equipment/CustomizationDataHolder.h"
#include "customization/screens/UICustomizationTabsPage.h"
#include "ui/screens/UIManager.h"

void CustomizationSession::ForgetWhatWasTold() {
    CustomizationDataHolder::OnUserChanged();
}

void CustomizationSession::InitializeClubs() {
    if (ClubsManager* clubs = ClubsManager::Instance()) clubs->initialize();
}

void CustomizationSession::TakePlayerData(const golf::session_state& state) {
    CustomizationDataHolder::ReadPlayerDataFromServer(state);
}

void CustomizationSession::PreparePage() {
    if (!UICustomizationTabsPage::FirstShow || !UIManager::Instance || !ClubsManager::Instance()) return;
    UIManager::Instance->Get<UICustomizationTabsPage>()->Prepare();
}
