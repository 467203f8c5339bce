#include "bots/MonkeyBrain.h"

#include "config/ConfigurationHandlers.h"
#include "engine/objects/TypeInfo.h"

REGISTER(MonkeyBrain) {
    FIELDS(Type, ClubPower, RaysCount, RaycastMaxDistance, RaycastMaxHalfAngle, AddForwardRay, MinForce, MaxForce, shotDistanceThreshold,
           shotDistanceThresholdOnSand, SaveWrongShotRate, MaxAdditiveShots, MaxTotalDistanceError);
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
