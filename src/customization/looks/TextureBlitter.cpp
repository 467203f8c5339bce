#include "customization/looks/TextureBlitter.h"

#include <algorithm>

#include "engine/device/Device.h"

REGISTER(RenderTextureGenerator::RTGroup) {
    FIELDS(sizeModifier, defaultMaxSize, defaultMinSize, useMipMaps, wrapMode, filterMode, anisoLevel);
}
REGISTER(RenderTextureGenerator::RTPerfGroup) {
    FIELDS(groupName, groups);
}
REGISTER(RenderTextureGenerator) {
    FIELDS(RTPerfGroups);
}

namespace {

constexpr int littleMemory = 1000;  // MB

std::optional<Rect> InPixels(const std::optional<Rect>& part, const Texture& whole) {
    if (!part) return {};
    const auto width = static_cast<float>(whole.Width()), height = static_cast<float>(whole.Height());
    return Rect{part->x * width, part->y * height, part->width * width, part->height * height};
}

}  // namespace

void TextureBlitter::Blit(RenderTexture& target, const std::shared_ptr<Texture>& picture, const std::optional<Rect>& to,
                          const std::optional<Rect>& from, const std::shared_ptr<Material>& material, bool discardPreviousBlits) {
    if (discardPreviousBlits) target.Clear();
    target.Blit(picture, InPixels(to, target), InPixels(from, *picture), material);
}

void TextureBlitter::DiscardBlits(RenderTexture& target) {
    Blit(target, Texture::Load("clear"), {}, {}, nullptr, true);
}

int RenderTextureGenerator::RTGroup::SideFor(int size, int minSize, int maxSize) const {
    switch (sizeModifier) {
        case SizeModifier::FullSize: return size;
        case SizeModifier::FullSizeOrMax: return std::min(size, maxSize);
        case SizeModifier::HalfSize: return size / 2;
        case SizeModifier::HalfSizeOrMin: return std::max(size / 2, minSize);
        case SizeModifier::HalfHalfSize: return size / 4;
        case SizeModifier::HalfHalfSizeOrMin: return std::max(size / 4, minSize);
    }
    return size;
}

void RenderTextureGenerator::OnWake() {
    Manager::OnWake();
    perfLevel = Device::Facts().systemMemory < littleMemory ? 1 : 0;
}

std::shared_ptr<RenderTexture> RenderTextureGenerator::GenerateRenderTexture(int size, std::string_view group, int minSize,
                                                                             int maxSize) const {
    auto found = std::find_if(RTPerfGroups.begin(), RTPerfGroups.end(), [&](const RTPerfGroup& one) { return one.groupName == group; });
    if (found == RTPerfGroups.end() || found->groups.empty()) return RenderTexture::Create(std::max(size, 1), std::max(size, 1));
    const RTGroup& chosen = found->groups[std::min(static_cast<size_t>(std::max(perfLevel, 0)), found->groups.size() - 1)];
    const int side =
        std::max(chosen.SideFor(size, minSize < 0 ? chosen.defaultMinSize : minSize, maxSize < 0 ? chosen.defaultMaxSize : maxSize), 1);
    return RenderTexture::Create(side, side, {chosen.filterMode, chosen.wrapMode, chosen.useMipMaps, chosen.anisoLevel});
}
