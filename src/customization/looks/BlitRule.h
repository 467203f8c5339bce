#pragma once

#include <memory>
#include <string>
#include <vector>

#include "customization/looks/TextToTexture.h"
#include "engine/math/Rect.h"
#include "engine/picture/Material.h"

/// Where a picture is painted: a texture of one material of an object, which belongs to this ball or club alone from then on.
struct BlitInstance {
    std::string GoName;
    int DestMaterialIdx = 0;
    std::string DestMaterialTextureName = "_MainTex";
    bool UseSpecificDestRect = false;
    Rect InstanceSpecificBlitRect;

    bool IsSameTarget(const BlitInstance& other) const {
        return GoName == other.GoName && DestMaterialIdx == other.DestMaterialIdx &&
               DestMaterialTextureName == other.DestMaterialTextureName;
    }
};

struct BlitCustomParameter {
    enum class Types { Color, Float, Int, Texture };

    std::string Name;  // a property of the material
    Types Type = Types::Color;
    Color MyColor;
    float MyFloat = 0;
    int MyInt = 0;
    std::string MyTexture;  // a PNG
};
VALUE_NAMES(BlitCustomParameter::Types, Color, Float, Int, Texture)

/// A picture that an item paints onto the ball or club while it is worn.
struct BlitRule {
    std::vector<BlitInstance> BlitInstances;
    std::shared_ptr<Material> BlitMaterial;             // painted through it; none: as the picture is
    std::string BlitTexture;                            // a PNG; none for a writing alone
    bool CustomRects = false;                           // otherwise the whole picture covers the whole target
    Rect DestRect{0, 0, 1, 1}, SourceRect{0, 0, 1, 1};  // parts of target and picture, from their upper left corners
    std::vector<BlitCustomParameter> CustomParameters;
    Color Tint = Color::white, Specular = Color::white;
    int BlitPriority = 0;  // the lowest first; 0 and less begin anew
    int RenderTextureMinSquare = 0;
    int RenderTextureGeneratorGroupId = 0;

    bool WriteText = false;    // one of the ball's or club's writings on top
    int WriteInstanceRef = 0;  // which
    TextRenderPosition TextPosition;
    TextRenderDefinition TextDefinition;
};
