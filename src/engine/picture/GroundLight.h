#pragma once

#include <future>
#include <memory>
#include <optional>
#include <string>

#include "engine/math/Vector.h"
#include "engine/objects/Component.h"
#include "engine/picture/Image.h"

class Mesh;

/// What of the light reaches a place: 0 to 1 of the sun, and of the open sky.
struct ReceivedLight {
    float sun = 1, sky = 1;
};

/// Knows the light that was found on the ground when the course was built, for all that moves there. Beside the course's MeshRenderer.
class GroundLight final : public Component {
public:
    std::string picture;  // the file that falls on the mesh: sun in red, sky in green

    /// On the ground below a place; nothing where there is none.
    static std::optional<ReceivedLight> Below(const Vector3& place);
    /// At a corner of one of the mesh's triangles, by its place among the indices.
    ReceivedLight AtCorner(uint32_t index) const;

    void OnWake() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    bool IsGround(uint32_t index) const;
    ReceivedLight At(Vector2 uv) const;
    std::optional<ReceivedLight> On(const Vector3& place) const;

    std::shared_ptr<const Mesh> mesh;
    std::shared_future<Image> pixels;
};
