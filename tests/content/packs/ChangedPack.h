#pragma once

#include <algorithm>
#include <string>

#include "content/packs/Pack.h"
#include "content/packs/PackManifest.h"
#include "server/files/FileServer.h"

/// Puts a new version of a pack up, as its makers would: one file in it is another one.
inline void PublishChanged(FileServer& server, const std::string& packsFolder, const std::string& category, const std::string& bundle,
                           const std::string& file, const std::string& content) {
    using namespace Corvalen::ZOAssetBundles;
    std::vector<std::pair<std::string, std::string>> files;
    const std::shared_ptr<const Pack> old = Pack::Open(packsFolder + "/" + category + "/" + bundle);
    for (const Pack::Entry& entry : old->Entries()) files.emplace_back(entry.name, entry.name == file ? content : std::string(entry.bytes));
    const std::string bytes = Pack::Make(files), hash = Pack::Parse(bytes, bundle)->Hash();
    CategoryManifest manifest = *CategoryManifest::Read(*Pack::Open(packsFolder + "/" + category + "/" + category));
    manifest.packs[bundle].hash = hash;

    const std::string place = std::string(FileServer::packsPlace) + "/" + category + "/";
    server.Write(place + bundle, bytes);
    server.Write(place + bundle + ".manifest", ZOAssetBundlesManifestUtils::ToText(hash));
    server.Write(place + category, Pack::Make({{CategoryManifest::fileName, manifest.ToText()}}));
}
