/*
 * Reads and writes the two kinds of text that tell the hashes of packs. A category's manifest has
 * a line for each pack, "hash name dependency dependency", which ToText writes and Read takes
 * apart and checks with IsHash and Pack::IsName. The text for a single pack is nested by
 * indentation, and its hash is found by the path Hashes, AssetFileHash, Hash. That hash comes back
 * trimmed but unchecked, so a caller that needs a proper one must ask IsHash.
 */
#include "content/packs/PackManifest.h"

#include <algorithm>

#include "content/packs/Pack.h"
#include "engine/data/Log.h"
#include "engine/data/TextParts.h"
#include "engine/data/Utf8.h"
#include "engine/storage/Files.h"

namespace Corvalen::ZOAssetBundles {

namespace {

constexpr size_t mostManifestBytes = 64 << 10;

}  // namespace

bool IsHash(std::string_view text) {
    const auto isDigit = [](char c) { return (c >= '0' && c <= '9') || (c >= 'a' && c <= 'f') || (c >= 'A' && c <= 'F'); };
    return text.size() == 32 && std::ranges::all_of(text, isDigit) && text.find_first_not_of('0') != std::string_view::npos;
}

std::shared_ptr<const CategoryManifest> CategoryManifest::Read(const Pack& pack) {
    const Pack::Entry* file = pack.Find(fileName);
    if (!file) {
        Log::Warning("A category's pack holds no manifest.");
        return nullptr;
    }
    auto manifest = std::make_shared<CategoryManifest>();
    for (std::string_view rest = file->bytes; !rest.empty();) {
        std::string_view line = TextParts::Take(rest, "\n");
        if (line.empty()) continue;
        const std::string_view hash = TextParts::Take(line, " "), name = TextParts::Take(line, " ");
        Entry entry{std::string(hash), {}};
        while (!line.empty()) entry.dependencies.emplace_back(TextParts::Take(line, " "));
        // One bad dependency is enough to drop the whole line, while the other lines stay; so the
        // result can be empty without being null. When a name comes twice, the later line wins.
        if (!IsHash(hash) || !Pack::IsName(name) || !std::ranges::all_of(entry.dependencies, Pack::IsName))
            Log::Warning("A wrong line in a category's manifest: {} {}", hash, name);
        else
            manifest->packs.insert_or_assign(std::string(name), std::move(entry));
    }
    return manifest;
}

std::string CategoryManifest::ToText() const {
    std::string text;
    for (const auto& [name, entry] : packs) {
        text += entry.hash + " " + name;
        for (const std::string& needed : entry.dependencies) text += " " + needed;
        text += "\n";
    }
    return text;
}

const CategoryManifest::Entry* CategoryManifest::Find(std::string_view name) const {
    const auto found = packs.find(name);
    return found == packs.end() ? nullptr : &found->second;
}

namespace ZOAssetBundlesManifestUtils {

std::string ToText(std::string_view hash) {
    return "ManifestFileVersion: 0\nHashes:\n  AssetFileHash:\n    serializedVersion: 2\n    Hash: " + std::string(hash) + "\n";
}

// The list holds the tags around the current line, outermost first. In the text from ToText,
// "Hashes" at indent 0 pushes out "ManifestFileVersion", "AssetFileHash" at 2 goes below it, and
// "Hash" at 4 replaces "serializedVersion", which leaves just the wanted three.
std::optional<std::string> GetBundleHashFromManifestContent(std::string_view text) {
    struct Tag {
        std::string_view name;
        size_t indent;
    };
    constexpr std::string_view wanted[] = {"Hashes", "AssetFileHash", "Hash"};
    std::vector<Tag> open;
    while (!text.empty()) {
        const std::string_view line = TextParts::Take(text, "\r\n");
        if (line.empty()) continue;
        const size_t indent = std::min(line.find_first_not_of(" -"), line.size()), colon = line.find(':', indent);
        while (!open.empty() && open.back().indent >= indent) open.pop_back();
        open.push_back({colon == std::string_view::npos ? "" : line.substr(indent, colon - indent), indent});
        // A line without a colon has an empty name and can't match, so colon is a real position
        // below.
        if (open.size() >= 3 &&
            std::ranges::equal(std::begin(wanted), std::end(wanted), open.begin(), open.begin() + 3, {}, {}, &Tag::name))
            return std::string(Utf8::Trimmed(line.substr(colon + 1)));
    }
    return std::nullopt;
}

std::optional<std::string> GetBundleHashFromManifestPath(const std::string& path) {
    const std::optional<std::string> text = Files::Read(path, mostManifestBytes);
    return text ? GetBundleHashFromManifestContent(*text) : std::nullopt;
}

}  // namespace ZOAssetBundlesManifestUtils

}  // namespace Corvalen::ZOAssetBundles
