#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "engine/math/Color.h"
#include "engine/math/Vector.h"
#include "engine/objects/FieldValue.h"

class Texture;

/// The name of a material's property, such as "_Color". Comparing and finding by one that is kept costs nothing.
class PropertyName {
public:
    PropertyName(std::string_view name);
    PropertyName(const char* name) : PropertyName(std::string_view(name)) {}
    PropertyName(const std::string& name) : PropertyName(std::string_view(name)) {}
    const std::string& Text() const;
    bool operator==(const PropertyName&) const = default;

private:
    int id;
};

/// How a surface looks: a shader with the values of its properties. Designers name materials in assets/materials.
/// Whoever shows a material shares it; a change is seen on everything that shows it. Copy() gives one of your own.
class Material {
public:
    /// The designers' one of that name, whatever the case, shared by all. Null (and a log line) when there is none.
    static std::shared_ptr<Material> Find(std::string_view name);
    /// A new one with the shader's default values. Null (and a log line) when there is no such shader.
    static std::shared_ptr<Material> Create(std::string_view shader);
    std::shared_ptr<Material> Copy() const;
    ~Material();

    const std::string& Name() const { return name; }
    const std::string& Shader() const;

    // A property that the shader doesn't have is ignored when set, and reads as white, zero or nothing.
    bool HasProperty(PropertyName property) const;
    void SetFloat(PropertyName property, float value);
    void SetInt(PropertyName property, int value) { SetFloat(property, static_cast<float>(value)); }
    void SetVector(PropertyName property, const Vector4& value);
    void SetColor(PropertyName property, const Color& value);
    void SetTexture(PropertyName property, std::shared_ptr<Texture> value);
    void SetTextureScale(PropertyName texture, Vector2 scale);
    void SetTextureOffset(PropertyName texture, Vector2 offset);

    float GetFloat(PropertyName property) const;
    int GetInt(PropertyName property) const { return static_cast<int>(GetFloat(property)); }
    Vector4 GetVector(PropertyName property) const;
    Color GetColor(PropertyName property) const;
    std::shared_ptr<Texture> GetTexture(PropertyName property) const;
    Vector2 GetTextureScale(PropertyName texture) const;
    Vector2 GetTextureOffset(PropertyName texture) const;

    /// The main colour: "_Color", or "_TintColor" where there is no "_Color".
    Color MainColor() const;
    void SetMainColor(const Color& color);

    /// The value that every material takes which has this property but was never given one.
    static void SetGlobalColor(PropertyName property, const Color& value);

    /// Changes with every change of a value.
    uint32_t Version() const { return version; }

private:
    friend class Gpu;
    friend class MaterialBook;
    struct ShaderInfo;
    struct Value {
        PropertyName property;
        std::variant<Vector4, std::shared_ptr<Texture>> value;
        Vector4 area{1, 1, 0, 0};  // of a texture: scale, offset
        bool isSet = false;
    };

    Material(const ShaderInfo& shader, std::string name);
    const Value* Find(PropertyName property) const;
    Value* Change(PropertyName property, size_t kind);

    const ShaderInfo& shader;
    std::string name;
    std::vector<Value> values;  // in the shader's order
    uint32_t version = 1;
};

template <>
struct FieldValue<std::shared_ptr<Material>> {
    static constexpr const char* expected = "the name of a material";
    static bool Read(const FieldSource& source, std::shared_ptr<Material>& value);
};
