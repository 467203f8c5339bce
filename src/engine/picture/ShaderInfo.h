#pragma once

#include "engine/picture/Material.h"

/// What assets/materials/materials.xml says of a shader. For this folder alone.
struct Material::ShaderInfo {
    enum class Kind { Number, Vector, Color, Texture };
    struct Property {
        PropertyName name;
        Kind kind;
        std::string parameter;  // in the compiled material
        Value value;
        float flow = 0;  // grows by this much a second until it is set
    };

    std::string name, file;
    bool solid = false, flows = false;
    uint32_t version = 1;  // of the values that hold for all its materials
    std::vector<Property> properties;
};

/// All that materials.xml names.
std::vector<std::string> ShaderNames();
