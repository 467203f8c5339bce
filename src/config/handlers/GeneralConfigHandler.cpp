/*
 * Keeps loose settings as JSON values by key and converts them to the type a caller asks for only
 * when they are read. Values that differ between test groups are stored as objects, and
 * GetAbTestedValueRaw picks the member for the player's group before the typed getters parse it.
 * Points by shot count and the login prize are loaded alongside. The prize is chosen once at load
 * and must be chosen again through SaveLoginPrizeInfo when the groups change.
 */
#include "config/handlers/GeneralConfigHandler.h"

#include <cmath>
#include <limits>

#include "config/GolfABTests.h"
#include "config/document/CellText.h"
#include "config/document/ConfigurationParser.h"
#include "engine/data/Json.h"
#include "engine/data/Log.h"
#include "engine/data/Numbers.h"
#include "engine/data/Utf8.h"

// The header only declares Json, so the constructor and destructor are defined here, where the
// type is complete and the table of values can be built and destroyed.
GeneralConfigHandler::GeneralConfigHandler() = default;
GeneralConfigHandler::~GeneralConfigHandler() = default;

void GeneralConfigHandler::OnConfigFileProcessed() {
    isLoaded = true;
    for (const auto& row : ConfigurationParser::GetList("generalList")) {
        Json values = row->GetAllDataObject();
        // Names are trimmed before they are added, so two that differ only in outer spaces count
        // as the same key. The values can be moved out because the object is this loop's own.
        for (Json::Member& value : values.Members())
            if (std::string key(Utf8::Trimmed(value.name)); !generalDictionary.AddUnique(key, std::move(value.value)))
                Log::Warning("Sheet generalList: {} stands there twice, the first value counts", key);
        // If several rows have this column, the last one wins, unlike the keys above.
        if (row->Has("facebookLoginBonus")) facebookLoginBonus = row->GetABTestValue(Name(AbTests::fb_login_prize), "facebookLoginBonus");
    }
    for (const auto& row : ConfigurationParser::GetList("pointsList"))
        pointsByShotsCount.try_emplace(row->GetInt("shots"), row->GetInt("points"));
    SaveLoginPrizeInfo();
}

std::string GeneralConfigHandler::GetStringValue(std::string_view key, std::string_view defaultValue) const {
    const Json* value = Find(key);
    return value ? CellText::Of(*value) : std::string(defaultValue);
}

int GeneralConfigHandler::GetIntValue(std::string_view key, int defaultValue) const {
    const Json* value = Find(key);
    if (!value) return defaultValue;
    switch (value->GetKind()) {
        case Json::Kind::Text: return Numbers::ParseInt(value->AsText()).value_or(defaultValue);
        // A switch counts as 1 or 0.
        case Json::Kind::Switch: return value->AsSwitch();
        case Json::Kind::Whole:
        case Json::Kind::Fraction: {
            const double number = std::nearbyint(value->AsNumber());
            // The range is checked while the number is still a double, since converting one that
            // doesn't fit an int is undefined. So 3000000000 gives the default. Rounding comes
            // first: 2.5 becomes 2 and 3.5 becomes 4.
            const bool fits = number >= std::numeric_limits<int>::min() && number <= std::numeric_limits<int>::max();
            return fits ? static_cast<int>(number) : defaultValue;
        }
        default: return defaultValue;
    }
}

float GeneralConfigHandler::GetFloatValue(std::string_view key, float defaultValue) const {
    const Json* value = Find(key);
    if (!value) return defaultValue;
    if (value->IsText()) return Numbers::ParseSingle(value->AsText()).value_or(defaultValue);
    if (value->GetKind() == Json::Kind::Switch) return value->AsSwitch();
    return static_cast<float>(value->AsNumber(defaultValue));
}

bool GeneralConfigHandler::GetBoolValue(std::string_view key, bool defaultValue) const {
    return CellText::ToBoolWord(GetStringValue(key)).value_or(defaultValue);
}

std::vector<int> GeneralConfigHandler::GetIntArray(std::string_view key, char delimiter) const {
    return CellText::ToIntList(GetStringValue(key), delimiter);
}

int GeneralConfigHandler::GetIntAbTestedValue(std::string_view key, int defaultValue) const {
    // Three outcomes need to be told apart. No text means the key is missing; empty text means a
    // plain value, or a group without its own, and goes on to GetIntValue, which gives the default
    // for an object; other text is the group's value and is parsed here.
    std::optional<std::string> text = GetAbTestedValueRaw(key);
    if (!text) return defaultValue;
    return text->empty() ? GetIntValue(key, defaultValue) : Numbers::ParseInt(*text).value_or(defaultValue);
}

bool GeneralConfigHandler::GetBoolAbTestedValue(std::string_view key, bool defaultValue) const {
    std::optional<std::string> text = GetAbTestedValueRaw(key);
    if (!text) return defaultValue;
    return text->empty() ? GetBoolValue(key, defaultValue) : CellText::ToBoolWord(*text).value_or(defaultValue);
}

GroupShopRevampTypes GeneralConfigHandler::GetGroupShopRevampTypes() const {
    return static_cast<GroupShopRevampTypes>(GetIntAbTestedValue("groupShopRevampType", GetIntValue("groupShopRevampType", 0)));
}

int GeneralConfigHandler::GetPointsByShotsCount(int shotsCount) const {
    auto found = pointsByShotsCount.find(shotsCount);
    return found == pointsByShotsCount.end() ? 0 : found->second;
}

void GeneralConfigHandler::SaveLoginPrizeInfo() {
    // Without a bonus column the prize keeps its zeros.
    if (!facebookLoginBonus) return;
    std::vector<int> prize = facebookLoginBonus->GetGroupValues(GolfABTests::GetGroupForAbTest(AbTests::fb_login_prize));
    // Ensures that both entries exist: a shorter list is filled up with zeros, so a lone 5 becomes
    // product 5 with amount 0, and a longer one is cut.
    prize.resize(2);
    loginPrizeInfo = {prize[0], prize[1]};
}

const Json* GeneralConfigHandler::Find(std::string_view key) const {
    return generalDictionary.Find(key);
}

std::optional<std::string> GeneralConfigHandler::GetAbTestedValueRaw(std::string_view key) const {
    const Json* value = Find(key);
    if (!value) return std::nullopt;
    if (!value->IsObject()) return "";
    // The object's "name" member tells which test it belongs to, and the player's group in that
    // test is the key of the member to take.
    const Json* forGroup = value->Find(GolfABTests::GetGroupOrControl((*value)["name"].AsText()));
    return forGroup ? CellText::Of(*forGroup) : "";
}
