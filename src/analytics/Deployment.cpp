#include "analytics/Deployment.h"

#include <algorithm>

#include "config/build/BuildConfigurationHandling.h"
#include "core/platform/PluginsUtils.h"
#include "engine/data/Json.h"
#include "engine/data/Log.h"
#include "engine/storage/Files.h"

namespace {

constexpr const char* urlStrategy = "india";

/// Five numbers above 0, or none.
std::vector<std::int64_t> ReadSecret(const Json& numbers) {
    constexpr size_t count = 5;
    std::vector<std::int64_t> secret;
    for (const Json& number : numbers.Items()) secret.push_back(number.AsWhole());
    const bool isValid = secret.size() == count && std::ranges::all_of(secret, [](std::int64_t number) { return number > 0; });
    return isValid ? secret : std::vector<std::int64_t>();
}

std::optional<Deployment> Read(const std::string& text) {
    const bool isInProduction = !PluginsUtils::IsDevelopmentBuild();
    const Json all = Json::Parse(text).value_or(Json());
    const Json &keys = all[isInProduction ? "production" : "development"], &attribution = all["attribution"];
    const std::string &apiKey = keys["apiKey"].AsText(), &hmacKey = keys["hmacKey"].AsText(), &host = all["hostSuffix"].AsText();
    if (apiKey.empty() || hmacKey.empty() || host.empty()) {
        Log::Error("analytics.json lacks a key or the host");
        return {};
    }
    return Deployment{.events = {"https://" + apiKey + host, apiKey, hmacKey},
                      .attribution = {.appToken = attribution["appToken"].AsText(),
                                      .inProduction = isInProduction,
                                      .secret = ReadSecret(attribution["secret"]),
                                      .urlStrategy = urlStrategy}};
}

}  // namespace

std::optional<Deployment> Deployment::Find() {
    constexpr std::string_view thisMachine = "http://127.0.0.1:";
    const BuildConfigurationHandling::Value& files = BuildConfigurationHandling::ConfigurationData;
    const std::string address = files ? files->GetCurrentValue() : "";
    if (address.starts_with(thisMachine))
        return Deployment{.events = {address + EventBatch::practicePlace, EventBatch::practiceKey, EventBatch::practiceKey},
                          .attribution = {.appToken = EventBatch::practiceKey, .urlStrategy = urlStrategy}};
    const std::optional<std::string> agreed = Files::Read(Files::GameFolder() + "/analytics.json");
    return agreed ? Read(*agreed) : std::nullopt;
}
