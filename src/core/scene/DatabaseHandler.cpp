#include "core/scene/DatabaseHandler.h"

REGISTER(DatabaseHandler) {
    FIELDS(databases, golfPlayerTemplate);
}

namespace {
Ref<DatabaseHandler> instance;
}

void DatabaseHandler::OnWake() {
    if (instance) {
        Object().Destroy();
    } else {
        instance = this;
    }
}

const std::vector<Ref<Asset>>& DatabaseHandler::Databases() {
    return instance->databases;
}

IDatabase& DatabaseHandler::FindDatabase(const TypeInfo& type) {
    for (const Ref<Asset>& asset : Databases())
        if (auto* database = dynamic_cast<IDatabase*>(asset.Get()); database && database->HandlesTypeOf(type)) return *database;
    throw std::runtime_error("Resources of type " + type.name + " not found");
}

SceneObject& DatabaseHandler::GetPlayerInstance() {
    return SceneObject::Clone(*instance->golfPlayerTemplate);
}
