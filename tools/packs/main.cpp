// Makes what a content server serves: make_packs <folder> <output folder> <platform>
//
// <folder>/<category>/<pack>/ holds the files of one pack, and beside it <pack>.needs the names of the packs that it can't do without, one
// a line. Each category becomes a folder <platform>_<category> with its packs, a text with the hash of each, and the manifest of them all.

#include <cstdio>
#include <exception>
#include <filesystem>
#include <map>
#include <sstream>
#include <stdexcept>

#include "content/packs/Pack.h"
#include "content/packs/PackManifest.h"
#include "engine/storage/Files.h"

using namespace Corvalen::ZOAssetBundles;
namespace fs = std::filesystem;

namespace {

void Write(const std::string& path, const std::string& bytes) {
    if (!Files::Write(path, bytes)) throw std::runtime_error("can't write " + path);
}

std::vector<std::string> Lines(const std::string& path) {
    std::istringstream text(Files::Read(path).value_or(""));
    std::vector<std::string> lines;
    for (std::string line; std::getline(text, line);)
        if (!line.empty()) lines.push_back(line);
    return lines;
}

void MakeCategory(const fs::path& source, const std::string& output, const std::string& category) {
    std::map<std::string, std::vector<std::pair<std::string, std::string>>> packs;
    for (const std::string& file : Files::List(source.string())) {
        const size_t end = file.find('/');
        if (end == std::string::npos) continue;
        packs[file.substr(0, end)].emplace_back(file.substr(end + 1), Files::Read((source / file).string()).value());
    }
    CategoryManifest manifest;
    for (const auto& [name, files] : packs) {
        const std::string bytes = Pack::Make(files), path = output + "/" + category + "/" + name;
        const auto made = Pack::Parse(bytes, name);
        if (!made || !Pack::IsName(name)) throw std::runtime_error("no pack can be named " + name);
        Write(path, bytes);
        Write(path + ".manifest", ZOAssetBundlesManifestUtils::ToText(made->Hash()));
        manifest.packs[name] = {made->Hash(), Lines((source / (name + ".needs")).string())};
    }
    for (const auto& [name, entry] : manifest.packs)
        for (const std::string& needed : entry.dependencies)
            if (!manifest.Find(needed)) throw std::runtime_error(name + " needs " + needed + ", which isn't there");
    Write(output + "/" + category + "/" + category, Pack::Make({{CategoryManifest::fileName, manifest.ToText()}}));
}

}  // namespace

int main(int argc, char** argv) {
    if (argc != 4) {
        std::fprintf(stderr, "usage: make_packs <folder> <output folder> <platform>\n");
        return 2;
    }
    try {
        Files::Delete(argv[2]);  // nothing stays that has no source any more
        for (const auto& category : fs::directory_iterator(argv[1]))
            if (category.is_directory())
                MakeCategory(category.path(), argv[2], std::string(argv[3]) + "_" + category.path().filename().string());
    } catch (const std::exception& fault) {
        std::fprintf(stderr, "make_packs: %s\n", fault.what());
        return 1;
    }
}
