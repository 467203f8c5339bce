#include "gameplay/ball/PlayerUiObject.h"

#include "core/text/Translation.h"
#include "engine/objects/TypeInfo.h"
#include "gameplay/ball/GolfPlayer.h"

REGISTER(PlayerUiObject) {
    FIELDS(nameHandler, distanceHandler, nameText, distanceText);
}

void PlayerUiObject::OnWake() {
    player = GetInParents<GolfPlayer>(true);
}

void PlayerUiObject::OnStart() {
    nameHandler->SetActive(!player->IsPlayer());
    distanceHandler->SetActive(false);
    if (!player->IsPlayer()) SetName(player->PlayerDisplayName());
}

void PlayerUiObject::SetName(const std::string& name) {
    nameText->SetText(name);
}

void PlayerUiObject::EnableDistanceText(bool show, double distance) {
    distanceHandler->SetActive(show);
    if (player->IsPlayer()) nameHandler->SetActive(show);
    if (!show) return;
    distanceText->SetText(GolfPlayer::GetFlagDistanceYardStr(distance < 0 ? player->GetFlagDistance() : distance));
    if (player->IsPlayer()) SetName(Translation::Text("yards_from_flag"));
}
