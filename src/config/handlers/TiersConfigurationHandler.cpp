#include "config/handlers/TiersConfigurationHandler.h"

#include "config/GeneralValues.h"
#include "config/GolfABTests.h"
#include "config/TerrainType.h"
#include "config/document/Sheet.h"
#include "config/player/PlayerData.h"
#include "core/text/Translation.h"
#include "engine/data/Utf8.h"
#include "engine/math/Random.h"
#include "engine/time/Clocks.h"

namespace {

constexpr double populationStaysSeconds = 30;

template <typename T>
T At(const std::vector<T>& list, size_t index) {
    return index < list.size() ? list[index] : T();
}

void ReadOddColumns(const ConfigurationRow& row, TierConfig& tier) {
    const std::string volume = row.GetString("ambienceSoundVolume");
    tier.AmbienceSoundVolume = volume.empty() || volume == "none" ? 0.3f : row.GetFloat("ambienceSoundVolume");
    tier.PlayerLightEnabled = Utf8::EqualIgnoringCase(row.GetString("playerLightEnabled"), "yes");
    const int challenge = row.GetInt("availableForChallenge");
    tier.AvailableForChallenge = challenge > 0;
    tier.isComingSoonInChallenge = challenge == 2;
}

Sheet<TierConfig> TierSheets() {
    const std::string fees = Name(AbTests::tier_fees);
    return Sheet<TierConfig>(std::vector<std::string>{"playerMatchesList", "newPlayerMatchesList"}, Gate::Least)
        .Column("id", &TierConfig::ID)
        .Column("name", &TierConfig::DisplayName)
        .Column("scrollIdx", &TierConfig::ScrollIdx)
        .Column("tierType", &TierConfig::TierType)
        .Column("environment", &TierConfig::Environment)
        .Column("terrainType", &TierConfig::TerrainType)
        .Column("prize", &TierConfig::prizes)
        .Column("prizeAlternatives", &TierConfig::abTestPrizes, fees)
        .Column("fee", &TierConfig::fee)
        .Column("feeAlternatives", &TierConfig::abTestFees, fees)
        .Column("taxes", &TierConfig::Taxes)
        .Column("unlockDifficulty", &TierConfig::UnlockDifficulties)
        .Column("xpRewardWin", &TierConfig::RewardXpWin)
        .Column("matchDuration", &TierConfig::MatchDuration)
        .Column("tierGameplay", &TierConfig::GameplayType)
        .Column("populationThresholds", &TierConfig::PopulationThresholds)
        .Column("populationMultipliers", &TierConfig::PopulationMultipliers)
        .Column("populationRandomPlusPerc", &TierConfig::PopulationRandomPlusPerc)
        .Column("ambienceSoundName", &TierConfig::AmbienceSoundName)
        .Column("bundleName", &TierConfig::PackageName)
        .Column("BloomThreshold", &TierConfig::BloomThreshold)
        .Column("BloomIntensity", &TierConfig::BloomIntensity)
        .Column("maxPlayer", &TierConfig::MaxPlayer)
        .Column("BgColor", &TierConfig::BgColor)
        .Column("BgBoxColor", &TierConfig::BgBoxColor)
        .Column("ImgStrokeColor", &TierConfig::ImgStrokeColor)
        .Column("FontShadowColor", &TierConfig::FontShadowColor)
        .Column("BgBarColor", &TierConfig::BgBarColor)
        .Column("HasBgGradient", &TierConfig::HasBgGradient)
        .Column("BgGradientStartColor", &TierConfig::BgGradientStartColor)
        .Column("BgGradientEndColor", &TierConfig::BgGradientEndColor)
        .Column("InternalTierLogoSpriteName", &TierConfig::InternalTierLogoSpriteName)
        .Column("InternalTierSnapSpriteName", &TierConfig::InternalTierSnapSpriteName)
        .Column("levelLockForTrophies", &TierConfig::LevelLock)
        .Column("freeTicketId", &TierConfig::FreeTicketId)
        .Column("starterKitId", &TierConfig::StarterKitId)
        .Also(ReadOddColumns);
}

}  // namespace

int TierConfig::GetFee() const {
    if (!GolfABTests::IsAbTestActive(AbTests::tier_fees)) return fee;
    return abTestFees.GetGroupValue(GolfABTests::GetGroupForAbTest(AbTests::tier_fees));
}

int TierConfig::GetPrize(int rank) const {
    if (rank < 0) return 0;
    if (!GolfABTests::IsAbTestActive(AbTests::tier_fees)) return At(prizes, rank);
    return At(abTestPrizes.GetGroupValues(GolfABTests::GetGroupForAbTest(AbTests::tier_fees)), rank);
}

int TierConfig::GetTierDisplayPopulation() const {
    const PlayerData* player = PlayerData::Instance();
    const int real = player ? player->GetTierInfo(ID).population : 0;
    if (GeneralValues::IsRealPopulationForced()) return real;

    const double now = RealTime::Now();
    if (lastPopulationTime > 0 && now - lastPopulationTime < populationStaysSeconds) return lastPopulationValue;
    lastPopulationTime = now;
    return lastPopulationValue = ShownFor(real);
}

int TierConfig::ShownFor(int realPopulation) const {
    if (PopulationThresholds.empty()) return realPopulation;
    size_t step = 0;
    while (step + 1 < PopulationThresholds.size() && PopulationThresholds[step] < realPopulation) step++;

    const int base = step == 0 ? PopulationThresholds[0] : realPopulation;
    const int shown = static_cast<int>(static_cast<float>(base) * At(PopulationMultipliers, step));
    const int mostPercent = At(PopulationRandomPlusPerc, step);
    if (mostPercent < 1) return shown;
    return shown + static_cast<int>(static_cast<double>(int64_t{Random::Shared().Whole(0, mostPercent)} * shown) * 0.01);
}

std::string TierConfig::GetTierName() const {
    return Translation::Text(DisplayName + "_title");
}

void TiersConfigurationHandler::OnConfigFileProcessed() {
    TiersConfigByID = TierSheets().ReadTable(&TierConfig::ID);
}
