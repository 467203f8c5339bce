#include "gameplay/ball/ClubStatHandler.h"

#include "config/ConfigurationHandlers.h"
#include "config/handlers/GeneralConfigHandler.h"
#include "engine/objects/TypeInfo.h"

REGISTER(ClubStatAccuracyConfig) {
    FIELDS(Value, Malus);
}
REGISTER(ClubStatParabolicAccuracyConfig) {
    FIELDS(ParabolicCurveMultiplier);
}
REGISTER(ClubStatPowerConfig) {
    FIELDS(Amplitude, AnimationCurve);
}
REGISTER(ClubStatParabolicPowerConfig) {
    FIELDS(AnimationCurve);
}
REGISTER(ClubStatGuideLineConfig) {
    FIELDS(AlphaColorMultiplier, Curve);
}
REGISTER(ClubStatParabolicGuideLineConfig) {
    FIELDS(ParabolicCurveMultiplier, MinPowThresholdEndPoint, MaxPowThresholdEndPoint);
}
REGISTER(ClubStatControlConfig) {
    FIELDS(PowerThreshold, MinSpeed, MaxSpeed);
}
REGISTER(NewClubStatControlConfig) {
    FIELDS(PowerThreshold, MinColorSpeed, MaxColorSpeed, MinLineWidth, MaxLineWidth);
}
REGISTER(ClubStatTables) {
    FIELDS(accuracyConfigList, parabolicAccuracyConfigList, powerConfigList, parabolicPowerConfigList, guideLineConfigList,
           guideLineConfigListNEW, parabolicGuideLineConfigList, controlConfigList, newControlConfigList);
}
REGISTER(ClubStatHandler) {}

namespace {

const ClubStatTables& Tables() {
    static const ClubStatTables none;
    static Ref<ClubStatTables> tables;
    if (!tables) tables = Assets::Find<ClubStatTables>("ClubStats");
    return tables ? *tables : none;
}

/// False, and the selection stays, for a level that the table doesn't have.
template <typename Config>
bool Select(const std::vector<Config>& table, int index, Config& selection) {
    if (index < 0 || index >= static_cast<int>(table.size())) return false;
    selection = table[static_cast<size_t>(index)];
    return true;
}

}  // namespace

void ClubStatHandler::OnWake() {
    useNewGuidelineSimple = ConfigurationHandlers::Current().GeneralConfigs->GetBoolValue("useNewGuidelineSimple", false);
    for (ClubStatType stat : {ClubStatType::Accuracy, ClubStatType::Power, ClubStatType::Guideline}) SetClubConfig(stat, 0);
    Select(Tables().controlConfigList, 0, ControlConfig);
    Select(Tables().newControlConfigList, 0, NewControlConfig);
}

void ClubStatHandler::SetClubConfig(ClubStatType stat, int index) {
    const ClubStatTables& tables = Tables();
    switch (stat) {
        case ClubStatType::Accuracy:
            Select(tables.accuracyConfigList, index, AccuracyConfig);
            Select(tables.parabolicAccuracyConfigList, index, ParabolicAccuracyConfig);
            break;
        case ClubStatType::Power:
            CurrentClubStatsPower = index;
            Select(tables.powerConfigList, index, PowerConfig);
            Select(tables.parabolicPowerConfigList, index, ParabolicPowerConfig);
            break;
        case ClubStatType::Guideline:
            if (Select(useNewGuidelineSimple ? tables.guideLineConfigListNEW : tables.guideLineConfigList, index, GuideLineConfig))
                GuidelineIndex = index;
            Select(tables.parabolicGuideLineConfigList, index, ParabolicGuideLineConfig);
            break;
        case ClubStatType::Control: break;  // the same for all clubs
    }
}

const ClubStatPowerConfig* ClubStatHandler::GetPowerConfigByIndex(int index) const {
    const auto& table = Tables().powerConfigList;
    return index >= 0 && index < static_cast<int>(table.size()) ? &table[static_cast<size_t>(index)] : nullptr;
}
