#include "gameplay/ball/ClubStatHandler.h"

#include "config/ConfigurationHandlers.h"
#include "config/handlers/GeneralConfigHandler.h"
#include "engine/objects/TypeInfo.h"

REGISTER(ClubStatAccuracyConfig) {
    Field("Value", &ClubStatAccuracyConfig::Value);
    Field("Malus", &ClubStatAccuracyConfig::Malus);
}
REGISTER(ClubStatParabolicAccuracyConfig) {
    Field("ParabolicCurveMultiplier", &ClubStatParabolicAccuracyConfig::ParabolicCurveMultiplier);
}
REGISTER(ClubStatPowerConfig) {
    Field("Amplitude", &ClubStatPowerConfig::Amplitude);
    Field("AnimationCurve", &ClubStatPowerConfig::AnimationCurve);
}
REGISTER(ClubStatParabolicPowerConfig) {
    Field("AnimationCurve", &ClubStatParabolicPowerConfig::AnimationCurve);
}
REGISTER(ClubStatGuideLineConfig) {
    Field("AlphaColorMultiplier", &ClubStatGuideLineConfig::AlphaColorMultiplier);
    Field("Curve", &ClubStatGuideLineConfig::Curve);
}
REGISTER(ClubStatParabolicGuideLineConfig) {
    Field("ParabolicCurveMultiplier", &ClubStatParabolicGuideLineConfig::ParabolicCurveMultiplier);
    Field("MinPowThresholdEndPoint", &ClubStatParabolicGuideLineConfig::MinPowThresholdEndPoint);
    Field("MaxPowThresholdEndPoint", &ClubStatParabolicGuideLineConfig::MaxPowThresholdEndPoint);
}
REGISTER(ClubStatControlConfig) {
    Field("PowerThreshold", &ClubStatControlConfig::PowerThreshold);
    Field("MinSpeed", &ClubStatControlConfig::MinSpeed);
    Field("MaxSpeed", &ClubStatControlConfig::MaxSpeed);
}
REGISTER(NewClubStatControlConfig) {
    Field("PowerThreshold", &NewClubStatControlConfig::PowerThreshold);
    Field("MinColorSpeed", &NewClubStatControlConfig::MinColorSpeed);
    Field("MaxColorSpeed", &NewClubStatControlConfig::MaxColorSpeed);
    Field("MinLineWidth", &NewClubStatControlConfig::MinLineWidth);
    Field("MaxLineWidth", &NewClubStatControlConfig::MaxLineWidth);
}
REGISTER(ClubStatTables) {
    Field("accuracyConfigList", &ClubStatTables::accuracyConfigList);
    Field("parabolicAccuracyConfigList", &ClubStatTables::parabolicAccuracyConfigList);
    Field("powerConfigList", &ClubStatTables::powerConfigList);
    Field("parabolicPowerConfigList", &ClubStatTables::parabolicPowerConfigList);
    Field("guideLineConfigList", &ClubStatTables::guideLineConfigList);
    Field("guideLineConfigListNEW", &ClubStatTables::guideLineConfigListNEW);
    Field("parabolicGuideLineConfigList", &ClubStatTables::parabolicGuideLineConfigList);
    Field("controlConfigList", &ClubStatTables::controlConfigList);
    Field("newControlConfigList", &ClubStatTables::newControlConfigList);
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
