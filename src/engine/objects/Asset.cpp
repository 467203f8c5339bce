/*
 * Loads assets from XML text and keeps the list of those that are loaded. An AssetReader first
 * takes all texts through Read, which makes an empty asset for each element of a known type;
 * Finish then fills them in, looks up the references noted meanwhile and calls OnLoaded.
 * LoadFolder and LoadText use one reader per call, so what they load together may refer to each
 * other in any order. Unload takes an asset off the list and hands it to the Graveyard.
 */
#include "engine/objects/Asset.h"

#include <algorithm>
#include <filesystem>

#include "engine/data/Log.h"
#include "engine/data/Utf8.h"
#include "engine/objects/Graveyard.h"
#include "engine/objects/TypeInfo.h"
#include "engine/storage/Files.h"

namespace {

// Created at the first call, so assets can be made during static initialization too.
std::vector<Asset*>& Loaded() {
    static std::vector<Asset*> assets;
    return assets;
}

}  // namespace

void Asset::Warn(std::string_view remark) const {
    Log::Warning("{}:{}: {}: {}", file, line, name, remark);
}
// Nothing sets isWhole back to true: one mistake marks the asset for good.
void Asset::TellMistake(std::string_view mistake) {
    Warn(mistake);
    isWhole = false;
}

/// Reads assets that may refer to each other: first all of them exist, then their fields are set, last the references.
class AssetReader final : public LateBinding {
public:
    // Assets::Create is private, so Assets passes it in as a pointer; the parameter type picks the
    // right one of its overloads.
    explicit AssetReader(Asset& (*create)(const TypeInfo&, std::string)) : create(create) {}

    void Read(std::string_view text, std::string file) {
        std::optional<DataNode> root = ParseXml(text, file);
        if (!root) return;
        sources.push_back({std::move(file), std::make_unique<DataNode>(std::move(*root)), {}});
        Source& source = sources.back();
        for (const DataNode& node : source.root->children) {
            const TypeInfo* type = Types::Find(node.name);
            bool known = type && type->makeAsset;
            if (!known) Log::Warning("{}:{}: no asset type \"{}\" is registered", source.file, node.line, node.name);
            // A null keeps the place of an unknown element, because Finish pairs assets[i] with
            // children[i]: with an unknown second of three, the third still gets its own fields.
            source.assets.push_back(known ? &create(*type, std::string(node.Get("name"))) : nullptr);
        }
    }

    std::vector<Ref<Asset>> Finish() {
        std::vector<Ref<Asset>> all;
        for (Source& source : sources)
            for (size_t i = 0; i < source.assets.size(); i++) {
                if (!source.assets[i]) continue;
                all.push_back(source.assets[i]);
                SetFields(*source.assets[i], source.root->children[i], source.file);
            }
        // Runs after all fields are set. Searches everything loaded, earlier loads included, and
        // stops at the first asset whose use returns true, so the oldest fitting one wins.
        for (const Binding& binding : bindings) {
            const auto fits = [&](Asset* asset) { return Utf8::EqualIgnoringCase(asset->name, binding.name) && binding.use(*asset); };
            if (std::ranges::none_of(Loaded(), fits))  // assets of different types may share a name
                Log::Warning("{}:{}: there is no fitting asset \"{}\"", binding.file, binding.line, binding.name);
        }
        // OnLoaded may unload another asset of this load; its reference is then empty and it is
        // skipped.
        for (const Ref<Asset>& asset : all)
            if (asset) asset->OnLoaded();
        return all;
    }

    void BindObject(std::string path, int line, std::function<bool(SceneObject&)>) override {
        Log::Warning("{}:{}: an asset can't refer to the object \"{}\"", currentFile, line, path);
    }
    void BindAsset(std::string name, int line, std::function<bool(Asset&)> use) override {
        // The file is copied because currentFile may have moved on by the time the binding is
        // looked up.
        bindings.push_back({std::move(name), currentFile, line, std::move(use)});
    }
    SceneObject* Here() override { return nullptr; }
    void OnMistake() override { currentAsset->isWhole = false; }

private:
    struct Source {
        std::string file;
        std::unique_ptr<DataNode> root;
        std::vector<Asset*> assets;
    };
    struct Binding {
        std::string name, file;
        int line;
        std::function<bool(Asset&)> use;
    };

    void SetFields(Asset& asset, const DataNode& node, const std::string& file) {
        // Set before any field is read: BindAsset and OnMistake, called back while the fields are
        // read, rely on both.
        currentFile = file;
        currentAsset = &asset;
        asset.file = file;
        asset.line = node.line;
        FieldSource source{node.text, &node, node.line, file, this};
        auto set = [&](const std::string& field, const FieldSource& value) {
            // Read already passed "name" to create.
            if (field != "name" && !Types::SetField(asset, field, value))
                value.TellMistake(Format("{} has no field \"{}\"", asset.Type().name, field));
        };
        for (const DataNode::Attribute& attribute : node.attributes) set(attribute.name, source.Of(attribute.value));
        for (const DataNode& child : node.children) set(child.name, source.Of(child));
    }

    Asset& (*create)(const TypeInfo&, std::string);
    std::vector<Source> sources;
    std::vector<Binding> bindings;
    std::string currentFile;
    Asset* currentAsset = nullptr;
};

void Assets::LoadFolder(const std::string& folder) {
    AssetReader reader(&Assets::Create);
    for (const std::string& path : Files::List(folder)) {
        if (!path.ends_with(".xml")) continue;
        if (std::optional<std::string> text = Files::Read(folder + "/" + path)) reader.Read(*text, path);
    }
    reader.Finish();
}

std::vector<Ref<Asset>> Assets::LoadText(std::string_view text, std::string_view file) {
    AssetReader reader(&Assets::Create);
    reader.Read(text, std::string(file));
    return reader.Finish();
}

Asset& Assets::Create(const TypeInfo& type, std::string name) {
    Asset* asset = type.makeAsset();
    asset->type = &type;
    asset->name = std::move(name);
    Loaded().push_back(asset);
    return *asset;
}

std::vector<Asset*> Assets::Named(std::string_view name) {
    std::vector<Asset*> named;
    for (Asset* asset : Loaded())
        if (Utf8::EqualIgnoringCase(asset->name, name)) named.push_back(asset);
    return named;
}

std::vector<Asset*> Assets::Everything() {
    return Loaded();
}

void Assets::Unload(Asset& asset) {
    // Already off the list: a second call must not bury the asset again.
    if (std::erase(Loaded(), &asset) == 0) return;
    asset.MarkGone();
    Graveyard::Bury(asset);
}

void Assets::UnloadAll() {
    while (!Loaded().empty()) Unload(*Loaded().back());
}
