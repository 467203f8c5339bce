#pragma once

#include <algorithm>
#include <map>
#include <string>
#include <vector>

#include "engine/data/Enumeration.h"
#include "engine/objects/Component.h"

namespace Development {

/// Marks an object with a value of an enumeration, so that all objects with it can be found.
template <typename TagType>
class TagComponent : public Component {
public:
    TagType tagType{};  // set by designers; later through SetTagTypeValue
    std::string tagExtraData;

    TagType TagTypeValue() const { return tagType; }
    void SetTagTypeValue(TagType value) {
        Unregister();
        tagType = value;
        Register();
    }
    /// For a component that has not woken yet.
    void Setup(TagType tag, std::string extraData) {
        tagType = tag;
        tagExtraData = std::move(extraData);
    }

    /// The live components with this tag, in the order in which they woke.
    static std::vector<TagComponent*> FindAll(TagType tag) {
        auto found = ActiveObjects().find(tag);
        return found == ActiveObjects().end() ? std::vector<TagComponent*>{} : found->second;
    }
    static int Count(TagType tag) { return static_cast<int>(FindAll(tag).size()); }

    void OnWake() override { Register(); }
    void OnDestroy() override { Unregister(); }

private:
    static auto& ActiveObjects() {
        static std::map<TagType, std::vector<TagComponent*>> objects;
        return objects;
    }
    void Register() { ActiveObjects()[tagType].push_back(this); }
    void Unregister() {
        auto found = ActiveObjects().find(tagType);
        if (found == ActiveObjects().end()) return;
        std::erase(found->second, this);
        if (found->second.empty()) ActiveObjects().erase(found);
    }
};

enum class Tag { PromoHeaderName = 0, PromoCoins = 1, PromoGems = 2, PromoChests = 3, PromoPrice = 4, PomPrizeName = 5 };
VALUE_NAMES(Tag, PromoHeaderName, PromoCoins, PromoGems, PromoChests, PromoPrice, PomPrizeName)

/// Marks the variable parts of promotion layouts.
class GolfTagComponent final : public TagComponent<Tag> {};

}  // namespace Development
