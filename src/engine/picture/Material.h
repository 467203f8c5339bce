#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/math/Color.h"
#include "engine/math/Vector.h"
#include "engine/objects/FieldValue.h"

class Texture;

/// The name of a material's property, such as "_Color". One that is kept is found without comparing texts.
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
    /// Hides what lies behind it; otherwise it blends.
    bool IsSolid() const;

    // A property that the shader doesn't have is ignored when it is set, and reads as white, zero or nothing.
    bool HasProperty(PropertyName property) const { return ValueOf(property) != nullptr; }
    void SetFloat(PropertyName property, float value) { SetVector(property, {value, 0, 0, 0}); }
    void SetInt(PropertyName property, int value) { SetFloat(property, static_cast<float>(value)); }
    void SetVector(PropertyName property, const Vector4& value);
    void SetColor(PropertyName property, const Color& value) { SetVector(property, {value.r, value.g, value.b, value.a}); }
    void SetTexture(PropertyName property, std::shared_ptr<Texture> value);
    void SetTextureScale(PropertyName texture, Vector2 scale);
    void SetTextureOffset(PropertyName texture, Vector2 offset);

    float GetFloat(PropertyName property) const { return GetVector(property).x; }
    int GetInt(PropertyName property) const { return static_cast<int>(GetFloat(property)); }
    Vector4 GetVector(PropertyName property) const;
    Color GetColor(PropertyName property) const;
    std::shared_ptr<Texture> GetTexture(PropertyName property) const;
    Vector2 GetTextureOffset(PropertyName texture) const;

    /// The main colour: "_Color", or "_TintColor" where there is no "_Color".
    Color MainColor() const;
    void SetMainColor(const Color& color);

    /// For all materials that have this property and no value of their own for it.
    static void SetGlobalColor(PropertyName property, const Color& value);

private:
    friend class Gpu;
    friend class MaterialBook;
    struct OnGpu;
    struct ShaderInfo;
    struct Value {
        Vector4 vector;  // of a texture: its scale and offset
        std::shared_ptr<Texture> texture;
        bool isSet = false;
    };

    Material(const ShaderInfo& shader, std::string name);
    static uint32_t NextVersion();
    const Value* ValueOf(PropertyName property) const;
    Value* Change(PropertyName property);
    const Vector4& VectorAt(size_t index) const;

    const ShaderInfo& shader;
    std::string name;
    std::vector<Value> values;  // in the order of the shader's properties
    uint32_t version;           // another one with every change of a value, and no two materials have the same
    std::unique_ptr<OnGpu> gpu;
};

template <>
struct FieldValue<std::shared_ptr<Material>> {
    static constexpr const char* expected = "the name of a material";
    static bool Read(const FieldSource& source, std::shared_ptr<Material>& value);
};
