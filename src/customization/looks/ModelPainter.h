#pragma once

#include <map>
#include <string>
#include <vector>

#include "customization/looks/BlitRule.h"

class MeshRenderer;
class RenderTexture;
class SceneObject;

/// Paints the pictures of worn items onto one ball or club. Each target is a texture of its own; everything on it is painted anew, in the
/// order of the rules' priorities, when one of them comes or goes or the material under them is another one.
class ModelPainter {
public:
    std::vector<std::string> groups = {"Default"};  // of the RenderTextureGenerator, by the rules' numbers

    void Enable(const std::vector<BlitRule>& rules);
    void Disable(const std::vector<BlitRule>& rules);
    /// Nothing is enabled.
    void Forget();
    /// What rules write, by their numbers.
    void SetWritings(std::vector<std::string> texts);
    const std::vector<std::string>& Writings() const { return writings; }
    void CheckBlitClashesWithModifiedMaterials(const std::string& object, const std::vector<int>& indexes);

    bool IsPending() const { return !stale.empty(); }
    void PaintAll(SceneObject& root);
    /// Some milliseconds' worth, with pauses between; true when this was the last.
    bool PaintSome(SceneObject& root, float frameDelta);

private:
    void MarkStale(const BlitInstance& target);
    void Paint(SceneObject& root, const BlitInstance& target) const;
    /// Null for a rule without a picture.
    std::shared_ptr<RenderTexture> MakeCanvas(const BlitRule& rule) const;
    void Paint(const std::shared_ptr<RenderTexture>& canvas, const BlitRule& rule, const BlitInstance& target) const;

    std::vector<const BlitRule*> enabled;
    std::vector<BlitInstance> stale;
    std::vector<std::string> writings;
    float pause = 0;  // seconds
};
