#include "engine/canvas/CanvasAssets.h"

#include <sstream>

#include "engine/canvas/Button.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Fonts.h"
#include "engine/canvas/ImageView.h"
#include "engine/canvas/LayoutGroup.h"
#include "engine/data/Log.h"
#include "engine/objects/Layout.h"
#include "engine/objects/TypeInfo.h"
#include "engine/storage/Files.h"

namespace {

void LoadPalette(const std::string& path) {
    std::istringstream lines(Files::Read(path).value_or(""));
    for (std::string line; std::getline(lines, line);) {
        std::istringstream fields(line);
        std::string name, value;
        if (!(fields >> name >> value) || name.starts_with("//")) continue;
        if (std::optional<Color> color = Color::Parse(value))
            Color::Define(name, *color);
        else
            Log::Warning("{}: \"{}\" is no colour", path, line);
    }
}

/// The words that layouts have for the simple widgets; everything larger is a template.
void DefineElements() {
    const TypeInfo* place = &TypeOf<RectPlace>();
    Layout::DefineElement("place", {place});
    Layout::DefineElement("canvas", {place, &TypeOf<Canvas>()});
    Layout::DefineElement("image", {place, &TypeOf<ImageView>()});
    Layout::DefineElement("text", {place, &TypeOf<Text>()});
    Layout::DefineElement("row", {place, &TypeOf<RowGroup>()});
    Layout::DefineElement("column", {place, &TypeOf<ColumnGroup>()});
    Layout::DefineElement("grid", {place, &TypeOf<GridGroup>()});
    Layout::DefineElement("group", {place, &TypeOf<CanvasGroup>()});
    Layout::DefineElement("mask", {place, &TypeOf<Mask>()});
    Layout::DefineElement("touchArea", {place, &TypeOf<TouchArea>()});
}

}  // namespace

void CanvasAssets::Load() {
    std::string folder = Files::GameFolder();
    LoadPalette(folder + "/palette.txt");
    Fonts::Load(folder + "/fonts");
    Sprite::LoadAtlas("sprites");
    DefineElements();
    Layout::AddFolder(folder + "/templates");
}
