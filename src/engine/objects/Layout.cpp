#include "engine/objects/Layout.h"

#include <algorithm>
#include <map>
#include <numeric>
#include <set>

#include "engine/data/Log.h"
#include "engine/data/Numbers.h"
#include "engine/data/Utf8.h"
#include "engine/objects/Asset.h"
#include "engine/objects/CloneScope.h"
#include "engine/objects/Layers.h"
#include "engine/storage/Files.h"
#include "engine/storage/GameFiles.h"

namespace {

/// More objects than any screen or scene has: stops templates that multiply each other.
constexpr int mostObjects = 100'000;

struct Store {
    struct File {
        std::string path;
        bool isGameFile = false;  // and its path one for GameFiles
    };
    std::map<std::string, File, std::less<>> files;  // by the layout's name
    std::map<std::string, Ref<SceneObject>, std::less<>> templates;
    std::map<std::string, std::vector<const TypeInfo*>, std::less<>> elements;
    std::map<const TypeInfo*, const TypeInfo*> refined;
    std::set<std::string, std::less<>> beingRead;
};

Store& TheStore() {
    static Store store;
    return store;
}

/// The file's name without folder and ending.
std::string NameOf(std::string_view path) {
    path.remove_suffix(4);
    return std::string(path.substr(path.rfind('/') + 1));
}

}  // namespace

/// Turns one file into an object tree.
class LayoutBuilder final : public LateBinding {
public:
    explicit LayoutBuilder(std::string_view file) : file(file) {}

    SceneObject* Build(const DataNode& node) {
        root = BuildObject(node, nullptr);
        if (!root) return nullptr;
        for (const Binding& binding : bindings) Bind(binding);
        for (const Ref<Component>& component : made) FillByName(*component);
        return root;
    }

    void BindObject(std::string path, int line, std::function<bool(SceneObject&)> use) override {
        bindings.push_back({std::move(path), here, line, std::move(use)});
    }
    void BindAsset(std::string name, int line, std::function<bool(Asset&)> use) override {
        const auto fits = [&](Asset* asset) { return Utf8::EqualIgnoringCase(asset->name, name) && use(*asset); };
        if (std::ranges::none_of(Assets::All<Asset>(), fits))  // assets of different types may share a name
            Log::Warning("{}:{}: there is no fitting asset \"{}\"", file, line, name);
    }
    SceneObject* Here() override { return here; }

private:
    struct Binding {
        std::string path;
        SceneObject* from;
        int line;
        std::function<bool(SceneObject&)> use;
    };

    SceneObject* BuildObject(const DataNode& node, SceneObject* parent) {
        if (++objects > mostObjects) {
            if (objects == mostObjects + 1) Log::Warning("{}:{}: more than {} objects, the rest is left out", file, node.line, mostObjects);
            return nullptr;
        }
        auto element = TheStore().elements.find(node.name);
        if (node.name == "object" || node.name == "scene" || element != TheStore().elements.end()) {
            SceneObject* object = new SceneObject(node.name == "object" ? "object" : node.name);
            object->Link(parent, nullptr);
            if (element != TheStore().elements.end())
                for (const TypeInfo* type : element->second) Make(*object, *type);
            Fill(*object, node, *object, false);
            return object;
        }
        SceneObject* source = Layout::Load(node.name);
        if (!source) {
            Log::Warning("{}:{}: \"{}\" is no object, component, element, field or layout", file, node.line, node.name);
            return nullptr;
        }
        CloneScope clones;
        SceneObject* object = source->CopyTree(clones);
        clones.TurnReferences();
        object->Link(parent, nullptr);
        objects += CountBelow(*object);
        SceneObject* content = object->FindDeep("content");
        Fill(*object, node, content ? *content : *object, true);
        return object;
    }

    static int CountBelow(const SceneObject& object) {
        int count = 0;
        for (const SceneObject* child : object.Children()) count += 1 + CountBelow(*child);
        return count;
    }

    static const TypeInfo& Refined(const TypeInfo& type) {
        auto found = TheStore().refined.find(&type);
        return found == TheStore().refined.end() ? type : *found->second;
    }
    void Make(SceneObject& object, const TypeInfo& type) { made.push_back(&object.Add(Refined(type))); }

    /// Sets the attributes and builds what stands inside the element.
    void Fill(SceneObject& object, const DataNode& node, SceneObject& childrenGoTo, bool isTemplate) {
        if (const std::string* type = node.Find("type")) {
            const TypeInfo* known = Types::Find(*type);
            if (known && known->makeComponent)
                Make(object, *known);
            else
                Log::Warning("{}:{}: no component type \"{}\" is registered", file, node.line, *type);
        }
        std::vector<Component*> already = object.Components();  // an element of the same type changes these instead of adding one
        SetAttributes(object, node, isTemplate);

        for (const DataNode& child : node.children) {
            const TypeInfo* type = Types::Find(child.name);
            if (type && type->makeComponent) {
                FillComponent(object, *type, child, already);
            } else if (child.name == "at") {
                SceneObject* changed = object.Find(child.Get("path"));
                if (changed)
                    Fill(*changed, child, *changed, true);
                else
                    Log::Warning("{}:{}: there is no object \"{}\" to change", file, child.line, child.Get("path"));
            } else if (!IsObject(child.name) && SetField(object, child.name, SourceOf(object, child), isTemplate)) {
                continue;
            } else {
                BuildObject(child, &childrenGoTo);
            }
        }
    }

    static bool IsObject(std::string_view name) {
        return name == "object" || TheStore().elements.contains(name) || TheStore().files.contains(name);
    }

    void FillComponent(SceneObject& object, const TypeInfo& type, const DataNode& node, std::vector<Component*>& already) {
        auto same = std::ranges::find_if(already, [&](Component* component) { return &component->Type() == &Refined(type); });
        Component* component = same != already.end() ? *same : nullptr;
        if (component)
            already.erase(same);
        else {
            Make(object, type);
            component = object.Components().back();
        }
        auto set = [&](std::string_view field, const FieldSource& source) {
            if (field == "enabled") {
                bool on = true;
                if (detail::ReadSwitch(source.text, on)) component->SetEnabled(on);
            } else if (!Types::SetField(*component, field, source)) {
                Log::Warning("{}:{}: {} has no field \"{}\"", file, source.line, type.name, field);
            }
        };
        FieldSource source = SourceOf(object, node);
        for (const DataNode::Attribute& attribute : node.attributes) {
            given.insert(attribute.name);
            set(attribute.name, source.Of(attribute.value));
        }
        for (const DataNode& child : node.children) set(child.name, source.Of(child));
    }

    FieldSource SourceOf(SceneObject& object, const DataNode& node) {
        here = &object;
        return {node.text, &node, node.line, file, this};
    }

    void SetAttributes(SceneObject& object, const DataNode& node, bool isTemplate) {
        FieldSource source = SourceOf(object, node);
        for (const auto& [name, value] : node.attributes) {
            if (name == "type" || (name == "path" && node.name == "at")) continue;
            given.insert(name);
            if (!SetOwn(object, name, source.Of(value)) && !SetField(object, name, source.Of(value), isTemplate))
                Log::Warning("{}:{}: nothing on \"{}\" has a field \"{}\"", file, node.line, object.name, name);
        }
    }

    /// What every object has, whatever its components.
    bool SetOwn(SceneObject& object, std::string_view name, const FieldSource& source) {
        Vector3 vector = Vector3::one;
        bool fits = true;
        if (name == "name")
            object.name = source.text;
        else if (name == "tag")
            object.tag = source.text;
        else if (name == "layer")
            fits = SetLayer(object, source.text);
        else if (name == "active")
            fits = detail::ReadSwitch(source.text, object.activeSelf);
        else if (name == "position") {
            fits = FieldValue<Vector3>::Read(source, vector);
            if (fits) object.SetLocalPosition(vector);
        } else if (name == "rotation") {
            fits = FieldValue<Vector3>::Read(source, vector);
            if (fits) object.SetLocalEulerAngles(vector);
        } else if (name == "scale") {
            fits = FieldValue<Vector3>::Read(source, vector);
            if (fits) object.SetLocalScale(vector);
        } else {
            return false;
        }
        if (!fits) Log::Warning("{}:{}: \"{}\" can't be \"{}\"", file, source.line, name, source.text);
        return true;
    }

    static bool SetLayer(SceneObject& object, std::string_view text) {
        std::optional<int> number = Layers::Find(text);
        if (!number) number = Numbers::ParseInt(text);
        if (!number || *number < 0 || *number > 31) return false;
        object.layer = *number;
        return true;
    }

    /// The first component that has the field takes it; in a template also one further down, such as the label of a button.
    static bool SetField(SceneObject& object, std::string_view name, const FieldSource& source, bool alsoBelow) {
        for (Component* component : object.components)
            if (Types::SetField(*component, name, source)) return true;
        if (alsoBelow)
            for (SceneObject* child : object.children)
                if (SetField(*child, name, source, true)) return true;
        return false;
    }

    void Bind(const Binding& binding) {
        SceneObject* found = binding.path == "." ? binding.from : binding.from->Find(binding.path);
        if (!found && binding.path == root->name) found = root;
        if (!found) found = root->Find(binding.path);
        if (!found) found = FindAnywhere(binding.path);
        if (!found || !binding.use(*found)) Log::Warning("{}:{}: there is no fitting object \"{}\"", file, binding.line, binding.path);
    }

    /// "btYes/face/label": the first name may lie at any depth, the others follow it.
    SceneObject* FindAnywhere(std::string_view path) const {
        const size_t slash = path.find('/');
        SceneObject* first = root->FindDeep(path.substr(0, slash));
        return first && slash != std::string_view::npos ? first->Find(path.substr(slash + 1)) : first;
    }

    /// A field named like a widget below the component's object refers to that widget.
    void FillByName(Component& component) const {
        for (const TypeInfo* level = &component.Type(); level; level = level->base)
            for (const TypeInfo::Field& field : level->fields) {
                if (!field.bind) continue;
                if (SceneObject* found = component.Object().FindDeep(field.name))
                    field.bind(level->ofComponent(component), *found);
                else
                    TellOfMisspelling(component, field.name);
            }
    }

    /// Fields may stay empty, so only a widget whose name is nearly the field's is a mistake.
    void TellOfMisspelling(const Component& component, const std::string& field) const {
        if (given.contains(field)) return;
        const SceneObject* nearly = FindMisspelled(component.Object(), component.Type(), field);
        if (nearly) Log::Warning("{}: \"{}\" is nearly the field \"{}\" of {}", file, nearly->name, field, component.Type().name);
    }
    static const SceneObject* FindMisspelled(const SceneObject& object, const TypeInfo& type, const std::string& field) {
        for (const SceneObject* child : object.Children()) {
            if (IsMisspelling(child->name, field) && !HasField(type, child->name)) return child;
            if (const SceneObject* found = FindMisspelled(*child, type, field)) return found;
        }
        return nullptr;
    }
    static bool HasField(const TypeInfo& type, std::string_view name) {
        for (const TypeInfo* level = &type; level; level = level->base)
            if (std::ranges::find(level->fields, name, &TypeInfo::Field::name) != level->fields.end()) return true;
        return false;
    }
    /// Capitals, or a letter or two; in short names that is another word. Other digits are another thing: tfName1 and tfName2.
    static bool IsMisspelling(std::string_view name, std::string_view wanted) {
        if (name == wanted || wanted.size() < 5 || DigitsOf(name) != DigitsOf(wanted)) return false;
        constexpr size_t longName = 9;
        return Utf8::EqualIgnoringCase(name, wanted) || ChangesBetween(name, wanted) <= (wanted.size() < longName ? 1 : 2);
    }
    /// Letters that one more, one less, another one or two swapped ones make of the other name.
    static size_t ChangesBetween(std::string_view a, std::string_view b) {
        std::vector<size_t> before, last(b.size() + 1), row(b.size() + 1);
        std::iota(last.begin(), last.end(), 0);
        for (size_t i = 1; i <= a.size(); i++) {
            row[0] = i;
            for (size_t j = 1; j <= b.size(); j++) {
                row[j] = std::min({last[j] + 1, row[j - 1] + 1, last[j - 1] + (a[i - 1] != b[j - 1])});
                const bool isSwapped = i > 1 && j > 1 && a[i - 1] == b[j - 2] && a[i - 2] == b[j - 1];
                if (isSwapped) row[j] = std::min(row[j], before[j - 2] + 1);
            }
            before = std::exchange(last, row);
        }
        return last.back();
    }
    static std::string DigitsOf(std::string_view name) {
        std::string digits;
        std::ranges::copy_if(name, std::back_inserter(digits), IsDigit);
        return digits;
    }
    static bool IsDigit(char letter) { return letter >= '0' && letter <= '9'; }

    std::string file;
    SceneObject* root = nullptr;
    SceneObject* here = nullptr;
    std::vector<Binding> bindings;
    std::vector<Ref<Component>> made;
    std::set<std::string, std::less<>> given;  // the fields that the file names
    int objects = 0;
};

Ref<SceneObject> Layout::Parse(std::string_view text, std::string_view file) {
    std::optional<DataNode> root = ParseXml(text, file);
    return root ? Ref<SceneObject>(LayoutBuilder(file).Build(*root)) : nullptr;
}

SceneObject* Layout::Load(std::string_view name) {
    Store& store = TheStore();
    if (auto known = store.templates.find(name); known != store.templates.end() && known->second) return known->second.Get();

    auto known = store.files.find(name);
    if (known == store.files.end()) return nullptr;
    const auto& [path, isGameFile] = known->second;
    if (!store.beingRead.emplace(name).second) {
        Log::Warning("{}: the layout contains itself", path);
        return nullptr;
    }
    std::optional<std::string> text = isGameFile ? GameFiles::Read(path) : Files::Read(path);
    Ref<SceneObject> read = text ? Parse(*text, path.substr(path.rfind('/') + 1)) : nullptr;
    store.beingRead.erase(store.beingRead.find(name));
    store.templates[std::string(name)] = read;
    return read.Get();
}

SceneObject* Layout::Create(std::string_view name, SceneObject* parent) {
    SceneObject* source = Load(name);
    if (!source) Log::Warning("There is no layout {} to create", name);
    return source ? &SceneObject::Clone(*source, parent) : nullptr;
}

void Layout::AddFolder(const std::string& folder) {
    for (const std::string& path : Files::List(folder))
        if (path.ends_with(".xml")) TheStore().files[NameOf(path)] = {folder + "/" + path};
}

void Layout::AddFile(const std::string& file) {
    TheStore().files[NameOf(file)] = {file, true};
}

void Layout::Forget(std::string_view name) {
    if (auto file = TheStore().files.find(name); file != TheStore().files.end()) TheStore().files.erase(file);
    auto built = TheStore().templates.find(name);
    if (built == TheStore().templates.end()) return;
    if (built->second) built->second->DestroyNow();
    TheStore().templates.erase(built);
}

std::vector<std::string> Layout::Names() {
    std::vector<std::string> names;
    for (const auto& [name, path] : TheStore().files) names.push_back(name);
    return names;
}

void Layout::DefineElement(std::string element, std::vector<const TypeInfo*> components) {
    TheStore().elements[std::move(element)] = std::move(components);
}

void Layout::Refine(const TypeInfo& type, const TypeInfo& subclass) {
    Expect(subclass.IsA(type), [&] { return Format("{} is no {}", subclass.name, type.name); });
    TheStore().refined[&type] = &subclass;
}

void Layout::ForgetAll() {
    for (auto& [name, layout] : TheStore().templates)
        if (layout) layout->DestroyNow();
    TheStore().templates.clear();
    TheStore().files.clear();
}
