#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/objects/World.h"
#include "engine/picture/Image.h"
#include "engine/picture/Lighting.h"

class Camera;
class Figure;
class RenderTexture;

/// Each adds to those before: nothing but the shadows that projectors throw, those of the sun, and edges without steps.
enum class PictureDetail { Plain, Shadows, Smooth };

/// Draws the frames: all cameras in their order, then what lies over the screen. What would look the same again isn't drawn again.
///
/// Without a renderer everything keeps its answers and nothing is drawn; that is how tests of the game run. One call chooses another way:
///     Picture::DrawOffscreen(720, 1280);
class Picture final : public System {
public:
    static Picture& Current() { return World::Current().Get<Picture>(); }

    // The renderer: one for the process, whatever worlds come and go. False, with a line in the log, when there can be none here.
    static bool DrawOffscreen(int width, int height);
    static bool DrawOnWindow(void* nativeWindow, int width, int height);
    /// Draws no more frames until it is told again to draw, but keeps all that was made for them.
    static void Rest();
    static void DrawNothing();
    static bool IsDrawing();

    /// The size of the screen in pixels, with or without a renderer.
    static void SetSize(int width, int height);
    static int Width();
    static int Height();

    /// The most that is done for looks. A window begins with everything and leaves out what the machine is too slow for.
    static void SetDetail(PictureDetail most);

    /// The frame as it looks now. Empty without a renderer.
    static Image Capture();
    /// What one camera sees, as large as the screen and with nothing behind it but its own background.
    static Image Capture(Camera& camera);
    /// Writes a PNG; false when that fails.
    static bool Capture(const std::string& path);

    /// What was handed to the renderer for the last frame, before it leaves out what no camera sees.
    struct Cost {
        int objects = 0, drawCalls = 0, triangles = 0;
    };
    const Cost& LastCost() const { return cost; }

    Lighting lighting;

    void OnDrawing() override;

private:
    friend class Camera;
    void DrawNow(Camera& camera);
    static void Forget(Camera& camera);

    void AdaptDetail();
    /// Tells the renderer all that changed, and what these cameras look at.
    void Refresh(const std::vector<Camera*>& cameras);
    void RefreshLight();
    std::shared_ptr<Material> SmoothedCameras();
    void Count(const Figure& figure);
    void RefreshRenderers(const std::vector<Camera*>& cameras);
    Image DrawFrame(bool reads);
    Image DrawScreen(const std::vector<Camera*>& cameras, bool reads);
    bool IsStill(const std::vector<Camera*>& cameras);
    void DrawForSmoothing(const std::vector<Camera*>& cameras);

    Cost cost;
    std::shared_ptr<RenderTexture> unsmoothed;
    double lastDrawing = 0, lastPicture = 0, slowness = 0, quickness = 0, patience = 5;  // seconds
};
