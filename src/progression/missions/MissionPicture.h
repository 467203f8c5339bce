#pragma once

#include <string>

#include "engine/canvas/ImageView.h"

/// The picture of a mission, which comes in a pack. Until it's there something turns in its place.
class MissionPicture final : public Component {
public:
    Ref<ImageView> picture;
    Ref<SceneObject> loading;

    /// As the mission's configuration names it.
    void Show(const std::string& newIcon);

    void OnEnable() override;

private:
    void Refresh();
    void OnPictureLoaded(const std::string& loadedIcon, Sprite* sprite);

    std::string icon;
};
