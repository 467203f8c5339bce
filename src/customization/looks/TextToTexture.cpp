#include "customization/looks/TextToTexture.h"

#include "customization/looks/TextureBlitter.h"
#include "engine/canvas/RectPlace.h"
#include "engine/data/Utf8.h"

REGISTER(TextRenderPosition) {
    FIELDS(CameraSize, Offset, Anchor);
}
REGISTER(TextRenderDefinition) {
    FIELDS(font, bold, italic, enableRichText, lineSpacing, widthBound, fontSizes, maxNumberOfCharacters, color, showOutline, outlineSize,
           outlineColor, showOuterOutline, outerOutlineSize, outerOutlineColor);
}
REGISTER(TextToTexture) {
    FIELDS(renderCamera, textMesh, behind, innerOutline, outerOutline);
}

namespace {

void SetLetters(Text& text, const TextToTexture::Request& request) {
    const TextRenderDefinition& look = request.textDefinition;
    std::string marked = look.enableRichText ? request.text : Text::Literal(request.text);
    if (look.bold) marked = "<b>" + marked + "</b>";
    if (look.italic) marked = "<i>" + marked + "</i>";
    text.SetRichText(marked);
    text.SetFont(look.font);
    text.SetLineSpacing(look.lineSpacing);
    text.SetAlign(request.textPosition.Anchor);
    text.SetColor(look.color);
    // Letters shrink from the largest size until the text fits.
    if (!look.fontSizes.empty()) text.SetFontSize(static_cast<float>(look.fontSizes.back()));
    text.SetSmallestSize(1);
    RectPlace& place = RectPlace::Of(text.Object());
    place.SetWidth(look.widthBound);
    place.SetAnchoredPosition(request.textPosition.Offset);
}

/// It shrinks with the letters.
void SetOutline(Outline& outline, const Text& text, bool isShown, float size, const Color& color) {
    outline.SetWidth(isShown ? size * text.DrawnSize() / text.FontSize() : 0);
    outline.SetColor({color.r, color.g, color.b, isShown ? text.GetColor().a : 0});
}

}  // namespace

std::string TextToTexture::RenderText(Request request) {
    Expect(renderCamera && textMesh, "a text renderer lacks its camera or its text");
    const auto most = static_cast<size_t>(std::max(request.textDefinition.maxNumberOfCharacters, 0));
    request.text = std::string(Utf8::FirstUnits(request.text, most));
    if (request.baseTexture) TextureBlitter::Blit(*request.renderTexture, request.baseTexture, {}, {}, request.blitMaterial, true);
    requests.push_back(std::make_shared<const Request>(std::move(request)));
    if (!writing) writing = Start(Write());
    return requests.back()->text;
}

void TextToTexture::Forget(const RenderTexture& texture) {
    std::erase_if(requests, [&](const auto& request) { return request->renderTexture.get() == &texture; });
}

Routine TextToTexture::Write() {
    while (!requests.empty()) {
        const std::shared_ptr<const Request> request = requests.front();
        const std::shared_ptr<RenderTexture> film =
            RenderTexture::Create(request->renderTexture->Width(), request->renderTexture->Height());
        Arrange(*request);
        renderCamera->target = film;
        renderCamera->SetEnabled(true);
        co_await EndOfFrame();
        renderCamera->SetEnabled(false);
        renderCamera->target = nullptr;
        if (requests.empty() || requests.front() != request) continue;  // forgotten meanwhile
        request->renderTexture->Blit(film);
        requests.pop_front();
    }
}

void TextToTexture::Arrange(const Request& request) {
    const TextRenderDefinition& look = request.textDefinition;
    SetLetters(*textMesh, request);
    if (innerOutline) SetOutline(*innerOutline, *textMesh, look.showOutline, look.outlineSize, look.outlineColor);
    renderCamera->orthographicSize = request.textPosition.CameraSize;
    if (!behind) return;
    behind->Object().SetActive(look.showOuterOutline);
    SetLetters(*behind, request);
    if (outerOutline) SetOutline(*outerOutline, *behind, look.showOuterOutline, look.outerOutlineSize, look.outerOutlineColor);
}
