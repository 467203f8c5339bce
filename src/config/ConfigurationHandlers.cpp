#include "config/ConfigurationHandlers.h"

#include <deque>
#include <exception>
#include <utility>

#include "config/handlers/BoxesConfigurationHandler.h"
#include "config/handlers/ClubConfigurationHandler.h"
#include "config/handlers/CustomizationDataHandler.h"
#include "config/handlers/DailyDealsConfigurationHandler.h"
#include "config/handlers/GameplayFeaturesHandlers.h"
#include "config/handlers/GeneralConfigHandler.h"
#include "config/handlers/GoalsConfigurationHandlers.h"
#include "config/handlers/HoleConfigHandler.h"
#include "config/handlers/LanguagesConfigurationHandler.h"
#include "config/handlers/LeaderboardsConfigurationHandler.h"
#include "config/handlers/LuckyShotConfigHandler.h"
#include "config/handlers/MonkeyConfigHandler.h"
#include "config/handlers/PlatformServicesHandlers.h"
#include "config/handlers/ProductsDataHandler.h"
#include "config/handlers/ProgressionConfigurationHandlers.h"
#include "config/handlers/PromotionsConfigurationHandlers.h"
#include "config/handlers/SeasonConfigurationHandler.h"
#include "config/handlers/ShootoutRingsHandler.h"
#include "config/handlers/ShopConfigurationHandler.h"
#include "config/handlers/SocialConfigurationHandler.h"
#include "config/handlers/StageDownloadHelperConfigurationHandler.h"
#include "config/handlers/TierStarterKitsConfigurationHandler.h"
#include "config/handlers/TiersConfigurationHandler.h"
#include "config/handlers/VideoAdsConfigurationHandler.h"
#include "engine/data/Log.h"

namespace {

ConfigurationHandlers* current = nullptr;

// Screens may still show records of an older configuration, so handlers stay for some loads after they were replaced.
#define ONE_HANDLER(Type, field) +1
constexpr size_t loadsKept = 8, replacedHandlersKept = loadsKept * (CONFIGURATION_HANDLERS(ONE_HANDLER));
#undef ONE_HANDLER

std::deque<std::shared_ptr<ConfigHandler>>& Replaced() {
    static std::deque<std::shared_ptr<ConfigHandler>> replaced;
    return replaced;
}

}  // namespace

ConfigurationHandlers::ConfigurationHandlers() {
#define EMPTY_HANDLER(Type, field) field = std::make_shared<Type>();
    CONFIGURATION_HANDLERS(EMPTY_HANDLER)
#undef EMPTY_HANDLER
}

ConfigurationHandlers::~ConfigurationHandlers() {
    if (current == this) current = nullptr;
}

ConfigurationHandlers& ConfigurationHandlers::Current() {
    static ConfigurationHandlers beforeTheFirst;  // all empty
    return current ? *current : beforeTheFirst;
}

void ConfigurationHandlers::InitializeHandlers() {
    current = this;
#define BUILD_HANDLER(Type, field) Build(field, #Type);
    CONFIGURATION_HANDLERS(BUILD_HANDLER)
#undef BUILD_HANDLER
}

template <typename Handler>
void ConfigurationHandlers::Build(std::shared_ptr<Handler>& field, const char* name) {
    auto handler = std::make_shared<Handler>();
    try {
        handler->OnConfigFileProcessed();
    } catch (const std::exception& fault) {
        Log::Error("{} stays as far as it came: {}", name, fault.what());
    }
    Replaced().push_back(std::exchange(field, std::move(handler)));
    if (Replaced().size() > replacedHandlersKept) Replaced().pop_front();
}
