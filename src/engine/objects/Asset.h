#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/objects/Ref.h"

struct TypeInfo;
template <typename T>
const TypeInfo& TypeOf();

/// Something that designers made: stats, lists, looks. Read from text, shared by everybody, found by name.
class Asset : public Tracked {
public:
    std::string name;

    /// When all its fields and those of everything loaded with it are set.
    virtual void OnLoaded() {}

    const TypeInfo& Type() const { return *type; }

    /// One line in the log, with the place where it is written.
    void Warn(std::string_view remark) const;
    /// The same for something that can't be used as it is written.
    void TellMistake(std::string_view mistake);
    /// No such mistake was told. Else something is missing in it.
    bool IsWhole() const { return isWhole; }

    // Where it is written; empty and 0 for what no file holds
    const std::string& File() const { return file; }
    int Line() const { return line; }

private:
    friend class Assets;
    friend class AssetReader;
    const TypeInfo* type = nullptr;
    std::string file;
    int line = 0;
    bool isWhole = true;
};

/// A record inside an asset or component whose type the data choose. Subclasses register like every other type.
struct Part {
    virtual ~Part() = default;
};

/// All designer assets that are loaded.
class Assets {
public:
    /// Reads every .xml file below a folder: each child of the root element is one asset, its element name is its type.
    static void LoadFolder(const std::string& folder);
    /// Reads one text of that form; gives what was in it.
    static std::vector<Ref<Asset>> LoadText(std::string_view text, std::string_view file);
    /// Makes an empty one that lives like a loaded one.
    template <typename T>
    static T& Create(std::string name) {
        return static_cast<T&>(Create(TypeOf<T>(), std::move(name)));
    }

    /// By name, whatever the case, among those of this type or a subtype. Null when there is none.
    template <typename T>
    static T* Find(std::string_view name) {
        for (Asset* asset : Named(name))
            if (T* found = dynamic_cast<T*>(asset)) return found;
        return nullptr;
    }
    /// In the order in which they were loaded.
    template <typename T>
    static std::vector<T*> All() {
        std::vector<T*> all;
        for (Asset* asset : Everything())
            if (T* found = dynamic_cast<T*>(asset)) all.push_back(found);
        return all;
    }

    /// References to it read as empty afterwards.
    static void Unload(Asset& asset);
    static void UnloadAll();

private:
    static Asset& Create(const TypeInfo& type, std::string name);
    static std::vector<Asset*> Named(std::string_view name);
    static std::vector<Asset*> Everything();
};
