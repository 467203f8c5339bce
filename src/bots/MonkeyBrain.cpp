#include "bots/MonkeyBrain.h"

#include "config/ConfigurationHandlers.h"
#include "engine/objects/TypeInfo.h"

REGISTER(MonkeyBrain) {
    Field("Type", &MonkeyBrain::Type);
    Field("ClubPower", &MonkeyBrain::ClubPower);
    Field("RaysCount", &MonkeyBrain::RaysCount);
    Field("RaycastMaxDistance", &MonkeyBrain::RaycastMaxDistance);
    Field("RaycastMaxHalfAngle", &MonkeyBrain::RaycastMaxHalfAngle);
    Field("AddForwardRay", &MonkeyBrain::AddForwardRay);
    Field("MinForce", &MonkeyBrain::MinForce);
    Field("MaxForce", &MonkeyBrain::MaxForce);
    Field("shotDistanceThreshold", &MonkeyBrain::shotDistanceThreshold);
    Field("shotDistanceThresholdOnSand", &MonkeyBrain::shotDistanceThresholdOnSand);
    Field("SaveWrongShotRate", &MonkeyBrain::SaveWrongShotRate);
    Field("MaxAdditiveShots", &MonkeyBrain::MaxAdditiveShots);
    Field("MaxTotalDistanceError", &MonkeyBrain::MaxTotalDistanceError);
}

const MonkeyConfig& MonkeyBrain::Config() const {
    return ConfigurationHandlers::Current().MonkeyConfigs->GetNew(Type);
}

const MonkeyBrain& MonkeyBrain::GetBrainByDifficulty(BotLevel level) {
    const MonkeyBrain* best = nullptr;
    for (const MonkeyBrain* brain : Assets::All<MonkeyBrain>())
        if (brain->Type == level || (brain->Type < level && (!best || brain->Type > best->Type))) best = brain;
    if (best) return *best;
    static const MonkeyBrain plain;
    return plain;
}
