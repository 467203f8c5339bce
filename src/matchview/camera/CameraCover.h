#pragma once

#include <memory>
#include <vector>

#include "engine/picture/Material.h"
#include "engine/picture/MeshRenderer.h"

/// Scenery that becomes see-through while it stands between the camera and the ball. On the layer "SeeThrough", with a collider; a box
/// takes the size of what is seen.
class CameraCoverObject final : public Component {
public:
    bool changeMaterial = true;                                  // solid materials can't fade
    std::vector<Ref<MeshRenderer>> Renderers;                    // those on its object if none are named
    std::vector<std::shared_ptr<Material>> TransparentMaterial;  // one for each renderer; the last one does for those that are left
    bool LerpTransparentFade = true;
    std::string LerpFieldName = "_Color";  // the colour that fades
    float MinAlpha = 0.3f, MaxAlpha = 1, FadeSpeed = 1.2f;
    bool IsCovering = false;
    bool IsAroundCamera = false;  // then nothing of it is left to see

    void OnTargetBeeinCovered() { Fade(IsAroundCamera ? 0 : MinAlpha); }
    void OnTargetBeeinView() { Fade(MaxAlpha); }

    void OnWake() override;
    void OnStart() override;
    void OnFrame() override;
    void OnDisable() override;

private:
    void Fade(float goal);
    void TakeOriginals();

    std::vector<std::shared_ptr<Material>> originalMaterials;
    float alpha = 1, goalAlpha = 1;
    bool hasCoverredSet = false;  // shows its transparent materials
};

/// On the camera of the match: finds in every frame what hides the ball.
class CameraCoverCheck final : public Component {
public:
    void ForceTransparent(CameraCoverObject& object, bool isTransparent);
    void ForceTransparentDelayed(CameraCoverObject& object, bool isTransparent, float delay);

    void OnFrame() override;

private:
    void FindCovers(const Vector3& ball);
    void Found(const class Collider& collider, bool isAroundCamera);
    Routine ForceLater(Ref<CameraCoverObject> object, bool isTransparent, float delay);

    std::vector<Ref<CameraCoverObject>> objectToSetTransparent;
};
