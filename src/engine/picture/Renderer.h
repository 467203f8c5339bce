#pragma once

#include <memory>
#include <span>
#include <vector>

#include "engine/objects/Component.h"
#include "engine/picture/Material.h"

class Camera;
class Figure;

/// Whatever is seen in the world. Not seen while it is switched off.
class Renderer : public Component {
public:
    /// Among things that blend, a higher one is drawn over a lower one; within 0 the nearer lies on top.
    int sortingOrder = 0;
    bool castShadows = true, receiveShadows = true;

    // Materials, in the order of the parts of what is shown
    /// The very objects, which others may show as well.
    const std::vector<std::shared_ptr<Material>>& SharedMaterials() const { return materials; }
    void SetSharedMaterials(std::vector<std::shared_ptr<Material>> shared);
    /// Null when there is none of this number.
    std::shared_ptr<Material> SharedMaterial(int index = 0) const;
    void SetSharedMaterial(std::shared_ptr<Material> shared, int index = 0);
    /// This renderer's own: the shared one is replaced by a copy when it is first asked for. Null when there is none of this number.
    std::shared_ptr<Material> OwnMaterial(int index = 0);
    std::vector<std::shared_ptr<Material>> OwnMaterials();

    void OnEnable() override;
    void OnDisable() override;

protected:
    Renderer();
    Renderer(const Renderer& other);
    ~Renderer() override;

    /// Hands over what it looks like now. Before every frame in which a camera sees its layer, never without a renderer.
    virtual void Show(Figure& figure, const Camera& eye) = 0;
    /// What it had handed over is lost.
    virtual void ShowAnew() {}

    std::vector<std::shared_ptr<Material>> materials;
    uint32_t materialsVersion = 1;  // changes with the list

private:
    friend class Picture;
    std::vector<bool> isOwn;
    std::unique_ptr<Figure> figure;
};
