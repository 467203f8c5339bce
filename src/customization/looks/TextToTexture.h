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

    float widthBound = 400;                     // units; what is wider gets smaller letters
    std::vector<int> fontSizes = {34, 48, 56};  // the smallest comes first
    int maxNumberOfCharacters = DEFAULT_MAX_NUMBER_OF_CHARACTER;
    Color color = Color::white;
    bool showOutline = false;
    float outlineSize = 1;
    Color outlineColor = Color::black;
};

/// Writes on textures: a text on a canvas of its own, filmed for one frame for each request.
class TextToTexture final : public Manager<TextToTexture> {
public:
    Ref<Camera> renderCamera;  // switched off in between
    Ref<Text> textMesh;
    Ref<Outline> innerOutline;

    /// Over what the texture shows then, in the order of the requests. Gives the text as it will be written.
    std::string RenderText(std::shared_ptr<RenderTexture> texture, const std::string& text, const TextRenderPosition& position,
                           const TextRenderDefinition& definition);

private:
    struct Request {
        std::shared_ptr<RenderTexture> texture;
        std::string text;
        TextRenderPosition position;
        TextRenderDefinition definition;
    };
    void Arrange(const Request& request);
    Routine Write();

    std::deque<Request> requests;
    RoutineHandle writing;
};
