#pragma once

#include <functional>
#include <map>
#include <string>

#include "MeshBuilder.h"
#include "Palette.h"

using Model = std::function<void(MeshBuilder&, const Palette&)>;

/// What stands beside the way only to be looked at, by the names that courses use: each hole is known by some of it.
/// It faces backwards, towards the tee.
const std::map<std::string, Model>& Scenery();
