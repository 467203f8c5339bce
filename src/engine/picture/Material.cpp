#include "engine/picture/Material.h"

#include <algorithm>
#include <deque>
#include <map>
#include <unordered_map>

#include "engine/data/Log.h"
#include "engine/data/Utf8.h"
#include "engine/picture/Gpu.h"
#include "engine/picture/ShaderInfo.h"
#include "engine/picture/Texture.h"
#include "engine/storage/Files.h"

// Names

namespace {

struct NameList {
    std::deque<std::string> names;
    std::unordered_map<std::string_view, int> numbers;
};
NameList& Names() {
    static NameList list;
    return list;
}

constexpr TextureOptions surfaceTexture{TextureFilter::Bilinear, TextureWrap::Repeat, true, 1};

}  // namespace

PropertyName::PropertyName(std::string_view name) {
    NameList& list = Names();
    auto found = list.numbers.find(name);
    if (found == list.numbers.end()) {
        list.names.emplace_back(name);
        found = list.numbers.emplace(list.names.back(), static_cast<int>(list.names.size()) - 1).first;
    }
    id = found->second;
}
const std::string& PropertyName::Text() const {
    return Names().names[static_cast<size_t>(id)];
}

// The designers' file

/// All shaders and materials by name; read from the game's folder when first asked.
class MaterialBook {
public:
    static MaterialBook& Open() {
        static MaterialBook book;
        if (book.folder != Files::GameFolder()) book.Read(Files::GameFolder());
        return book;
    }

    const Material::ShaderInfo* Shader(std::string_view name) const {
        auto found = shaders.find(name);
        return found == shaders.end() ? nullptr : &found->second;
    }

    std::vector<std::string> ShaderNames() const {
        std::vector<std::string> names;
        for (const auto& [name, shader] : shaders) names.push_back(name);
        return names;
    }

    void SetForAll(PropertyName property, const Vector4& value) {
        for (auto& [name, shader] : shaders)
            for (Info::Property& candidate : shader.properties)
                if (candidate.name == property && !candidate.value.texture) {
                    candidate.value.vector = value;
                    shader.version++;
                }
    }

    std::shared_ptr<Material> Named(std::string_view name) const {
        auto found = materials.find(Utf8::Lower(name));
        return found == materials.end() ? nullptr : found->second;
    }

private:
    using Info = Material::ShaderInfo;

    void Read(const std::string& from) {
        folder = from;
        materials.clear();
        const std::string file = from + "/materials/materials.xml";
        std::optional<DataNode> root = ParseXml(::Files::Read(file).value_or("<materials/>"), file);
        if (!root) return;
        for (const DataNode& node : root->children)
            if (node.name == "shader") ReadShader(node, file);
        for (const DataNode& node : root->children)
            if (node.name == "material") ReadMaterial(node, file);
    }

    void ReadShader(const DataNode& node, const std::string& file) {
        std::string name(node.Get("name"));
        if (shaders.contains(name)) return;  // materials may still point at it
        Info& shader = shaders[name];
        shader.name = name;
        shader.file = node.Get("file", name);
        shader.solid = node.Get("solid") == "true";
        for (const DataNode& property : node.children) {
            shader.properties.push_back(ReadProperty(property, file));
            shader.flows |= shader.properties.back().flow != 0;
        }
    }

    Info::Property ReadProperty(const DataNode& node, const std::string& file) {
        std::string name(node.Get("name"));
        Info::Property property{name, Info::Kind::Number, std::string(node.Get("as")), {}};
        if (property.parameter.empty()) {  // "_MainTex" is mainTex in the shader
            property.parameter = name.substr(name.starts_with('_') ? 1 : 0);
            if (!property.parameter.empty()) property.parameter[0] = static_cast<char>(std::tolower(property.parameter[0]));
        }
        if (node.name == "color") {
            property.kind = Info::Kind::Color;
            property.value.vector = {1, 1, 1, 1};
        } else if (node.name == "vector") {
            property.kind = Info::Kind::Vector;
        } else if (node.name == "texture") {
            property.kind = Info::Kind::Texture;
            property.value.vector = {1, 1, 0, 0};
        } else if (node.name != "number") {
            Log::Warning("{}:{}: {} is no kind of property", file, node.line, node.name);
        }
        if (property.kind == Info::Kind::Texture)
            property.value.texture = Texture::Load(std::string(node.Get("value", "white")), surfaceTexture);
        else if (const std::string* value = node.Find("value"))
            ReadValue(property.kind, *value, property.value, file, node.line);
        if (const std::string* flow = node.Find("flows"))
            if (!FieldValue<float>::Read({*flow}, property.flow)) property.flow = *flow == "true" ? 1.0f : 0.0f;
        return property;
    }

    static void ReadValue(Info::Kind kind, const std::string& text, Material::Value& value, const std::string& file, int line) {
        Color color;
        bool fits = false;
        switch (kind) {
            case Info::Kind::Number: fits = FieldValue<float>::Read({text}, value.vector.x); break;
            case Info::Kind::Vector: fits = FieldValue<Vector4>::Read({text}, value.vector); break;
            case Info::Kind::Color:
                fits = FieldValue<Color>::Read({text}, color);
                if (fits) value.vector = {color.r, color.g, color.b, color.a};
                break;
            case Info::Kind::Texture:
                if (std::shared_ptr<Texture> texture = Texture::Load(text, surfaceTexture)) {
                    value.texture = texture;
                    fits = true;
                }
                break;
        }
        if (!fits) Log::Warning("{}:{}: \"{}\" doesn't fit the property", file, line, text);
    }

    void ReadMaterial(const DataNode& node, const std::string& file) {
        std::string name(node.Get("name"));
        const Info* shader = Shader(node.Get("shader"));
        if (!shader) {
            Log::Warning("{}:{}: there is no shader {}", file, node.line, node.Get("shader"));
            return;
        }
        std::shared_ptr<Material> material(new Material(*shader, name));
        for (const DataNode::Attribute& attribute : node.attributes) {
            if (attribute.name == "name" || attribute.name == "shader") continue;
            if (Material::Value* value = material->Change(attribute.name)) {
                ReadValue(shader->properties[static_cast<size_t>(value - material->values.data())].kind, attribute.value, *value, file,
                          node.line);
                value->isSet = true;
            } else {
                Log::Warning("{}:{}: shader {} has no property {}", file, node.line, shader->name, attribute.name);
            }
        }
        materials[Utf8::Lower(name)] = material;
    }

    std::string folder = "\n";  // of no game
    std::map<std::string, Info, std::less<>> shaders;
    std::map<std::string, std::shared_ptr<Material>, std::less<>> materials;
};

std::vector<std::string> ShaderNames() {
    return MaterialBook::Open().ShaderNames();
}

// Materials

uint32_t Material::NextVersion() {
    static uint32_t last = 0;
    return ++last;
}

Material::Material(const ShaderInfo& shader, std::string name)
    : shader(shader), name(std::move(name)), version(NextVersion()), gpu(std::make_unique<OnGpu>()) {
    for (const ShaderInfo::Property& property : shader.properties) values.push_back(property.value);
}
Material::~Material() = default;

std::shared_ptr<Material> Material::Find(std::string_view name) {
    std::shared_ptr<Material> material = MaterialBook::Open().Named(name);
    if (!material) Log::Warning("There is no material {}", name);
    return material;
}

std::shared_ptr<Material> Material::Create(std::string_view shader) {
    const ShaderInfo* info = MaterialBook::Open().Shader(shader);
    if (!info) Log::Warning("There is no shader {}", shader);
    return info ? std::shared_ptr<Material>(new Material(*info, std::string(shader))) : nullptr;
}

std::shared_ptr<Material> Material::Copy() const {
    std::shared_ptr<Material> copy(new Material(shader, name));
    copy->values = values;
    return copy;
}

const std::string& Material::Shader() const {
    return shader.name;
}
bool Material::IsSolid() const {
    return shader.solid;
}

const Material::Value* Material::ValueOf(PropertyName property) const {
    for (size_t i = 0; i < values.size(); i++)
        if (shader.properties[i].name == property) return &values[i];
    return nullptr;
}

Material::Value* Material::Change(PropertyName property) {
    Value* value = const_cast<Value*>(ValueOf(property));
    if (value) version = NextVersion();
    return value;
}

void Material::SetVector(PropertyName property, const Vector4& vector) {
    const Value* old = ValueOf(property);
    if (!old || old->texture || (old->isSet && old->vector == vector)) return;
    Value& value = *Change(property);
    value.vector = vector;
    value.isSet = true;
}

void Material::SetTexture(PropertyName property, std::shared_ptr<Texture> texture) {
    const Value* old = ValueOf(property);
    if (!old || !old->texture || old->texture == texture) return;
    Change(property)->texture = texture ? std::move(texture) : Texture::White();
}

void Material::SetTextureScale(PropertyName texture, Vector2 scale) {
    Value* value = Change(texture);
    if (value && value->texture) {
        value->vector.x = scale.x;
        value->vector.y = scale.y;
    }
}
void Material::SetTextureOffset(PropertyName texture, Vector2 offset) {
    Value* value = Change(texture);
    if (value && value->texture) {
        value->vector.z = offset.x;
        value->vector.w = offset.y;
    }
}

const Vector4& Material::VectorAt(size_t index) const {
    return values[index].isSet ? values[index].vector : shader.properties[index].value.vector;
}

Vector4 Material::GetVector(PropertyName property) const {
    const Value* value = ValueOf(property);
    return value && !value->texture ? VectorAt(static_cast<size_t>(value - values.data())) : Vector4{};
}
Color Material::GetColor(PropertyName property) const {
    if (!HasProperty(property)) return Color::white;
    Vector4 value = GetVector(property);
    return {value.x, value.y, value.z, value.w};
}
std::shared_ptr<Texture> Material::GetTexture(PropertyName property) const {
    const Value* value = ValueOf(property);
    return value ? value->texture : nullptr;
}
Vector2 Material::GetTextureOffset(PropertyName texture) const {
    const Value* value = ValueOf(texture);
    return value && value->texture ? Vector2(value->vector.z, value->vector.w) : Vector2();
}

void Material::SetGlobalColor(PropertyName property, const Color& value) {
    MaterialBook::Open().SetForAll(property, {value.r, value.g, value.b, value.a});
}

namespace {
const PropertyName color("_Color"), tintColor("_TintColor");
}
Color Material::MainColor() const {
    return GetColor(HasProperty(color) ? color : tintColor);
}
void Material::SetMainColor(const Color& value) {
    SetColor(HasProperty(color) ? color : tintColor, value);
}

bool FieldValue<std::shared_ptr<Material>>::Read(const FieldSource& source, std::shared_ptr<Material>& value) {
    value = source.text.empty() ? nullptr : Material::Find(source.text);
    return value || source.text.empty();
}
