#pragma once

#include <string>

#include "engine/objects/Component.h"

/// A player alone on one hole, with no login and no server: for those who make courses, and for tests and pictures of play.
class DrivingRange final : public Component {
public:
    /// By the name of its scene, such as "forest_practice". False for one that the configuration doesn't know.
    /// So many other balls repeat each shot, a little otherwise.
    bool Open(const std::string& hole, int copies = 0);
    /// A ball lies on the tee and may be hit.
    bool IsOpen() const { return isOpen; }

private:
    Routine TeeUp(int environment, int hole);
    void OnAllHolesLoaded(bool success);

    bool isOpen = false;
    int copies = 0;
};
