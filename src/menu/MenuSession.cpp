#include "menu/MenuSession.h"

#include "menu/UIHeader.h"
#include "menu/UIPopupPriorityManager.h"
#include "menu/UIUserElement.h"
#include "ui/screens/UIManager.h"

void MenuSession::TakePopupReasons(const golf::session_state& state) {
    UIPopupPriorityManager::GetOrCreate(true)->OnSessionStateReceived(state);
}

void MenuSession::RefreshUser() {
    if (UIUserElement* player = World::Current().FindFirst<UIUserElement>()) player->SetupAvatarImg();
}

void MenuSession::UpdateCurrency() {
    if (UIManager::Instance->IsActiveInScene<UIHeader>()) UIManager::Instance->Get<UIHeader>()->UpdateCurrency();
}
