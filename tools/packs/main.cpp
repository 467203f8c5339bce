// Makes what a content server serves: make_packs <output folder> <platform> <lands folder> <packs folder>...
//
// <packs folder>/<category>/<pack>/ holds files of one pack (several folders may add to the same one; drawings stay behind), and beside it
// <pack>.needs the names of the packs that it can't do without, one a line. The lands folder is divided like the game's own: every land
// and every hole there becomes a pack, and the shots that bots know on a hole another one.
// Each category becomes a folder <platform>_<category> with its packs, a text with the hash of each, and the manifest of them all.

#include <algorithm>
#include <cstdio>
#include <exception>
#include <filesystem>
#include <future>
#include <map>
#include <set>
#include <sstream>
#include <stdexcept>

#include "content/packs/Pack.h"
#include "content/packs/PackManifest.h"
#include "engine/storage/Files.h"

using namespace Corvalen::ZOAssetBundles;
namespace fs = std::filesystem;

namespace {

// Where the game looks for them (see main.xml)
constexpr const char *coursesCategory = "tiers_holes", *shotsCategory = "monkey_databases";

struct Source {
    std::map<std::string, std::string> files;  // where each one lies, by its name in the pack
    std::vector<std::string> needs;
};
using Category = std::map<std::string, Source>;  // by the pack's name

void Write(const std::string& path, const std::string& bytes) {
    if (!Files::Write(path, bytes)) throw std::runtime_error("can't write " + path);
}

std::string Read(const std::string& path) {
    std::optional<std::string> bytes = Files::Read(path);
    if (!bytes) throw std::runtime_error("can't read " + path);
    return std::move(*bytes);
}

std::vector<std::string> Lines(const std::string& text) {
    std::istringstream stream(text);
    std::vector<std::string> lines;
    for (std::string line; std::getline(stream, line);)
        if (!line.empty()) lines.push_back(line);
    return lines;
}

void FindPacks(const std::string& folder, std::map<std::string, Category>& categories) {
    for (const std::string& file : Files::List(folder)) {
        const fs::path path(file);
        const std::string category = path.begin()->string();
        if (path.extension() == ".svg") continue;
        if (path.extension() == ".needs") {
            categories[category][path.stem().string()].needs = Lines(Read(folder + "/" + file));
            continue;
        }
        const size_t pack = category.size() + 1, inside = file.find('/', pack);
        if (inside == std::string::npos) throw std::runtime_error(file + " is in no pack");
        categories[category][file.substr(pack, inside - pack)].files[file.substr(inside + 1)] = folder + "/" + file;
    }
}

void FindLands(const std::string& folder, std::map<std::string, Category>& categories) {
    const std::vector<std::string> files = Files::List(folder);
    std::set<std::string, std::greater<>> places;  // lands and holes, "desert_oasis" before "desert"
    for (const std::string& file : files)
        if (file.starts_with("scenes/") || (file.starts_with("courses/") && file.ends_with(".xml"))) places.insert(fs::path(file).stem());
    for (const std::string& file : files) {
        const std::string name = fs::path(file).stem();
        const auto place = std::ranges::find_if(places, [&](const std::string& one) { return name == one || name.starts_with(one + "_"); });
        if (place == places.end()) throw std::runtime_error(file + " belongs to no land");
        const std::string pack = place->substr(0, place->find('_')) + "/" + *place;
        const bool isShots = file.starts_with("data/shots/");
        categories[isShots ? shotsCategory : coursesCategory][isShots ? pack + "_mdb" : pack].files[file] = folder + "/" + file;
    }
}

/// Deflating is nearly all of the work: a pack from before that holds the same stays as it is, and each new one has a thread.
std::string MakePack(const Source& source, const std::string& before) {
    std::vector<std::pair<std::string, std::string>> files;
    for (const auto& [file, place] : source.files) files.emplace_back(file, Read(place));
    const auto isSame = [](const Pack::Entry& entry, const auto& file) { return entry.name == file.first && entry.bytes == file.second; };
    const auto pack = Pack::Open(before);
    return pack && std::ranges::equal(pack->Entries(), files, isSame) ? Read(before) : Pack::Make(files);
}

void MakeCategory(const Category& packs, const std::string& output, const std::string& before, const std::string& category) {
    std::map<std::string, std::future<std::string>> made;
    for (const auto& [name, source] : packs)
        made[name] = std::async(std::launch::async, MakePack, source, before + "/" + category + "/" + name);
    CategoryManifest manifest;
    for (const auto& [name, source] : packs) {
        const std::string bytes = made[name].get(), path = output + "/" + category + "/" + name;
        const auto pack = Pack::Parse(bytes, name);
        if (!pack || !Pack::IsName(name)) throw std::runtime_error("no pack can be named " + name);
        Write(path, bytes);
        Write(path + ".manifest", ZOAssetBundlesManifestUtils::ToText(pack->Hash()));
        manifest.packs[name] = {pack->Hash(), source.needs};
    }
    for (const auto& [name, entry] : manifest.packs)
        for (const std::string& needed : entry.dependencies)
            if (!manifest.Find(needed)) throw std::runtime_error(name + " needs " + needed + ", which isn't there");
    Write(output + "/" + category + "/" + category, Pack::Make({{CategoryManifest::fileName, manifest.ToText()}}));
}

}  // namespace

int main(int argc, char** argv) {
    if (argc < 5) {
        std::fprintf(stderr, "usage: make_packs <output folder> <platform> <lands folder> <packs folder>...\n");
        return 2;
    }
    try {
        const std::string output = argv[1], platform = argv[2];
        std::map<std::string, Category> categories;
        FindLands(argv[3], categories);
        for (int i = 4; i < argc; ++i) FindPacks(argv[i], categories);
        const std::string made = output + ".new";
        Files::Delete(made);
        for (const auto& [name, packs] : categories) MakeCategory(packs, made, output, platform + "_" + name);
        Files::Delete(output);  // nothing stays that has no source any more
        fs::rename(made, output);
    } catch (const std::exception& fault) {
        std::fprintf(stderr, "make_packs: %s\n", fault.what());
        return 1;
    }
}
