// What loading the configuration promises: little more than reading its text, and a small part of a phone's memory.

#include <sys/resource.h>

#include "Ratio.h"
#include "config/ConfigurationFiles.h"
#include "config/ConfigurationHandlers.h"
#include "config/document/ConfigurationParser.h"
#include "engine/data/Json.h"
#include "engine/storage/Files.h"

namespace {

double PeakMegabytes() {
    rusage usage{};
    getrusage(RUSAGE_SELF, &usage);
    return static_cast<double>(usage.ru_maxrss) / 1024;
}

void Load(const std::string& text, ConfigurationHandlers& handlers) {
    const auto document = std::make_shared<const Json>(*Json::Parse(text));
    ConfigurationParser::Initialize(std::shared_ptr<const Json>(document, &(*document)["gameConfig"]));
    VersionMatrix::Rebuild();
    handlers.InitializeHandlers();
}

}  // namespace

int main() {
    Files::SetGameFolder(ASSETS);
    const double before = PeakMegabytes();
    ConfigurationHandlers handlers;
    {
        ConfigurationFiles files;
        files.LoadBuiltIn();
        Load(files.Text(ConfigurationFiles::GAME_CONFIG_FILE), handlers);
    }
    Ratios ratios;
    ratios.AtMost("megabytes that a load takes at its peak", PeakMegabytes() - before, 60);

    const std::string text = *Files::Read(Files::GameFolder() + "/config/GameConfiguration.json");
    double parse = ratios.Time([&] { Json::Parse(text); });
    double load = ratios.Time([&] { Load(text, handlers); });
    ratios.AtMost("loading the configuration with all handlers / parsing its text", load / parse, 3);
    return ratios.Result();
}
