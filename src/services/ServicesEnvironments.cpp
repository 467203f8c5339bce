#include "services/ServicesEnvironments.h"

#include "engine/data/Utf8.h"
#include "engine/storage/Settings.h"

static std::string KeyOf(ServicesEnvironments::Service service) {
    return Utf8::Lower(Name(service)) + "_ppk_env";
}

ServicesEnvironments::ServiceEnvironment ServicesEnvironments::GetEnvironment(Service service) {
    const auto found = environments.find(service);
    return found == environments.end() ? ServiceEnvironment::Live : found->second;
}

void ServicesEnvironments::SetEnvironmentForService(Service service, ServiceEnvironment newEnvironment) {
    environments[service] = newEnvironment;
    Settings::Player().SetText(KeyOf(service), Name(newEnvironment));
}

void ServicesEnvironments::LetDevelopersChoose() {
    isForSureNotLive = true;
    for (const Service service : AllValues<Service>()) {
        const bool isDevelopment = Settings::Player().GetText(KeyOf(service), "Development") == "Development";
        environments[service] = isDevelopment ? ServiceEnvironment::Development : ServiceEnvironment::Live;
    }
}
