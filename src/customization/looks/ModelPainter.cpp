#include "customization/looks/ModelPainter.h"

#include <algorithm>

#include "customization/looks/ItemTextures.h"
#include "customization/looks/MaterialSharer.h"
#include "customization/looks/TextureBlitter.h"
#include "engine/data/Utf8.h"
#include "engine/picture/MeshRenderer.h"
#include "engine/time/Clocks.h"

namespace {

constexpr double longestBurst = 0.011;  // seconds of painting in one go
constexpr float pauseAfterBurst = 0.166f;
constexpr int anisotropy = 2;  // of what is painted

void SetParameters(Material& material, const BlitRule& rule) {
    material.SetColor("_Color", rule.Tint);
    material.SetColor("_SpecularColor", rule.Specular);
    for (const BlitCustomParameter& parameter : rule.CustomParameters) {
        switch (parameter.Type) {
            case BlitCustomParameter::Types::Color: material.SetColor(parameter.Name, parameter.MyColor); break;
            case BlitCustomParameter::Types::Float: material.SetFloat(parameter.Name, parameter.MyFloat); break;
            case BlitCustomParameter::Types::Int: material.SetInt(parameter.Name, parameter.MyInt); break;
            case BlitCustomParameter::Types::Texture: material.SetTexture(parameter.Name, ItemTextures::Load(parameter.MyTexture)); break;
        }
    }
}

}  // namespace

void ModelPainter::MarkStale(const BlitInstance& target) {
    const bool isKnown = std::any_of(stale.begin(), stale.end(), [&](const BlitInstance& other) { return other.IsSameTarget(target); });
    if (!isKnown) stale.push_back(target);
}

void ModelPainter::Enable(const std::vector<BlitRule>& rules) {
    for (const BlitRule& rule : rules) {
        if (std::find(enabled.begin(), enabled.end(), &rule) != enabled.end()) continue;
        auto place = std::upper_bound(enabled.begin(), enabled.end(), &rule,
                                      [](const BlitRule* a, const BlitRule* b) { return a->BlitPriority < b->BlitPriority; });
        enabled.insert(place, &rule);
        for (const BlitInstance& target : rule.BlitInstances) MarkStale(target);
    }
}

void ModelPainter::Disable(const std::vector<BlitRule>& rules) {
    for (const BlitRule& rule : rules)
        if (std::erase(enabled, &rule))
            for (const BlitInstance& target : rule.BlitInstances) MarkStale(target);
}

void ModelPainter::Forget() {
    enabled.clear();
    stale.clear();
}

void ModelPainter::SetWritings(std::vector<std::string> texts) {
    writings = std::move(texts);
    for (const BlitRule* rule : enabled)
        if (rule->WriteText)
            for (const BlitInstance& target : rule->BlitInstances) MarkStale(target);
}

void ModelPainter::CheckBlitClashesWithModifiedMaterials(const std::string& object, const std::vector<int>& indexes) {
    for (const BlitRule* rule : enabled)
        for (const BlitInstance& target : rule->BlitInstances)
            if (target.GoName == object && std::find(indexes.begin(), indexes.end(), target.DestMaterialIdx) != indexes.end())
                MarkStale(target);
}

void ModelPainter::PaintAll(SceneObject& root) {
    for (const BlitInstance& target : stale) Paint(root, target);
    stale.clear();
    pause = 0;
}

bool ModelPainter::PaintSome(SceneObject& root, float frameDelta) {
    pause -= frameDelta;
    if (stale.empty() || pause > 0) return false;
    const double begin = RealTime::Now();
    double spent = 0;
    while (!stale.empty() && spent < longestBurst) {
        Paint(root, stale.front());
        stale.erase(stale.begin());
        spent = RealTime::Now() - begin;
    }
    pause = spent < longestBurst ? 0 : static_cast<float>(spent) + pauseAfterBurst;
    return stale.empty();
}

void ModelPainter::Paint(SceneObject& root, const BlitInstance& target) const {
    SceneObject* object = root.FindDeep(target.GoName);
    MeshRenderer* renderer = object ? object->Get<MeshRenderer>() : nullptr;
    std::shared_ptr<Material> material = renderer ? renderer->OwnMaterial(target.DestMaterialIdx) : nullptr;
    if (!material || !material->HasProperty(target.DestMaterialTextureName)) return;

    auto canvas = std::dynamic_pointer_cast<RenderTexture>(material->GetTexture(target.DestMaterialTextureName));
    if (canvas) {
        TextureBlitter::DiscardBlits(*canvas);
        if (TextToTexture* writer = TextToTexture::Instance()) writer->Forget(*canvas);
    }
    for (const BlitRule* rule : enabled) {
        auto place = std::find_if(rule->BlitInstances.begin(), rule->BlitInstances.end(),
                                  [&](const BlitInstance& own) { return own.IsSameTarget(target); });
        if (place == rule->BlitInstances.end()) continue;
        if (!canvas) {
            canvas = MakeCanvas(*rule);
            if (!canvas) continue;  // a writing alone needs something to stand on
            material->SetTexture(target.DestMaterialTextureName, canvas);
            if (MaterialSharer* sharer = renderer->Get<MaterialSharer>()) sharer->OnMaterialChanged();
        }
        Paint(canvas, *rule, *place);
    }
}

/// As large as the rule's picture, and repeated as that would be.
std::shared_ptr<RenderTexture> ModelPainter::MakeCanvas(const BlitRule& rule) const {
    const std::shared_ptr<Texture> picture = rule.BlitTexture.empty() ? nullptr : ItemTextures::Load(rule.BlitTexture);
    const RenderTextureGenerator* generator = RenderTextureGenerator::Instance();
    if (!picture || !generator) return nullptr;
    const bool isSmall = std::max(picture->Width(), picture->Height()) < rule.RenderTextureMinSquare;
    const int group = std::clamp(rule.RenderTextureGeneratorGroupId, 0, static_cast<int>(groups.size()) - 1);
    const std::shared_ptr<RenderTexture> canvas =
        generator->GenerateRenderTexture(isSmall ? rule.RenderTextureMinSquare : picture->Width(), groups[static_cast<size_t>(group)]);
    TextureOptions options = canvas->Options();
    options.wrap = picture->Options().wrap;
    options.anisotropy = anisotropy;
    canvas->SetOptions(options);
    return canvas;
}

void ModelPainter::Paint(const std::shared_ptr<RenderTexture>& canvas, const BlitRule& rule, const BlitInstance& target) const {
    if (const std::shared_ptr<Texture> picture = rule.BlitTexture.empty() ? nullptr : ItemTextures::Load(rule.BlitTexture)) {
        std::optional<Rect> to, from;
        if (rule.CustomRects) {
            to = target.UseSpecificDestRect ? target.InstanceSpecificBlitRect : rule.DestRect;
            from = rule.SourceRect;
        }
        // Drawing waits for the end of the frame, and the same rule may paint several balls with other values until then.
        const std::shared_ptr<Material> brush = rule.BlitMaterial ? rule.BlitMaterial->Copy() : nullptr;
        if (brush) SetParameters(*brush, rule);
        TextureBlitter::Blit(*canvas, picture, to, from, brush, rule.BlitPriority < 1);
    }
    const auto writing = static_cast<size_t>(rule.WriteInstanceRef);
    if (rule.WriteText && writing < writings.size() && TextToTexture::Instance())
        TextToTexture::Instance()->RenderText({canvas, Utf8::Upper(writings[writing]), rule.TextPosition, rule.TextDefinition, {}, {}});
}
