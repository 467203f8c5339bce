#pragma once

#include <memory>
#include <string>

namespace Corvalen::ZOAssetBundles {
class Pack;
}

/// What packs bring becomes part of the game: layouts in "scenes/", "courses/" and "objects/" are made by their names, the records in
/// "graphs/" and "data/" are assets like any other, and every file is read by its name like those that came with the game (GameFiles).
namespace PackFiles {

/// A second time under the same title replaces the first.
void Add(const std::string& title, const std::shared_ptr<const Corvalen::ZOAssetBundles::Pack>& pack);
void Remove(const std::string& title);

/// Every course that the build makes packs of, from its plain files beside the game's folder: for tools, for tests, and for a hole that is
/// played alone. Nothing has to come for them then.
void AddUnpackedCourses();

}  // namespace PackFiles
