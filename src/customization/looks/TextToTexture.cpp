#include "customization/looks/TextToTexture.h"

#include "engine/canvas/RectPlace.h"
#include "engine/data/Utf8.h"
#include "engine/picture/RenderTexture.h"

REGISTER(TextRenderPosition) {
    Field("CameraSize", &TextRenderPosition::CameraSize);
    Field("Offset", &TextRenderPosition::Offset);
    Field("Anchor", &TextRenderPosition::Anchor);
}
REGISTER(TextRenderDefinition) {
    Field("widthBound", &TextRenderDefinition::widthBound);
    Field("fontSizes", &TextRenderDefinition::fontSizes);
    Field("maxNumberOfCharacters", &TextRenderDefinition::maxNumberOfCharacters);
    Field("color", &TextRenderDefinition::color);
    Field("showOutline", &TextRenderDefinition::showOutline);
    Field("outlineSize", &TextRenderDefinition::outlineSize);
    Field("outlineColor", &TextRenderDefinition::outlineColor);
}
REGISTER(TextToTexture) {
    Field("renderCamera", &TextToTexture::renderCamera);
    Field("textMesh", &TextToTexture::textMesh);
    Field("innerOutline", &TextToTexture::innerOutline);
}

std::string TextToTexture::RenderText(std::shared_ptr<RenderTexture> texture, const std::string& text, const TextRenderPosition& position,
                                      const TextRenderDefinition& definition) {
    Expect(renderCamera && textMesh, "a text renderer lacks its camera or its text");
    const std::string written(Utf8::FirstUnits(text, static_cast<size_t>(std::max(definition.maxNumberOfCharacters, 0))));
    requests.push_back({std::move(texture), written, position, definition});
    if (!writing) writing = Start(Write());
    return written;
}

Routine TextToTexture::Write() {
    while (!requests.empty()) {
        const std::shared_ptr<RenderTexture> texture = requests.front().texture;
        Arrange(requests.front());
        requests.pop_front();
        renderCamera->target = RenderTexture::Create(texture->Width(), texture->Height());
        renderCamera->SetEnabled(true);
        co_await EndOfFrame();
        renderCamera->SetEnabled(false);
        texture->Blit(renderCamera->target);
        renderCamera->target = nullptr;
    }
}

void TextToTexture::Arrange(const Request& request) {
    const TextRenderDefinition& look = request.definition;
    textMesh->SetText(request.text);
    textMesh->SetAlign(request.position.Anchor);
    textMesh->SetColor(look.color);
    // Letters shrink from the largest size until the text fits.
    if (!look.fontSizes.empty()) textMesh->SetFontSize(static_cast<float>(look.fontSizes.back()));
    textMesh->SetSmallestSize(1);
    RectPlace& place = RectPlace::Of(textMesh->Object());
    place.SetWidth(look.widthBound);
    place.SetAnchoredPosition(request.position.Offset);
    if (innerOutline) {
        innerOutline->SetWidth(look.showOutline ? look.outlineSize : 0);
        innerOutline->SetColor(look.outlineColor);
    }
    renderCamera->orthographicSize = request.position.CameraSize;
}
