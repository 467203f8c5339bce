#include "services/consents/ConsentParameters.h"

#include "config/GolfABTests.h"
#include "config/document/CellText.h"
#include "config/handlers/PlatformServicesHandlers.h"
#include "engine/data/Json.h"
#include "engine/data/Numbers.h"

namespace Orv_Consents {

namespace {

/// The first row of a sheet. What it doesn't hold stays as it is.
class Row {
public:
    explicit Row(const std::shared_ptr<const Json>& row) : row(row ? *row : Json()) {}

    void Read(std::string_view column, std::string& value) const {
        if (const Json* cell = Find(column)) value = CellText::Of(*cell);
    }
    void Read(std::string_view column, float& value) const {
        if (const Json* cell = Find(column)) value = Numbers::ParseSingle(CellText::Of(*cell)).value_or(value);
    }
    void Read(std::string_view column, int& value) const {
        if (const Json* cell = Find(column)) value = Numbers::ParseInt(CellText::Of(*cell)).value_or(value);
    }
    void Read(std::string_view column, bool& value) const {
        const Json* cell = Find(column);
        if (!cell) return;
        value = cell->GetKind() == Json::Kind::Switch ? cell->AsSwitch() : CellText::ToTestedSwitch(CellText::Of(*cell), value);
    }

private:
    /// What stands there for the player's group, when the value is being tested.
    const Json* Find(std::string_view column) const {
        const Json* cell = row.Find(column);
        if (cell && cell->IsObject() && cell->Has("name")) {
            const Json* ofGroup = cell->Find(GolfABTests::GetGroupOrControl((*cell)["name"].AsText()));
            cell = ofGroup ? ofGroup : cell->Find(GolfABTests::ControlGroupName);
        }
        return cell && !cell->IsNull() ? cell : nullptr;
    }

    const Json row;
};

}  // namespace

ConsentParameters ConsentParameters::Read(const ConsentsConfigurationHandler& configuration) {
    ConsentParameters all;
    const Row general(configuration.generalParameters);
    general.Read("developmentUrl", all.general.DevelopmentUrl);
    general.Read("productionUrl", all.general.ProductionUrl);
    general.Read("fetchRequestTimeoutSeconds", all.general.FetchRequestTimeoutSeconds);
    general.Read("isGameWithRewardedVideos", all.general.IsGameWithRewardedVideos);
    general.Read("isGameWithInterstitials", all.general.IsGameWithInterstitials);

    const Row policy(configuration.privacyPolicyParameters);
    policy.Read("isEnabledAndroid_GdprCountries", all.privacyPolicy.IsEnabled_GdprCountries);
    policy.Read("isEnabledAndroid_NonGdprCountries", all.privacyPolicy.IsEnabled_NonGdprCountries);
    policy.Read("repetitionsMaxTimes", all.privacyPolicy.RepetitionsMaxTimes);
    policy.Read("repetitionsSessionsInterval", all.privacyPolicy.RepetitionsSessionsInterval);

    const Row ads(configuration.targetedAdsParameters);
    ads.Read("isEnabledAndroid", all.targetedAds.IsEnabled);
    ads.Read("denialTakesToVideo", all.targetedAds.DenialTakesToVideo);
    ads.Read("repetitionsRequestsInterval", all.targetedAds.RepetitionsRequestsInterval);
    return all;
}

}  // namespace Orv_Consents
