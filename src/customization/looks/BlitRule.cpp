#include "customization/looks/BlitRule.h"

#include "engine/objects/TypeInfo.h"

REGISTER(BlitInstance) {
    FIELDS(GoName, DestMaterialIdx, DestMaterialTextureName, UseSpecificDestRect, InstanceSpecificBlitRect);
}
REGISTER(BlitCustomParameter) {
    FIELDS(Name, Type, MyColor, MyFloat, MyInt, MyTexture);
}
REGISTER(BlitRule) {
    FIELDS(BlitInstances, BlitMaterial, BlitTexture, CustomRects, DestRect, SourceRect, CustomParameters, Tint, Specular, BlitPriority,
           RenderTextureMinSquare, RenderTextureGeneratorGroupId, WriteText, WriteInstanceRef, TextPosition, TextDefinition);
}
