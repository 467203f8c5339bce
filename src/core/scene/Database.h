#pragma once

#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "engine/data/Utf8.h"
#include "engine/objects/Asset.h"
#include "engine/objects/SceneObject.h"

/// A list of resources of one kind that designers made.
class IDatabase {
public:
    virtual ~IDatabase() = default;
    /// Whether everything of this type belongs here.
    virtual bool HandlesTypeOf(const TypeInfo& type) const = 0;
    /// In their order; throws when one is missing.
    virtual std::vector<Tracked*> GetAllResources() const = 0;
    /// Throws when an entry is missing, and tells its place.
    virtual void CheckAllResources() const = 0;
};

/// `class SpriteDatabase : public Database<Sprite> {}`. T is a designer asset or a component of a template.
template <typename T>
class Database : public Asset, public IDatabase {
public:
    std::vector<Ref<T>> resources;

    bool HandlesTypeOf(const TypeInfo& type) const override { return type.IsA(TypeOf<T>()); }

    std::vector<Tracked*> GetAllResources() const override {
        std::vector<Tracked*> all;
        for (const Ref<T>& resource : resources) {
            if (!resource) throw std::runtime_error("NullReference found in " + name);
            all.push_back(resource.Get());
        }
        return all;
    }

    void CheckAllResources() const override {
        for (size_t i = 0; i < resources.size(); ++i)
            if (!resources[i]) throw std::runtime_error("NullReference found in " + name + " at position " + std::to_string(i));
    }

    /// By name, whatever the case. Null when there is none, or when the first of that name is no K.
    template <typename K = T>
    K* Get(std::string_view resourceName) const {
        for (const Ref<T>& resource : resources)
            if (resource && Utf8::EqualIgnoringCase(NameOf(*resource), resourceName)) return dynamic_cast<K*>(resource.Get());
        return nullptr;
    }

private:
    static const std::string& NameOf(const Asset& asset) { return asset.name; }
    static const std::string& NameOf(const Component& component) { return component.ObjectName(); }
};
