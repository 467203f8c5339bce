#pragma once

#include <memory>
#include <vector>

#include "engine/math/Color.h"
#include "engine/math/Matrix4.h"
#include "engine/math/Rect.h"

class Camera;
class Figure;
class Gpu;
class Material;
class RenderTexture;
struct Image;

/// Whose picture is drawn, from where, onto what. For this folder alone.
struct Eye {
    const void* owner = nullptr;
    Matrix4 place, projection;
    float nearest = 0.1f, farthest = 1000;
    Rect pixels;          // y upwards
    uint64_t layers = 0;  // one bit for each
    bool shadows = false;
    std::shared_ptr<Material> replacement;  // for all that is solid
    bool operator==(const Eye&) const = default;
};

/// What the cameras see: keeps a scene of the renderer for each, and draws them.
class Views {
public:
    explicit Views(Gpu& gpu);
    ~Views();

    /// Puts it into the scenes of all who see its layer.
    void Place(Figure& figure);
    void Remove(Figure& figure);
    void Forget(const void* owner);
    /// The things to draw are told anew for every frame.
    void BeginFrame();

    /// What these layers show looks different from now on.
    void Changed(uint64_t layers = ~uint64_t{0});
    /// Whether this eye would draw another picture than it did last.
    bool SeesChange(const void* owner) const;

    /// The sun that casts shadows; none when the direction is zero.
    void SetShadowLight(const Vector3& direction);

    struct Background {
        enum Kind { Keep, Fill, Painted } kind = Keep;
        Color color;
        std::shared_ptr<Material> paint;
        bool operator==(const Background&) const = default;
    };
    /// Makes ready what the eye sees; before the frame begins.
    void Prepare(const Eye& eye, const Background& background);
    void Draw(const Eye& eye);                         // onto the screen, within a frame
    void Draw(const Eye& eye, RenderTexture& target);  // between frames
    /// The same for a texture that nothing but the next frame of the screen shows.
    void DrawAhead(const Eye& eye, RenderTexture& target);

    /// One thing, drawn into a texture at once.
    void DrawAlone(Figure& figure, const Eye& eye, RenderTexture& target);
    void Clear(RenderTexture& target);
    /// Waits for the pixels of a texture; or, when it is null, of the screen, and ends the frame with that.
    Image Read(RenderTexture* target, int width, int height);

private:
    struct Seen;
    struct State;
    Seen& Of(const Eye& eye);
    void Arrange(const Eye& eye);
    void Clip(Figure& figure, const Eye& eye);
    void Replace(const Seen& seen, const Material& look);
    void RestoreLooks(const Seen& seen);
    void Render(const Eye& eye, RenderTexture* target);

    Gpu& gpu;
    std::unique_ptr<State> state;
};
