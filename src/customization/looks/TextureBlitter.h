#pragma once

#include <memory>
#include <optional>

#include "core/scene/Manager.h"
#include "engine/picture/RenderTexture.h"

/// Draws pictures into textures. Rectangles are parts of a whole, from its upper left corner.
class TextureBlitter {
public:
    static void Blit(RenderTexture& target, const std::shared_ptr<Texture>& picture, const std::optional<Rect>& to,
                     const std::optional<Rect>& from, const std::shared_ptr<Material>& material, bool discardPreviousBlits);
    /// Transparent at once, whether anything is drawn afterwards or not.
    static void DiscardBlits(RenderTexture& target);
};

/// Makes the textures that are painted for one ball or club, smaller ones on small devices.
class RenderTextureGenerator final : public Manager<RenderTextureGenerator> {
public:
    enum class SizeModifier { FullSize, FullSizeOrMax, HalfSize, HalfSizeOrMin, HalfHalfSize, HalfHalfSizeOrMin };

    struct RTGroup {
        SizeModifier sizeModifier = SizeModifier::FullSize;
        int defaultMaxSize = 512, defaultMinSize = 64;
        bool useMipMaps = true;
        TextureWrap wrapMode = TextureWrap::Clamp;
        TextureFilter filterMode = TextureFilter::Trilinear;
        int anisoLevel = 1;

        int SideFor(int size, int minSize, int maxSize) const;
    };
    /// The settings of one kind of texture: the first for usual devices, the next for those with little memory.
    struct RTPerfGroup {
        std::string groupName;
        std::vector<RTGroup> groups;
    };
    std::vector<RTPerfGroup> RTPerfGroups;

    /// Square. A minimum or maximum below 0 is the group's own; a group that isn't there gives a plain texture.
    std::shared_ptr<RenderTexture> GenerateRenderTexture(int size, std::string_view group, int minSize = -1, int maxSize = -1) const;
    void SetPerfLevel(int level) { perfLevel = level; }

    void OnWake() override;

private:
    int perfLevel = 0;
};
VALUE_NAMES(RenderTextureGenerator::SizeModifier, FullSize, FullSizeOrMax, HalfSize, HalfSizeOrMin, HalfHalfSize, HalfHalfSizeOrMin)
VALUE_NAMES(TextureWrap, Clamp, Repeat, Mirror)
VALUE_NAMES(TextureFilter, Point, Bilinear, Trilinear)
