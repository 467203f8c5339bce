#include "engine/objects/TypeInfo.h"

#include <cxxabi.h>

#include <algorithm>
#include <cstdlib>
#include <map>

#include "engine/data/Log.h"

namespace {

std::map<std::string, TypeInfo*, std::less<>>& Registered() {
    static std::map<std::string, TypeInfo*, std::less<>> types;
    return types;
}

template <typename Owner>
bool SetFieldOf(const TypeInfo& type, Owner& owner, void* (*TypeInfo::*address)(Owner&), std::string_view name, const FieldSource& source) {
    for (const TypeInfo* level = &type; level; level = level->base) {
        auto field = std::ranges::find(level->fields, name, &TypeInfo::Field::name);
        if (field == level->fields.end()) continue;
        if (!field->read((level->*address)(owner), source))
            source.TellMistake(Format("\"{}\" of {} wants {}, not \"{}\"", name, type.name, field->expected, source.text));
        return true;
    }
    return false;
}

/// Of the C++ classes above this one, the nearest that is registered.
const TypeInfo* RegisteredBase(const std::type_info& type) {
    const auto look = [](const std::type_info& base) -> const TypeInfo* {
        for (const auto& [name, known] : Registered())
            if (*known->type == base) return known;
        return RegisteredBase(base);
    };
    if (const auto* single = dynamic_cast<const abi::__si_class_type_info*>(&type)) return look(*single->__base_type);
    if (const auto* several = dynamic_cast<const abi::__vmi_class_type_info*>(&type))
        for (unsigned i = 0; i < several->__base_count; i++)
            if (const TypeInfo* found = look(*several->__base_info[i].__base_type)) return found;
    return nullptr;
}

}  // namespace

std::string detail::SimpleName(const std::type_info& type) {
    int status = 0;
    char* whole = abi::__cxa_demangle(type.name(), nullptr, nullptr, &status);
    std::string name = whole ? whole : type.name();
    std::free(whole);
    size_t templateStart = name.find('<');
    size_t lastScope = name.rfind("::", templateStart);
    return lastScope == std::string::npos ? name : name.substr(lastScope + 2);
}

void Types::Add(TypeInfo& type) {
    if (!Registered().emplace(type.name, &type).second) Log::Error("Two types are registered as \"{}\"", type.name);
}

const TypeInfo* Types::Find(std::string_view name) {
    auto found = Registered().find(name);
    return found == Registered().end() ? nullptr : found->second;
}

std::vector<const TypeInfo*> Types::DerivedFrom(const TypeInfo& base) {
    std::vector<const TypeInfo*> derived;
    for (const auto& [name, type] : Registered())
        if (type->IsA(base)) derived.push_back(type);
    return derived;
}

bool TypeInfo::IsA(const TypeInfo& other) const {
    for (const TypeInfo* level = this; level; level = level->base)
        if (level == &other) return true;
    return false;
}

bool Types::SetField(Component& component, std::string_view field, const FieldSource& source) {
    return SetFieldOf(component.Type(), component, &TypeInfo::ofComponent, field, source);
}
bool Types::SetField(Asset& asset, std::string_view field, const FieldSource& source) {
    return SetFieldOf(asset.Type(), asset, &TypeInfo::ofAsset, field, source);
}

bool Types::Call(Component& component, std::string_view method, const CallArgument& argument) {
    for (const TypeInfo* level = &component.Type(); level; level = level->base) {
        auto found = std::ranges::find(level->methods, method, &TypeInfo::Method::name);
        if (found != level->methods.end()) return found->call(level->ofComponent(component), argument);
    }
    return false;
}

bool Types::HasMethod(const TypeInfo& type, std::string_view method) {
    for (const TypeInfo* level = &type; level; level = level->base)
        if (std::ranges::find(level->methods, method, &TypeInfo::Method::name) != level->methods.end()) return true;
    return false;
}

bool Types::CheckBases() {
    bool right = true;
    for (const auto& [name, type] : Registered()) {
        const TypeInfo* base = RegisteredBase(*type->type);
        if (!base || type->IsA(*base)) continue;
        Log::Error("{} is registered without its base: write REGISTER({}, {})", name, name, base->name);
        right = false;
    }
    return right;
}
