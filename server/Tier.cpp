#include "server/Tier.h"

#include <algorithm>

namespace {

constexpr size_t HolesOfAMatch = 3;
constexpr const char* TierSheets[] = {"playerMatchesList", "newPlayerMatchesList"};
constexpr const char* HoleSheets[] = {"holes", "newHoles", "shootoutHoles", "luckyShotHoles", "newLuckyShotHoles"};

Tier Read(const Sheets::Row& row) {
    return {
        .id = row.Number("id"),
        .environment = row.Number("environment"),
        .fee = row.Number("fee"),
        .freeTicket = row.Number("freeTicketId"),
        .levelNeeded = row.Number("levelLockForTrophies"),
        .seats = std::clamp(row.Number("maxPlayer", 6), 1, 6),
        .type = row.Number("tierType", 1),
        .isRush = row.Text("tierGameplay") == "rush",
        .terrain = row.Text("terrainType"),
        .isForRooms = row.Number("availableForChallenge") == 1,
        .duration = static_cast<double>(row.Number("matchDuration", 240)),
        .prizes = row.Numbers("prize"),
        .experience = row.Numbers("xpRewardWin"),
        .stepsToWin = row.Numbers("unlockDifficulty"),
    };
}

}  // namespace

int HardestFor(const Sheets& sheets, int level) {
    int hardest = 1;
    for (const Sheets::Row& row : sheets.Rows("holesToDownloadPerPlayerLevel"))
        if (row.Number("playerLevel") <= level) hardest = row.Number("difficultyOfHolesToDownload", hardest);
    return hardest;
}

std::vector<Tier> Tier::All(const Sheets& sheets) {
    std::vector<Tier> all;
    for (const char* sheet : TierSheets)
        for (const Sheets::Row& row : sheets.Rows(sheet))
            if (!row.IsHidden()) all.push_back(Read(row));
    return all;
}

std::optional<Tier> Tier::Find(const Sheets& sheets, int id) {
    for (Tier& tier : All(sheets))
        if (tier.id == id) return tier;
    return std::nullopt;
}

namespace {

/// Those of a land that a player of this level has on the device.
struct OpenHoles {
    std::vector<int> fitting, others;  // made for this kind of match, or for the other one

    OpenHoles(const Tier& tier, const Sheets& sheets, int level) {
        const int hardest = HardestFor(sheets, level);
        for (const char* sheet : {"holes", "newHoles"}) {
            for (const Sheets::Row& row : sheets.Rows(sheet)) {
                const int difficulty = row.Number("difficulty");
                if (row.IsHidden() || row.Number("envID") != tier.environment || difficulty < 1 || difficulty > hardest) continue;
                const bool isForRush = row.Text("holeTemplateName").find("_rush_") != std::string::npos;
                (isForRush == tier.isRush ? fitting : others).push_back(row.Number("id"));
            }
        }
    }
};

}  // namespace

std::vector<int> Tier::DrawHoles(const Sheets& sheets, int lowestLevel, std::mt19937& random) const {
    auto [holes, others] = OpenHoles(*this, sheets, lowestLevel);
    std::ranges::shuffle(holes, random);
    std::ranges::shuffle(others, random);
    holes.insert(holes.end(), others.begin(), others.end());
    if (holes.size() > HolesOfAMatch) holes.resize(HolesOfAMatch);
    return holes;
}

int Tier::CountHoles(const Sheets& sheets, int level) const {
    const OpenHoles open(*this, sheets, level);
    return static_cast<int>(open.fitting.size() + open.others.size());
}

int Tier::ShootoutHole(const Sheets& sheets) const {
    const Sheets::Row* row = sheets.Find("shootoutHoles", "envID", std::to_string(environment));
    return row ? row->Number("id") : 0;
}

int ParOfHole(const Sheets& sheets, int hole) {
    for (const char* sheet : HoleSheets)
        if (const Sheets::Row* row = sheets.Find(sheet, "id", std::to_string(hole))) return row->Number("par");
    return 0;
}
