#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Corvalen::ZOAssetBundles {

class Pack;

/// What a category has on the server: each pack with its hash and the packs that it needs. Comes in a pack named like the category.
class CategoryManifest {
public:
    static constexpr const char* fileName = "manifest.txt";

    struct Entry {
        std::string hash;
        std::vector<std::string> dependencies;
    };
    std::map<std::string, Entry, std::less<>> packs;

    /// Null, and a log line, when the pack holds none. A wrong line is left out.
    static std::shared_ptr<const CategoryManifest> Read(const Pack& pack);
    std::string ToText() const;

    const Entry* Find(std::string_view name) const;
};

/// Whether these are 32 hexadecimal digits, not all of them 0.
bool IsHash(std::string_view text);

/// The text beside each pack on the server, which tells its hash.
namespace ZOAssetBundlesManifestUtils {
std::string ToText(std::string_view hash);
std::optional<std::string> GetBundleHashFromManifestContent(std::string_view text);
std::optional<std::string> GetBundleHashFromManifestPath(const std::string& path);
}  // namespace ZOAssetBundlesManifestUtils

}  // namespace Corvalen::ZOAssetBundles
