#include "menu/Menu.h"

#include "config/player/PlayerData.h"
#include "engine/objects/TypeInfo.h"
#include "menu/MenuElement.h"
#include "menu/UIFooter.h"
#include "menu/UIHeader.h"
#include "menu/doors/Facebook.h"
#include "menu/doors/FriendRooms.h"
#include "presentation/stage/Elements3D.h"
#include "ui/popups/UIExtraPopup.h"
#include "ui/screens/UIManager.h"

namespace Menu {

bool Has(std::string_view screenClass) {
    return Types::Find(screenClass) != nullptr;
}

UIObject* Open(std::string_view screenClass) {
    if (Has(screenClass)) return UIManager::Instance->Show(screenClass);
    UIManager::Instance->Get<UIComingSoonPopup>()->Announce(screenClass);
    UIManager::Instance->Show<UIComingSoonPopup>();
    return nullptr;
}

void OpenProfile(const std::string& userId) {
    if (userId.empty()) return;
    if (UIObject* profile = Open("UIUserProfilePopup")) profile->Call("ShowUser", userId);
}

void FramePage(const std::string& title) {
    UIManager& screens = *UIManager::Instance;
    screens.HideAll<UISharedBackground>();
    if (Elements3D* stage = Elements3D::Instance()) stage->OnGameMenuEnter(false);
    screens.Hide<UIFooter>();
    UIHeader& header = *screens.Show<UIHeader>();
    header.SetupLayout(UIHeader::Layout::ShowPageName);
    header.SetPageDescriptionText(title);
}

void UnframePage() {
    if (Elements3D* stage = Elements3D::Instance()) stage->OnMenuExit();
}

void SetupElements(const SceneObject& screen, MenuMoment moment) {
    for (MenuElement* element : screen.GetAllInChildren<MenuElement>(true)) element->Setup(moment);
}

bool IsHeldInRoom() {
    IFriendRooms* rooms = RoomAbove<IFriendRooms>();
    return rooms && rooms->IsHostAndWaitingForMatch();
}

bool IsSignedInWithFacebook() {
    PlayerData* player = PlayerData::Instance();
    return player && player->LoginData.realm == golf::create_session::facebook;
}

bool MayMeetFriends() {
    constexpr const char* permission = "user_friends";
    if (!IsSignedInWithFacebook()) {
        Open("UIFacebookInviteLoginPopup");
        return false;
    }
    IFacebook* facebook = RoomAbove<IFacebook>();
    if (!facebook || facebook->CheckPermission(permission)) return true;
    facebook->RequestPermission(permission);
    return false;
}

}  // namespace Menu
