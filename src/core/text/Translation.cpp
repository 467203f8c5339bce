#include "core/text/Translation.h"

namespace {
Translation::Lookup lookup;
}

void Translation::SetLookup(Lookup newLookup) { lookup = std::move(newLookup); }
bool Translation::IsReady() { return lookup != nullptr; }
std::string Translation::Text(std::string_view key) { return lookup ? lookup(key) : std::string(key); }
