#pragma once

#include <deque>
#include <memory>
#include <string>
#include <vector>

#include "core/scene/Manager.h"
#include "engine/canvas/Effects.h"
#include "engine/canvas/Text.h"
#include "engine/picture/Camera.h"

/// Where a writing stands on its texture.
struct TextRenderPosition {
    float CameraSize = 1;  // half the height of the texture in the units of the text: a smaller one makes larger letters
    Vector2 Offset;
    TextAlign Anchor = TextAlign::Center;
};
/// How a writing looks.
struct TextRenderDefinition {
    static constexpr int DEFAULT_MAX_NUMBER_OF_CHARACTER = 18;

    std::string font = "title";  // as texts on a canvas name it
    bool bold = false, italic = false;
    bool enableRichText = false;  // otherwise its characters are shown as they are
    float lineSpacing = 1;
    float widthBound = 400;                     // units; what is wider gets smaller letters
    std::vector<int> fontSizes = {34, 48, 56};  // the smallest comes first
    int maxNumberOfCharacters = DEFAULT_MAX_NUMBER_OF_CHARACTER;
    Color color = Color::white;
    // Around the letters, at the greatest of their sizes; the outer one lies behind the inner one, both as clear as the letters
    bool showOutline = false, showOuterOutline = false;
    float outlineSize = 1, outerOutlineSize = 1;
    Color outlineColor = Color::black, outerOutlineColor = Color::black;
};

/// Writes on textures: a text on a canvas of its own, filmed for one frame for each request.
class TextToTexture final : public Manager<TextToTexture> {
public:
    struct Request {
        std::shared_ptr<RenderTexture> renderTexture;
        std::string text;
        TextRenderPosition textPosition;
        TextRenderDefinition textDefinition;
        // Begins with this picture; without one, it is written over what the texture shows then.
        std::shared_ptr<Texture> baseTexture;
        std::shared_ptr<Material> blitMaterial;
    };

    Ref<Camera> renderCamera;                 // switched off in between
    Ref<Text> textMesh, behind;               // the letters, and the same letters below them
    Ref<Outline> innerOutline, outerOutline;  // one of each

    /// One after the other. Gives the text as it will be written.
    std::string RenderText(Request request);
    /// The texture is painted anew: what waits for it is no longer wanted.
    void Forget(const RenderTexture& texture);

private:
    void Arrange(const Request& request);
    Routine Write();

    std::deque<std::shared_ptr<const Request>> requests;
    RoutineHandle writing;
};
