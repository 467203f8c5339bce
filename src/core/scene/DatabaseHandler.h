#pragma once

#include "core/scene/Database.h"
#include "engine/objects/Component.h"

/// Finds the databases of the game by their class or by what they hold. One stands in the scenes: a second one destroys its object.
class DatabaseHandler final : public Component {
public:
    std::vector<Ref<Asset>> databases;  // searched in this order
    Ref<SceneObject> golfPlayerTemplate;

    /// Throws when there is none.
    template <typename T>
    static T& GetDatabaseOfType() {
        for (const Ref<Asset>& database : Databases())
            if (T* found = dynamic_cast<T*>(database.Get())) return *found;
        throw std::runtime_error(TypeOf<T>().name + " not found");
    }

    /// All of the first database that holds this type; throws when there is none.
    template <typename T>
    static std::vector<T*> GetAllResourcesOfType() {
        std::vector<T*> all;
        for (Tracked* resource : FindDatabase(TypeOf<T>()).GetAllResources())
            if (T* wanted = dynamic_cast<T*>(resource)) all.push_back(wanted);
        return all;
    }

    /// A new participant of a match.
    static SceneObject& GetPlayerInstance();

    void OnWake() override;

private:
    static const std::vector<Ref<Asset>>& Databases();
    static IDatabase& FindDatabase(const TypeInfo& type);
};
