#pragma once

#include <memory>

// clang-format off
#define CONFIGURATION_HANDLERS(Handler)                                           \
    Handler(GeneralConfigHandler, GeneralConfigs)                                 \
    Handler(TiersConfigurationHandler, TiersConfigs)                              \
    Handler(GolfCollectionsConfigurationHandler, CollectionsConfigs)              \
    Handler(CustomizationDataHandler, CustomizationConfigs)                       \
    Handler(EquipmentsConfigurationHandler, EquipmentsConfigs)                    \
    Handler(HoleConfigHandler, HolesConfigs)                                      \
    Handler(MonkeyConfigHandler, MonkeyConfigs)                                   \
    Handler(ClubConfigurationHandler, ClubConfigs)                                \
    Handler(BallPowersConfigsHandler, BallPowersConfigs)                          \
    Handler(XPProgressionConfigurationHandler, XpProgressionConfigs)              \
    Handler(ProductsDataHandler, ProductsDataConfigs)                             \
    Handler(ShopConfigurationHandler, ShopConfigs)                                \
    Handler(BoxesConfigurationHandler, BoxesConfigs)                              \
    Handler(LanguagesConfigurationHandler, LanguagesConfigs)                      \
    Handler(GdprConfigHandler, GdprConfigs)                                       \
    Handler(ExtraProductsConfigHandler, ExtraProductsConfigs)                     \
    Handler(AchievementsConfigurationHandler, AchievementsConfigs)                \
    Handler(LeaderboardsConfigurationHandler, LeaderboardsConfigs)                \
    Handler(LuckyShotConfigHandler, LuckyShotConfigs)                             \
    Handler(SocialConfigurationHandler, SocialConfigHandler)                      \
    Handler(PomConfigurationHandler, PomConfigHandler)                            \
    Handler(PromoExtraDataHandler, PromoExtraDataConfigHandler)                   \
    Handler(CreditsConfigurationHandler, CreditsConfigs)                          \
    Handler(StageDownloadHelperConfigurationHandler, StageDownloadHelperConfigs)  \
    Handler(DailyDealsConfigurationHandler, DailyDealsConfiguration)              \
    Handler(ProductsPlaceholdersHandler, productsPlaceholders)                    \
    Handler(AccuracyFeaturesConfigurationHandler, AccuracyConfigurationHandler)   \
    Handler(GuidelineFeaturesConfigurationHandler, GuidelineConfigurationHandler) \
    Handler(TierStarterKitsConfigurationHandler, TierStarterKitsConfigs)          \
    Handler(SeasonConfigurationHandler, SeasonConfigs)                            \
    Handler(BadgesConfigurationHandler, BadgesConfigs)                            \
    Handler(OddsConfigHandler, OddsConfigs)                                       \
    Handler(ShootoutRingsHandler, ShootoutRings)                                  \
    Handler(NewsfeedConfigHandler, newsfeedConfigHandler)                         \
    Handler(VideoAdsConfigurationHandler, videoAdsConfigurationHandler)           \
    Handler(GolfMissionsConfigurationHandler, MissionsConfigs)                    \
    Handler(GolfPiggyBankConfigurationHandler, golfPiggyBankConfigs)              \
    Handler(RuledActionConfigurationHandler, ruledActionConfigurationHandler)     \
    Handler(ConsentsConfigurationHandler, consentsConfigurationHandler)           \
    Handler(LobbyButtonExtraDataHandler, lobbyButtonExtraDataHandler)             \
    Handler(AdjustEventsHandler, adjustEventsHandler)
// clang-format on

#define DECLARE_HANDLER(Type, field) class Type;
CONFIGURATION_HANDLERS(DECLARE_HANDLER)
#undef DECLARE_HANDLER

/// What the features read the configuration from: one handler for each group of sheets. Include the handler's own header to use it.
/// Never null: before the first configuration they are empty.
class ConfigurationHandlers {
public:
#define HANDLER_FIELD(Type, field) std::shared_ptr<Type> field;
    CONFIGURATION_HANDLERS(HANDLER_FIELD)
#undef HANDLER_FIELD

    ConfigurationHandlers();
    ~ConfigurationHandlers();

    /// Makes every handler anew from the sheets in use, in the order above: a handler may read those before it.
    void InitializeHandlers();

    /// The handlers of the running game. While they are being built, each field turns to the new configuration in its turn.
    static ConfigurationHandlers& Current();

private:
    template <typename Handler>
    void Build(std::shared_ptr<Handler>& field, const char* name);
};
