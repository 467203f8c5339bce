#include "config/BuiltInConfiguration.h"

#include "config/ConfigurationHandlers.h"
#include "config/ConfigurationManager.h"
#include "config/document/ConfigurationParser.h"

void UseBuiltInConfiguration() {
    ConfigurationManager::ParseJSONStatic();
    VersionMatrix::Rebuild();
    ConfigurationHandlers::Current().InitializeHandlers();
}
