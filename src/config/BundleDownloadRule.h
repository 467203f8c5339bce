#pragma once

#include "engine/data/Enumeration.h"

/// How a content pack comes to the device.
enum class BundleDownloadRule { Local, External, ExternalAutoDownloadWifi, ExternalAutoDownloadAlways };
VALUE_NAMES(BundleDownloadRule, Local, External, ExternalAutoDownloadWifi, ExternalAutoDownloadAlways)
