#pragma once

#include <map>
#include <string>
#include <string_view>

#include "core/persistence/PersistentValue.h"

namespace Corvalen::Persistence {

/// The keys of a domain with their values, each in its own encoded form.
using DomainValues = std::map<std::string, std::string, std::less<>>;

/// The compact binary form in which values are stored. Reading throws std::runtime_error on anything malformed.
namespace MessagePack {

std::string Write(const PersistentValue& value);
PersistentValue Read(std::string_view bytes);
std::string WriteMap(const DomainValues& values);
DomainValues ReadMap(std::string_view bytes);

}  // namespace MessagePack
}  // namespace Corvalen::Persistence
