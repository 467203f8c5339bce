#include "menu/Menu.h"

#include "config/player/PlayerData.h"
#include "engine/objects/TypeInfo.h"
#include "menu/MenuElement.h"
#include "menu/RoomsAbove.h"
#include "ui/popups/UIExtraPopup.h"
#include "ui/screens/UIManager.h"

namespace Menu {

UIObject* Open(std::string_view screenClass) {
    if (Types::Find(screenClass)) return UIManager::Instance->Show(screenClass);
    UIManager::Instance->Show<UIComingSoonPopup>();
    return nullptr;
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
