/*
 * Opens the fonts, shapes text with HarfBuzz and draws letters with FreeType into texture pages.
 * One shared state owns all of it, and faces are passed around as indices into its list, so an
 * index holds only until the next Load or Forget. Picture looks in the cache first; on a miss,
 * Draw makes the bitmap and Store puts it on a page. When the pages run out, all pages and
 * pictures are dropped together and letters are drawn again as they are asked for.
 */
#include "engine/canvas/Fonts.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_GLYPH_H
#include FT_OUTLINE_H
#include FT_STROKER_H
#include <hb.h>

#include <algorithm>
#include <map>
#include <sstream>

#include "engine/data/Log.h"
#include "engine/picture/Texture.h"
#include "engine/storage/Files.h"

namespace {

constexpr int pageSize = 1024, usualHeight = 512;  // of a page of letters: the frame that begins one makes all of it
constexpr int mostPages = 12;
constexpr int gap = 2;  // pixels between letters, so that none shows the edge of its neighbour

// Plain handles without a destructor, so it can be copied into the list; State::Clear releases
// them.
struct Face {
    hb_blob_t* file = nullptr;  // mapped: of the large fonts only the letters in use are ever read
    FT_Face ft = nullptr;
    hb_font_t* hb = nullptr;
    float unitsPerEm = 1000;
    bool isThin = false;  // beside the bold letters of the others
};

struct Page {
    std::shared_ptr<Texture> texture;
    // Where the next letter goes. Letters fill a row from the left, and the tallest one decides
    // where the next row starts.
    int x = gap, y = gap, rowHeight = 0;
};

struct State {
    FT_Library library = nullptr;
    FT_Stroker stroker = nullptr;
    std::vector<Face> faces;
    // The transparent comparison lets a string_view be looked up without making a string.
    std::map<std::string, int, std::less<>> uses;
    std::vector<int> any;
    std::vector<Page> pages;
    std::map<Fonts::GlyphLook, GlyphPicture> pictures;

    ~State() { Clear(); }
    // Faces and stroker go before the library they came from, and each face before the file bytes
    // it reads. Handles are reset, so a second call does no harm.
    void Clear() {
        for (Face& face : faces) {
            hb_font_destroy(face.hb);
            FT_Done_Face(face.ft);
            hb_blob_destroy(face.file);
        }
        faces.clear();
        uses.clear();
        any.clear();
        pages.clear();
        pictures.clear();
        if (stroker) FT_Stroker_Done(stroker);
        if (library) FT_Done_FreeType(library);
        stroker = nullptr;
        library = nullptr;
    }
};

State& TheState() {
    static State state;
    return state;
}

Face& FaceAt(int index) {
    return TheState().faces[static_cast<size_t>(index)];
}

int Open(const std::string& path) {
    State& state = TheState();
    Face face;
    face.file = hb_blob_create_from_file(path.c_str());
    unsigned size = 0;
    const auto* bytes = reinterpret_cast<const FT_Byte*>(hb_blob_get_data(face.file, &size));
    // FreeType does not copy these bytes, so the blob has to live as long as the face.
    if (FT_New_Memory_Face(state.library, bytes, static_cast<FT_Long>(size), 0, &face.ft) != 0) {
        Log::Warning("{} is no font", path);
        hb_blob_destroy(face.file);
        return -1;
    }
    face.unitsPerEm = static_cast<float>(face.ft->units_per_EM);
    hb_face_t* shaper = hb_face_create(face.file, 0);
    face.hb = hb_font_create(shaper);
    // The font holds its own reference to the shaper.
    hb_face_destroy(shaper);
    state.faces.push_back(face);
    return static_cast<int>(state.faces.size()) - 1;
}

/// Room for so many pixels on a page; the last one is used until it is full.
Page* FindRoom(int width, int height) {
    State& state = TheState();
    // Leaves a gap on both sides, so 1020 pixels is the largest size that fits.
    if (width + 2 * gap > pageSize || height + 2 * gap > pageSize) return nullptr;
    if (!state.pages.empty()) {
        Page& page = state.pages.back();
        // At x 1000, a letter 30 wide would reach 1032 with its gap, so it starts a new row.
        if (page.x + width + gap > pageSize) {
            page.x = gap;
            page.y += page.rowHeight + gap;
            page.rowHeight = 0;
        }
        if (page.y + height + gap <= page.texture->Height()) return &page;
    }
    if (static_cast<int>(state.pages.size()) == mostPages) {
        // Pictures refer to places on the pages, so neither may outlive the other here. Pointers
        // handed out by Picture end at this point.
        state.pages.clear();
        state.pictures.clear();
    }
    // A letter 600 high gets a page of 604 instead of the usual 512.
    state.pages.push_back({Texture::Create(pageSize, std::max(usualHeight, height + 2 * gap))});
    return &state.pages.back();
}

GlyphPicture Store(const FT_Bitmap& bitmap, int left, int top) {
    int width = static_cast<int>(bitmap.width), height = static_cast<int>(bitmap.rows);
    // A blank such as the space has no pixels and takes no room.
    if (width == 0 || height == 0) return {};
    Page* page = FindRoom(width, height);
    if (!page) return {};

    // One clear pixel around it, so that letters keep soft edges when they are turned or scaled.
    Image pixels(width + 2, height + 2, {255, 255, 255, 0});
    // Coverage goes into alpha alone and the colour stays white. Bitmap rows are pitch bytes
    // apart, which can be more than the width.
    for (int y = 0; y < height; y++)
        for (int x = 0; x < width; x++) pixels.At(x + 1, y + 1).a = bitmap.buffer[y * bitmap.pitch + x];
    // The clear border lies inside the gap. A letter 10 wide at x 2 fills columns 1 to 12; the
    // next stands at 14 and its border begins at 13.
    page->texture->Update(page->x - 1, page->y - 1, pixels);

    const auto pageWidth = static_cast<float>(page->texture->Width()), pageHeight = static_cast<float>(page->texture->Height());
    GlyphPicture picture;
    picture.page = page->texture;
    picture.area = {static_cast<float>(page->x - 1) / pageWidth, static_cast<float>(page->y - 1) / pageHeight,
                    static_cast<float>(width + 2) / pageWidth, static_cast<float>(height + 2) / pageHeight};
    // Relative to the pen on the baseline, with y upwards and the border included: top 12 and
    // height 15 give a lower edge of -4 and a height of 17.
    picture.place = {static_cast<float>(left - 1), static_cast<float>(top - height - 1), static_cast<float>(width + 2),
                     static_cast<float>(height + 2)};
    page->x += width + gap;
    page->rowHeight = std::max(page->rowHeight, height);
    return picture;
}

/// Small zeros with a dot read like eights. Its contour lies inside the two that make the ring.
void TakeDotOut(FT_Outline& zero) {
    if (zero.n_contours != 3) return;
    // An outline stores only the last point of each contour, so each begins one after the end of
    // the one before.
    const auto begin = [&](int contour) { return contour > 0 ? zero.contours[contour - 1] + 1 : 0; };
    const auto width = [&](int contour) {
        const auto [left, right] = std::minmax_element(zero.points + begin(contour), zero.points + zero.contours[contour] + 1,
                                                       [](const FT_Vector& a, const FT_Vector& b) { return a.x < b.x; });
        return right->x - left->x;
    };
    // The narrowest of the three is taken as the dot.
    const int dot = std::ranges::min({0, 1, 2}, {}, width);
    const int from = begin(dot), to = zero.contours[dot] + 1, count = to - from;
    std::copy(zero.points + to, zero.points + zero.n_points, zero.points + from);
    std::copy(zero.tags + to, zero.tags + zero.n_points, zero.tags + from);
    // The ends after the gap move down by the points removed: ends 11, 23, 31 without the middle
    // contour become 11, 19.
    for (int contour = dot; contour < 2; contour++) zero.contours[contour] = static_cast<short>(zero.contours[contour + 1] - count);
    zero.n_points = static_cast<short>(zero.n_points - count);
    zero.n_contours = 2;
}

GlyphPicture Draw(const Fonts::GlyphLook& look) {
    State& state = TheState();
    FT_Face face = FaceAt(look.face).ft;
    FT_Set_Pixel_Sizes(face, 0, static_cast<FT_UInt>(look.pixels));
    if (FT_Load_Glyph(face, look.glyph, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP) != 0) return {};
    if (face->glyph->format != FT_GLYPH_FORMAT_OUTLINE) return {};
    // The look holds a glyph index, not a character, so the zero is compared by its index in this
    // face.
    if (look.glyph == FT_Get_Char_Index(face, '0')) TakeDotOut(face->glyph->outline);
    // The strength is in 64ths of a pixel and comes to a 24th of the size: 48 pixels give 128,
    // which is 2 pixels.
    if (look.bold || FaceAt(look.face).isThin) FT_Outline_Embolden(&face->glyph->outline, look.pixels * 64 / 24);

    FT_Glyph glyph = nullptr;
    if (FT_Get_Glyph(face->glyph, &glyph) != 0) return {};
    if (look.outline > 0) {
        // The radius is in 64ths too, so the outline counts quarter pixels: 8 gives 2 pixels.
        FT_Stroker_Set(state.stroker, look.outline * 16, FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
        // Keeps only the outer border, which makes a filled, wider letter, and replaces the old
        // glyph.
        FT_Glyph_StrokeBorder(&glyph, state.stroker, false, true);
    }
    GlyphPicture picture;
    if (FT_Glyph_To_Bitmap(&glyph, FT_RENDER_MODE_NORMAL, nullptr, true) == 0) {
        auto* drawn = reinterpret_cast<FT_BitmapGlyph>(glyph);
        picture = Store(drawn->bitmap, drawn->left, drawn->top);
    }
    // Frees whichever glyph the pointer holds by now, the bitmap or, if rendering failed, the
    // outline.
    FT_Done_Glyph(glyph);
    return picture;
}

}  // namespace

void Fonts::Load(const std::string& folder) {
    State& state = TheState();
    state.Clear();
    FT_Init_FreeType(&state.library);
    FT_Stroker_New(state.library, &state.stroker);

    std::istringstream lines(Files::Read(folder + "/fonts.txt").value_or(""));
    std::vector<std::pair<std::string, std::string>> wanted;
    for (std::string line; std::getline(lines, line);) {
        std::istringstream fields(line);
        std::string use, file;
        // Takes the first two words of a line. Shorter lines and those starting with // are passed
        // over, and a missing list reads as empty.
        if (fields >> use >> file && !use.starts_with("//")) wanted.emplace_back(use, file);
    }
    for (const auto& [use, file] : wanted) {
        int face = Open(folder + "/" + file);
        if (face < 0) continue;
        // Only fallback fonts without the bold flag count as thin; Draw thickens their letters.
        FaceAt(face).isThin = use == "any" && !(FaceAt(face).ft->style_flags & FT_STYLE_FLAG_BOLD);
        if (use == "any")
            state.any.push_back(face);
        else
            state.uses[use] = face;
    }
    if (state.faces.empty()) Log::Warning("There are no fonts in {}: texts stay invisible", folder);
}

void Fonts::Forget() {
    TheState().Clear();
}

// An unknown use gets the first font opened; -1 means that there is none.
int Fonts::FirstFace(std::string_view use) {
    State& state = TheState();
    auto found = state.uses.find(use);
    if (found != state.uses.end()) return found->second;
    return state.faces.empty() ? -1 : 0;
}

bool Fonts::Has(int face, char32_t character) {
    // Index 0 is the glyph for missing characters.
    return face >= 0 && FT_Get_Char_Index(FaceAt(face).ft, character) != 0;
}

int Fonts::FaceFor(std::string_view use, char32_t character) {
    int first = FirstFace(use);
    if (first < 0 || Has(first, character)) return first;
    for (int face : TheState().any)
        if (Has(face, character)) return face;
    // No font has the character, so the first one shows its sign for a missing glyph.
    return first;
}

float Fonts::Ascent(int face) {
    // Without a font, 0.8 above and 0.2 below still make a line one em high.
    return face < 0 ? 0.8f : static_cast<float>(FaceAt(face).ft->ascender) / FaceAt(face).unitsPerEm;
}
float Fonts::Descent(int face) {
    return face < 0 ? -0.2f : static_cast<float>(FaceAt(face).ft->descender) / FaceAt(face).unitsPerEm;
}
std::vector<ShapedGlyph> Fonts::Shape(int face, std::u32string_view text, size_t from, size_t count, uint32_t script, bool rightToLeft) {
    if (face < 0 || count == 0) return {};
    hb_buffer_t* buffer = hb_buffer_create();
    // Passes the whole text and marks the part to shape, so that letters at its edges can join by
    // their neighbours. Clusters therefore count from the start of the text, not of the part.
    hb_buffer_add_utf32(buffer, reinterpret_cast<const uint32_t*>(text.data()), static_cast<int>(text.size()), static_cast<unsigned>(from),
                        static_cast<int>(count));
    hb_buffer_set_direction(buffer, rightToLeft ? HB_DIRECTION_RTL : HB_DIRECTION_LTR);
    hb_buffer_set_script(buffer, static_cast<hb_script_t>(script));
    hb_shape(FaceAt(face).hb, buffer, nullptr, 0);

    unsigned length = 0;
    const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(buffer, &length);
    const hb_glyph_position_t* places = hb_buffer_get_glyph_positions(buffer, &length);
    // The font was left at its default scale of font units, so dividing gives shares of an em: 600
    // of 1000 becomes 0.6.
    float em = FaceAt(face).unitsPerEm;
    std::vector<ShapedGlyph> glyphs(length);
    for (unsigned i = 0; i < length; i++)
        glyphs[i] = {infos[i].codepoint, infos[i].cluster, static_cast<float>(places[i].x_advance) / em,
                     static_cast<float>(places[i].x_offset) / em, static_cast<float>(places[i].y_offset) / em};
    hb_buffer_destroy(buffer);
    return glyphs;
}

const GlyphPicture* Fonts::Picture(const GlyphLook& look) {
    State& state = TheState();
    auto known = state.pictures.find(look);
    if (known == state.pictures.end()) {
        GlyphPicture drawn = Draw(look);  // may throw all others away
        // Inserted only after drawing, since Draw may clear the map and make the earlier iterator
        // useless.
        known = state.pictures.emplace(look, std::move(drawn)).first;
    }
    // Empty pictures are remembered too, so a space is not drawn again, but the caller gets null
    // for them.
    return known->second.page ? &known->second : nullptr;
}
