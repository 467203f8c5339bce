#pragma once

#include "engine/animation/ClipPlayer.h"
#include "engine/canvas/Button.h"
#include "engine/canvas/ImageView.h"
#include "engine/canvas/Text.h"

class Sprite;

/// The player's own badge: picture, name, level, and how far it is to the next one. A tap opens the profile.
class UIUserElement final : public Component {
public:
    Ref<Text> TfPlayerName, TfPlayerLevel;
    Ref<SceneObject> PlayerLevelGO;
    Ref<ImageView> ImgAvatar;
    Ref<ImageView> ExpFill;
    Ref<ClipPlayer> LevelAnim;

    void OnWake() override;
    void Initialize();
    void SetupAvatarImg();

    void Signal_OnBtUserRelease();

private:
    void ShowAvatar(Sprite* sprite);

    std::string avatarUrl;
};
