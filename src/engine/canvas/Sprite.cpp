#include "engine/canvas/Sprite.h"

#include <sstream>
#include <unordered_set>

#include "engine/data/Log.h"
#include "engine/objects/TypeInfo.h"
#include "engine/picture/Texture.h"
#include "engine/storage/Files.h"

REGISTER(Sprite) {}

Sprite* Sprite::Find(std::string_view name) {
    if (name.empty()) return nullptr;
    if (Sprite* found = Assets::Find<Sprite>(name)) return found;
    static std::unordered_set<std::string> missed;
    if (missed.emplace(name).second) Log::Warning("There is no sprite \"{}\"", name);
    return nullptr;
}

Sprite& Sprite::From(std::shared_ptr<Texture> texture, std::string name) {
    Sprite& sprite = Assets::Create<Sprite>(std::move(name));
    if (texture) sprite.size = {static_cast<float>(texture->Width()), static_cast<float>(texture->Height())};
    sprite.texture = std::move(texture);
    return sprite;
}

bool Sprite::LoadAtlas(const std::string& folder) {
    std::optional<std::string> table = Files::Read(Files::GameFolder() + "/" + folder + "/atlas.txt");
    if (!table) {
        Log::Warning("There is no sprite atlas in {}", folder);
        return false;
    }
    std::vector<std::shared_ptr<Texture>> pages;
    std::istringstream lines(*table);
    for (std::string line; std::getline(lines, line);) {
        std::istringstream fields(line);
        std::string kind, name;
        fields >> kind >> name;
        if (kind == "page") {
            pages.push_back(Texture::Load(folder + "/" + name));
            if (pages.back()) pages.back()->DecodeAhead();
            continue;
        }
        size_t page = 0;
        Rect pixels;
        Vector2 size;
        Edges border;
        fields >> page >> pixels.x >> pixels.y >> pixels.width >> pixels.height >> size.x >> size.y >> border.left >> border.top >>
            border.right >> border.bottom;
        const bool isSound = !fields.fail();
        std::string mark;
        fields >> mark;
        if (kind != "sprite" || !isSound || page >= pages.size() || !pages[page]) {
            if (!line.empty()) Log::Warning("{}/atlas.txt: \"{}\" is no sprite", folder, line);
            continue;
        }
        Sprite* known = Assets::Find<Sprite>(name);
        Sprite& sprite = known ? *known : Assets::Create<Sprite>(name);
        float width = static_cast<float>(pages[page]->Width()), height = static_cast<float>(pages[page]->Height());
        sprite.texture = pages[page];
        sprite.area = {pixels.x / width, pixels.y / height, pixels.width / width, pixels.height / height};
        sprite.size = size;
        sprite.border = border;
        sprite.isOpaque = mark == "opaque";
    }
    return !pages.empty();
}
