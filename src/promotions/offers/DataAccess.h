#pragma once

#include <map>
#include <set>
#include <span>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/data/Json.h"
#include "engine/objects/Asset.h"
#include "promotions/offers/OnMistake.h"
#include "promotions/offers/PropertyValue.h"

class Component;

namespace Corvalen::PromoSystem {

class DataAccessDelegate;
class PromoEventDispatcher;

/// A value that depends on the player: a small tree of questions, written as JSON with the names of its nodes' fields.
struct DataAccess {
    std::string PropertyName;
    std::string jsonSerializedData;
    std::string serializedData = {};  // the older form, which counts where there is no JSON
    Json tree = {};                   // once it is loaded
    std::string_view field;           // of the asset that it belongs to

    /// What isn't written as a tree tells so, and has no answer for anybody.
    void Load(const OnMistake& tell);
    /// The same for one of an asset's properties, of which campaigns may set these. Each answer is tried on an asset of the same type.
    using Fields = std::span<const std::pair<std::string_view, std::string_view>>;  // properties and their fields
    void Load(Asset& owner, Fields fields, Asset& trial);
    /// The questions whose answers stay.
    std::vector<std::string> PersistenceKeys() const;
    std::vector<int> MethodIds() const;

    /// Sets a field to an answer, as if designers had written it there. False when there is no such field.
    static bool Write(const Json& answer, std::string_view field, Component& target);
};

/// Answers the questions of campaigns about the player. A question with a PersistenceKey is asked once: its answer stays, over restarts,
/// until one of its events happens.
class DataAccessPersistenceManager final : public Tracked {
public:
    DataAccessPersistenceManager(PromoEventDispatcher& events, DataAccessDelegate& player) : events(events), player(player) {}

    /// What the tree has for this player; null for nothing.
    const Json& Resolve(const Json& node);
    /// The same for one property of an asset, which takes the value. False when it has no tree, or the tree has nothing for this player.
    bool Process(const std::vector<DataAccess>& accesses, std::string_view property, Asset& target);

    Json SavePersistenceKeys(const std::set<std::string>& keys) const;
    void LoadPersistenceKeys(const Json& stored);

private:
    struct PersistenceInfo {
        std::vector<std::string> resetEvents;
        PropertyValue value;
    };
    PropertyValue GetPersistenceKeyValue(const Json& node);
    void StoreDataAccessPersistenceInfo(const std::string& key, PersistenceInfo info);
    void ResetEventReceived(const std::string& event);

    PromoEventDispatcher& events;
    DataAccessDelegate& player;
    std::map<std::string, PersistenceInfo> dataAccessPersistenceInfo;
};

}  // namespace Corvalen::PromoSystem
