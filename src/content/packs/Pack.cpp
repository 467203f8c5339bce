#include "content/packs/Pack.h"

#include <openssl/evp.h>
#include <zlib.h>

#include <algorithm>
#include <atomic>
#include <cstdint>
#include <cstring>

#include "engine/data/Expect.h"
#include "engine/data/Log.h"
#include "engine/storage/Files.h"

// A pack is: mark, SHA-256 of all that follows, length of the rest before it was deflated, and the rest: number of files, for each file the
// lengths of its name and content and the name, and then the contents. Numbers have 32 bits, the lowest byte first.
namespace Corvalen::ZOAssetBundles {

namespace {

constexpr std::string_view mark = "golfpak2";
constexpr size_t digestSize = 32, headSize = mark.size() + digestSize, mostBytes = size_t{256} << 20, longestName = 200;

std::string Digest(std::string_view bytes) {
    std::string digest(digestSize, '\0');
    unsigned size = 0;
    const int done = EVP_Digest(bytes.data(), bytes.size(), reinterpret_cast<unsigned char*>(digest.data()), &size, EVP_sha256(), nullptr);
    Expect(done == 1 && size == digestSize, "the digest of a pack can't be made");
    return digest;
}

void Append(std::string& bytes, uint32_t number) {
    for (int shift = 0; shift < 32; shift += 8) bytes += static_cast<char>(number >> shift);
}

std::string Deflate(std::string_view plain) {
    uLongf size = compressBound(plain.size());
    std::string packed(size, '\0');
    const int done = compress2(reinterpret_cast<Bytef*>(packed.data()), &size, reinterpret_cast<const Bytef*>(plain.data()), plain.size(),
                               Z_BEST_COMPRESSION);
    Expect(done == Z_OK, "a pack can't be deflated");
    packed.resize(size);
    return packed;
}

/// Nothing when it isn't as long as it says.
std::optional<std::string> Inflate(std::string_view packed, size_t size) {
    std::string plain(size, '\0');
    uLongf length = size;
    const int done =
        uncompress(reinterpret_cast<Bytef*>(plain.data()), &length, reinterpret_cast<const Bytef*>(packed.data()), packed.size());
    if (done != Z_OK || length != size) return std::nullopt;
    return plain;
}

/// Reads from the front; everything after a step beyond the end is empty.
struct Reader {
    std::string_view rest;
    bool isWhole = true;

    std::string_view Take(size_t size) {
        if (size > rest.size()) {
            isWhole = false;
            rest = {};
            return {};
        }
        const std::string_view taken = rest.substr(0, size);
        rest.remove_prefix(size);
        return taken;
    }
    uint32_t Number() {
        uint32_t number = 0;
        int shift = 0;
        for (const char byte : Take(4)) {
            number |= uint32_t{static_cast<unsigned char>(byte)} << shift;
            shift += 8;
        }
        return number;
    }
};

}  // namespace

bool Pack::IsName(std::string_view name) {
    if (name.empty() || name.size() > longestName) return false;
    for (const char c : name)
        if (!((c >= 'a' && c <= 'z') || (c >= '0' && c <= '9') || c == '_' || c == '-' || c == '.' || c == '/')) return false;
    for (const std::string_view record : {".cache", ".manifest", "_tmp"})
        if (name.ends_with(record)) return false;
    for (size_t from = 0; from <= name.size();) {
        const size_t to = std::min(name.find('/', from), name.size());
        if (to == from || name[from] == '.') return false;  // also "." and ".."
        from = to + 1;
    }
    return true;
}

std::string Pack::Make(const std::vector<std::pair<std::string, std::string>>& files) {
    std::string content;
    Append(content, static_cast<uint32_t>(files.size()));
    for (const auto& [name, bytes] : files) {
        Expect(IsName(name), "a file in a pack needs a plain name in lower case, not " + name);
        Append(content, static_cast<uint32_t>(name.size()));
        Append(content, static_cast<uint32_t>(bytes.size()));
        content += name;
    }
    for (const auto& [name, bytes] : files) content += bytes;
    Expect(content.size() <= mostBytes, "a pack is too large");
    std::string packed;
    Append(packed, static_cast<uint32_t>(content.size()));
    packed += Deflate(content);
    return std::string(mark) + Digest(packed) + packed;
}

std::shared_ptr<const Pack> Pack::Parse(std::string bytes, std::string_view place) {
    std::shared_ptr<Pack> pack(new Pack);
    const std::string_view all = bytes;
    const auto refuse = [&](std::string_view why) {
        Log::Warning("The content pack {} isn't opened: {}.", place, why);
        return nullptr;
    };
    if (!all.starts_with(mark) || all.size() < headSize) return refuse("it is no pack");
    const std::string digest = Digest(all.substr(headSize));
    if (all.substr(mark.size(), digestSize) != digest) return refuse("it is damaged");

    Reader packed{all.substr(headSize)};
    const uint32_t size = packed.Number();
    std::optional<std::string> plain = size <= mostBytes ? Inflate(packed.rest, size) : std::nullopt;
    if (!plain) return refuse("it can't be inflated");
    pack->bytes = std::move(*plain);

    Reader reader{pack->bytes};
    const uint32_t count = reader.Number();
    std::vector<uint32_t> sizes;
    for (uint32_t i = 0; i < count && reader.isWhole; ++i) {
        const uint32_t nameSize = reader.Number();
        sizes.push_back(reader.Number());
        pack->entries.push_back({std::string(reader.Take(nameSize)), {}});
        if (!IsName(pack->entries.back().name)) return refuse("a file in it has a wrong name");
    }
    for (size_t i = 0; i < sizes.size() && reader.isWhole; ++i) pack->entries[i].bytes = reader.Take(sizes[i]);
    if (!reader.isWhole || !reader.rest.empty()) return refuse("its table is wrong");

    static constexpr char digits[] = "0123456789abcdef";
    for (size_t i = 0; i < 16; ++i) {
        const auto byte = static_cast<unsigned char>(digest[i]);
        pack->hash += {digits[byte >> 4], digits[byte & 15]};
    }
    return pack;
}

std::shared_ptr<const Pack> Pack::Open(const std::string& path) {
    std::optional<std::string> bytes = Files::Read(path, mostBytes);
    return bytes ? Parse(std::move(*bytes), path) : nullptr;
}

static std::atomic<int> beingOpened = 0;

std::future<std::shared_ptr<const Pack>> Pack::OpenAside(std::string path) {
    beingOpened++;
    return std::async(std::launch::async, [path = std::move(path)] {
        std::shared_ptr<const Pack> pack = Open(path);
        beingOpened--;
        return pack;
    });
}

int Pack::BeingOpened() {
    return beingOpened;
}

const Pack::Entry* Pack::Find(std::string_view name) const {
    const auto found = std::ranges::find(entries, name, &Entry::name);
    return found == entries.end() ? nullptr : &*found;
}

std::vector<std::string> Pack::ScenePaths() const {
    std::vector<std::string> scenes;
    for (const Entry& entry : entries)
        if (entry.name.starts_with("scenes/")) scenes.push_back(entry.name);
    return scenes;
}

}  // namespace Corvalen::ZOAssetBundles
