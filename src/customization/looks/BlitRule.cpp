#include "customization/looks/BlitRule.h"

#include "engine/objects/TypeInfo.h"

REGISTER(BlitInstance) {
    Field("GoName", &BlitInstance::GoName);
    Field("DestMaterialIdx", &BlitInstance::DestMaterialIdx);
    Field("DestMaterialTextureName", &BlitInstance::DestMaterialTextureName);
    Field("UseSpecificDestRect", &BlitInstance::UseSpecificDestRect);
    Field("InstanceSpecificBlitRect", &BlitInstance::InstanceSpecificBlitRect);
}
REGISTER(BlitCustomParameter) {
    Field("Name", &BlitCustomParameter::Name);
    Field("Type", &BlitCustomParameter::Type);
    Field("MyColor", &BlitCustomParameter::MyColor);
    Field("MyFloat", &BlitCustomParameter::MyFloat);
    Field("MyInt", &BlitCustomParameter::MyInt);
    Field("MyTexture", &BlitCustomParameter::MyTexture);
}
REGISTER(BlitRule) {
    Field("BlitInstances", &BlitRule::BlitInstances);
    Field("BlitMaterial", &BlitRule::BlitMaterial);
    Field("BlitTexture", &BlitRule::BlitTexture);
    Field("CustomRects", &BlitRule::CustomRects);
    Field("DestRect", &BlitRule::DestRect);
    Field("SourceRect", &BlitRule::SourceRect);
    Field("CustomParameters", &BlitRule::CustomParameters);
    Field("Tint", &BlitRule::Tint);
    Field("Specular", &BlitRule::Specular);
    Field("BlitPriority", &BlitRule::BlitPriority);
    Field("RenderTextureMinSquare", &BlitRule::RenderTextureMinSquare);
    Field("RenderTextureGeneratorGroupId", &BlitRule::RenderTextureGeneratorGroupId);
    Field("WriteText", &BlitRule::WriteText);
    Field("WriteInstanceRef", &BlitRule::WriteInstanceRef);
    Field("TextPosition", &BlitRule::TextPosition);
    Field("TextDefinition", &BlitRule::TextDefinition);
}
