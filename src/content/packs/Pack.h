#pragma once

#include <future>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace Corvalen::ZOAssetBundles {

/// Files that travel and are kept together, under a digest of every byte of them. A pack carries data only: nothing in it is ever run.
class Pack {
public:
    struct Entry {
        std::string name;        // a path with "/", in lower case
        std::string_view bytes;  // lives as long as the pack
    };

    /// The bytes of a pack with these files, in this order.
    static std::string Make(const std::vector<std::pair<std::string, std::string>>& files);
    /// Null, and a log line that names the place, unless every byte is as it was made. Works on any thread.
    static std::shared_ptr<const Pack> Parse(std::string bytes, std::string_view place);
    static std::shared_ptr<const Pack> Open(const std::string& path);
    /// The same on a thread of its own.
    static std::future<std::shared_ptr<const Pack>> OpenAside(std::string path);
    /// How many are being opened there.
    static int BeingOpened();

    const std::vector<Entry>& Entries() const { return entries; }
    /// Null when there is no such file.
    const Entry* Find(std::string_view name) const;
    /// 32 hexadecimal digits that tell this content from any other.
    const std::string& Hash() const { return hash; }
    /// The scenes in it; a pack that has some brings nothing but what they need.
    std::vector<std::string> ScenePaths() const;

    /// Whether this may name a pack, or a file in one: such a name leads nowhere but down, and is no record that is kept beside a pack.
    static bool IsName(std::string_view name);

private:
    Pack() = default;
    std::string bytes, hash;
    std::vector<Entry> entries;
};

}  // namespace Corvalen::ZOAssetBundles
