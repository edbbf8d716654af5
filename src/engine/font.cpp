/*
 * Finds and opens fonts, shapes text into glyphs, and paints the glyphs into shared texture pages.
 * Fonts live in a table by name, which also remembers names without a font and is never emptied.
 * HarfBuzz chooses and places glyphs in the font's own units, which become parts of its size,
 * while FreeType draws them in pixels. GlyphPicture looks for a finished picture first; otherwise
 * PaintGlyph draws the outline, adds an edge and a blur, and hands the pixels to GlyphPages.
 */
#include "engine/font.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_BITMAP_H
#include FT_GLYPH_H
#include FT_OUTLINE_H
#include FT_STROKER_H
#include FT_TRUETYPE_TABLES_H
#include <hb-ot.h>

#include "engine/device.h"

namespace Engine {

namespace fs = std::filesystem;

namespace {

FT_Library Library() {
    // If starting fails, the exception leaves the static unset, and the next call tries again.
    static FT_Library library = [] {
        FT_Library made = nullptr;
        if (FT_Init_FreeType(&made) != 0) throw InvalidOperation("The font library does not start");
        return made;
    }();
    return library;
}

std::vector<fs::path> FontFolders() {
    const fs::path home = Device::HomeFolder();
    // The order matters: a font in the program's own content is found before an installed one of
    // the same name.
    return {Device::ContentFolder() / "fonts", home / ".local/share/fonts", home / ".fonts",
        "/usr/share/fonts/truetype/lato", "/usr/local/share/fonts", "/usr/share/fonts"};
}

std::optional<fs::path> FindFontFile(const Text& name) {
    // A slash would lead out of the folders. Names that FontFor makes from paths have one too.
    if (name.Empty() || name.View().find('/') != std::string_view::npos) return {};
    for (auto& folder : FontFolders()) {
        std::error_code none;
        for (auto ending : {".ttf", ".otf"}) {
            if (fs::exists(folder / (name.Str() + ending), none)) return folder / (name.Str() + ending);
        }
        const auto options = fs::directory_options::skip_permission_denied;
        const fs::recursive_directory_iterator end;
        // A folder that doesn't exist sets the error, so the loop doesn't start and the next
        // folder follows.
        for (fs::recursive_directory_iterator at(folder, options, none); !none && at != end;
            at.increment(none)) {
            auto ending = at->path().extension();
            if ((ending == ".ttf" || ending == ".otf") && at->path().stem() == name.Str()) return at->path();
        }
    }
    return {};
}

std::unordered_map<std::string, std::unique_ptr<Font>>& Fonts() {
    static auto& fonts = *new std::unordered_map<std::string, std::unique_ptr<Font>>;
    return fonts;
}

}

Font* Font::Find(const Text& name) {
    auto [at, fresh] = Fonts().try_emplace(name.Str());
    // A name without a file keeps its null entry, so the folders are searched only once for it.
    if (fresh) {
        if (auto file = FindFontFile(name)) at->second.reset(new Font(name, {*file}));
    }
    return at->second.get();
}

Font& Font::Named(const Text& name) {
    if (Font* found = Find(name)) return *found;
    throw InvalidArgument(Concat(
        "No installed font has a file called ", name, ".ttf or .otf (Lato is in the package fonts-lato)"));
}

// The table already holds the entry for this font and never loses one, so its size is a number
// that no other font has. The first entry gives 1. GlyphPicture uses it in its keys.
Font::Font(Text name, const FontFile& file) : name(std::move(name)), _fontIndex(int(Fonts().size())) {
    if (FT_New_Face(Library(), file.path.c_str(), file.index, &_face) != 0) {
        throw FormatError(Concat("Broken font: ", file.path.string()));
    }
    hb_blob_t* blob = hb_blob_create_from_file(file.path.c_str());
    hb_face_t* face = hb_face_create(blob, unsigned(file.index & 0xFFFF));
    _shaper = hb_font_create(face);
    // The upper bits of the index choose a style of a variable font.
    if (const int style = file.index >> 16) hb_font_set_var_named_instance(_shaper, unsigned(style - 1));
    hb_face_destroy(face);
    hb_blob_destroy(blob);
    auto unitsPerEm = float(_face->units_per_EM);
    // With this scale HarfBuzz answers in font units. At 1000 units per em, an advance of 550
    // becomes 0.55 of the font's size.
    hb_font_set_scale(_shaper, _face->units_per_EM, _face->units_per_EM);
    ascent = _face->ascender / unitsPerEm;
    // FreeType gives a negative number for what lies below the baseline: -200 of 1000 units
    // becomes 0.2.
    descent = -_face->descender / unitsPerEm;
    lineHeight = _face->height / unitsPerEm;
    underline = _face->underline_position / unitsPerEm;
    thickness = std::max(_face->underline_thickness / unitsPerEm, 0.05f);
    auto* os2 = static_cast<TT_OS2*>(FT_Get_Sfnt_Table(_face, FT_SFNT_OS2));
    capHeight = os2 && os2->sCapHeight > 0 ? os2->sCapHeight / unitsPerEm : 0.7f;
    // Half the height of a small x, so that the line crosses the middle of small letters. Fonts
    // that don't state the height get 0.25.
    strike = os2 && os2->sxHeight > 0 ? os2->sxHeight / unitsPerEm / 2 : 0.25f;
}

Font::~Font() {
    if (_shaper) hb_font_destroy(_shaper);
    if (_face) FT_Done_Face(_face);
}

bool Font::HasCharacter(char32_t code) const {
    return FT_Get_Char_Index(_face, code) != 0;
}

Font& Font::FontFor(char32_t code) {
    // ASCII stays in this font even if it lacks the character, which then appears as a box.
    if (code < 0x80 || HasCharacter(code)) return *this;
    for (auto* other : {"Lato-Regular", "DejaVuSans"}) {
        if (Font* font = Find(other); font && font->HasCharacter(code)) return *font;
    }
    const auto file = SystemFonts::FindWith(code);
    if (!file) return *this;
    // One file can hold several faces, so the index belongs to the key.
    const Text otherName = Concat(file->path.string(), "#", file->index);
    auto [at, isNew] = Fonts().try_emplace(otherName.Str());
    if (isNew) at->second.reset(new Font(otherName, *file));
    // The entry is made before the font is opened, so it is null if an earlier attempt threw.
    return at->second ? *at->second : *this;
}

// Works on the name alone: bold turns "Lato-Regular" into "Lato-Bold" and "Lato-Bold" into
// "Lato-Black", and italic turns "Lato-Regular" into "Lato-Italic". If no such font is found, the
// text keeps this one.
Font& Font::Styled(bool bold, bool italic) {
    if (!bold && !italic) return *this;
    std::string family(name.View().substr(0, name.View().rfind('-')));
    // A name without a dash is all family. The minimum then gives an empty weight, where a start
    // beyond the end would throw.
    std::string weight = name.Str().substr(std::min(name.Size(), family.size() + 1));
    if (bold) {
        const bool isBold = weight == "Bold" || weight == "Heavy" || weight == "Black";
        weight = isBold ? "Black" : "Bold";
    }
    if (italic) weight = weight == "Regular" ? "Italic" : weight + "Italic";
    Font* styled = Find(family + "-" + weight);
    return styled ? *styled : *this;
}

std::vector<Font::Glyph> Font::ShapeText(std::u32string_view text) {
    hb_buffer_t* buffer = hb_buffer_create();
    hb_buffer_add_utf32(
        buffer, reinterpret_cast<const uint32_t*>(text.data()), int(text.size()), 0, int(text.size()));
    // The letters keep their order, even those of scripts that run from right to left.
    hb_buffer_set_direction(buffer, HB_DIRECTION_LTR);
    // Fills in only what is still unset, so the direction has to be set before.
    hb_buffer_guess_segment_properties(buffer);
    // By default, a letter and its accents would share the number of the letter.
    hb_buffer_set_cluster_level(buffer, HB_BUFFER_CLUSTER_LEVEL_MONOTONE_CHARACTERS);
    // Without ligatures, each character has its own glyph, which can be moved and coloured.
    static const hb_feature_t features[] = {{HB_TAG('l', 'i', 'g', 'a'), 0, 0, HB_FEATURE_GLOBAL_END},
        {HB_TAG('c', 'l', 'i', 'g'), 0, 0, HB_FEATURE_GLOBAL_END}};
    hb_shape(_shaper, buffer, features, 2);
    unsigned count = 0;
    auto* infos = hb_buffer_get_glyph_infos(buffer, &count);
    auto* places = hb_buffer_get_glyph_positions(buffer, &count);
    auto unitsPerEm = float(_face->units_per_EM);
    std::vector<Glyph> glyphs;
    for (unsigned i = 0; i < count; ++i) {
        uint32_t id = infos[i].codepoint;
        auto [box, fresh] = _boxes.try_emplace(id);
        if (fresh) {
            hb_glyph_extents_t extents{};
            hb_font_get_glyph_extents(_shaper, id, &extents);
            // HarfBuzz measures upwards and gives a negative height from the top edge. A bearing
            // of 700 and a height of -710 at 1000 units make a box from -0.01 that is 0.71 high.
            box->second = {extents.x_bearing / unitsPerEm, (extents.y_bearing + extents.height) / unitsPerEm,
                extents.width / unitsPerEm, -extents.height / unitsPerEm};
        }
        // A space has an empty box, but its advance still counts.
        const bool isVisible = box->second.width > 0 && box->second.height > 0;
        glyphs.push_back({id, isVisible, infos[i].cluster, places[i].x_advance / unitsPerEm,
            {places[i].x_offset / unitsPerEm, places[i].y_offset / unitsPerEm}, box->second});
    }
    hb_buffer_destroy(buffer);
    return glyphs;
}

// ---- Pictures of glyphs, many on a page ----

namespace {

// Holds the font and each field of GlyphLook. A new field that changes the picture must be added
// here and to the hash, or different looks would share one picture.
struct PictureKey {
    int font, quarters, size, outline, blur;  // lengths in quarters of a pixel
    uint32_t glyph;
    bool operator==(const PictureKey&) const = default;
};
struct KeyHash {
    size_t operator()(const PictureKey& k) const {
        size_t h = k.glyph;
        for (int part : {k.font, k.quarters, k.size, k.outline, k.blur}) h = h * 1'000'003 + size_t(part);
        return h;
    }
};

struct GlyphPages {
    static constexpr int Side = 1024, MaxPages = 8;  // the size of a page, and how many are kept
    std::unordered_map<PictureKey, Font::Picture, KeyHash> pictures;
    std::vector<Ref<Texture>> pages;
    // Starting at the bottom makes the first picture open a page.
    int x = 0, y = Side, rowHeight = 0;  // where the next picture goes, and the height of its row

    // Starts again without pages when there are too many. What is still being drawn keeps its page alive.
    void ClearIfFull() {
        // A ninth page can still be opened and filled. The next picture that isn't known yet then
        // clears them.
        if (int(pages.size()) <= MaxPages) return;
        pictures.clear();
        pages.clear();
        // This is enough to force a new page, and AddPicture resets the rest along with it.
        y = Side;
    }
    void AddPicture(Font::Picture& picture, const Bitmap& pixels) {
        constexpr int gap = 2;
        if (pixels.width + gap > Side || pixels.height + gap > Side) {  // needs a page of its own
            // Such a page isn't in the list and doesn't count towards the limit. The picture keeps
            // its place at 0, 0.
            picture.page = Make<Texture>(pixels);
            return;
        }
        // Pictures 30 pixels wide take 32 with the gap, so exactly 32 of them fill a row of 1024.
        if (x + pixels.width + gap > Side) {
            x = 0;
            y += rowHeight;
            rowHeight = 0;
        }
        if (y + pixels.height + gap > Side) {
            pages.push_back(Make<Texture>(Bitmap(Side, Side)));
            x = y = rowHeight = 0;
        }
        picture.page = pages.back();
        picture.u = x;
        picture.v = y;
        picture.page->Write(x, y, pixels);
        x += pixels.width + gap;
        rowHeight = std::max(rowHeight, pixels.height + gap);
    }
};
GlyphPages& AllPages() {
    static auto& pages = *new GlyphPages;
    return pages;
}

int ToQuarters(float pixels) {
    return int(std::lround(pixels * 4));
}

// Three passes of a moving average look almost like a Gaussian blur.
void Blur(std::vector<uint8_t>& alpha, int width, int height, int radius) {
    // Handles one row with a step of 1, or one column with a step of the width. It reads from a
    // copy, since the results overwrite the source.
    auto pass = [&](size_t start, int count, size_t step) {
        std::vector<uint8_t> line(static_cast<size_t>(count));
        for (int i = 0; i < count; ++i) line[size_t(i)] = alpha[start + size_t(i) * step];
        int sum = 0;
        // The sum slides along: it gains the value that enters the window and loses the one that
        // leaves. The rounds below 0 only fill it. What lies outside counts as 0, so 0, 90, 0 with
        // radius 1 becomes 30, 30, 30.
        for (int i = -radius; i < count; ++i) {
            if (i + radius < count) sum += line[size_t(i + radius)];
            if (i - radius - 1 >= 0) sum -= line[size_t(i - radius - 1)];
            if (i >= 0) alpha[start + size_t(i) * step] = uint8_t(sum / (2 * radius + 1));
        }
    };
    for (int times = 0; times < 3; ++times) {
        for (int y = 0; y < height; ++y) pass(size_t(y) * width, width, 1);
        for (int x = 0; x < width; ++x) pass(size_t(x), height, size_t(width));
    }
}

}

// Coarser steps for larger sizes keep the number of different pictures small: 13.1 becomes 13, and
// 201 becomes 200. GlyphPicture doesn't round by itself, so callers do it first.
float Font::PictureSizeFor(float pixels) {
    float step = 4;
    if (pixels < 48) {
        step = 0.25f;
    } else if (pixels < 128) {
        step = 1;
    }
    return std::clamp(std::round(pixels / step) * step, 1.f, 1000.f);
}

const Font::Picture& Font::GlyphPicture(const GlyphLook& look) {
    auto& pages = AllPages();
    PictureKey key{_fontIndex, look.quarters, ToQuarters(look.pixels), ToQuarters(look.outline),
        ToQuarters(look.blur), look.glyph};
    if (auto known = pages.pictures.find(key); known != pages.pictures.end()) return known->second;
    // This has to come before painting, which puts the new picture on a page. It is also why a
    // returned reference may not outlive the next call.
    pages.ClearIfFull();
    // Empty pictures are stored as well, so a glyph without a drawing isn't tried each time.
    return pages.pictures[key] = PaintGlyph(look);
}

Font::Picture Font::PaintGlyph(const GlyphLook& look) {
    // FreeType counts in 64ths of a pixel, so 12.25 becomes 784. At 72 dots per inch a point is a
    // pixel. The face is shared by all sizes, so the size is set for each picture.
    const auto size = FT_F26Dot6(std::lround(look.pixels * 64));
    FT_Set_Char_Size(_face, /*char_width=*/0, size, /*horz_resolution=*/72, /*vert_resolution=*/72);
    // An embedded bitmap would have no outline to move or widen.
    if (FT_Load_Glyph(_face, look.glyph, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP) != 0 ||
        _face->glyph->format != FT_GLYPH_FORMAT_OUTLINE) {
        return {};
    }
    // A quarter of a pixel is 16 of 64 parts. The move must come before FT_Get_Glyph, which copies
    // the outline.
    FT_Outline_Translate(&_face->glyph->outline, look.quarters * 16, 0);
    FT_Glyph glyph;
    if (FT_Get_Glyph(_face->glyph, &glyph) != 0) return {};
    if (look.outline > 0) {
        FT_Stroker stroker;
        FT_Stroker_New(Library(), &stroker);
        FT_Stroker_Set(stroker, FT_Fixed(std::lround(look.outline * 64)), FT_STROKER_LINECAP_ROUND,
            FT_STROKER_LINEJOIN_ROUND, 0);
        // Keeps only the outer border, which gives the whole glyph grown by the outline and not a
        // hollow ring. The old glyph is freed and replaced.
        FT_Glyph_StrokeBorder(&glyph, stroker, /*inside=*/false, /*destroy=*/true);
        FT_Stroker_Done(stroker);
    }
    if (FT_Glyph_To_Bitmap(&glyph, FT_RENDER_MODE_NORMAL, /*origin=*/nullptr, /*destroy=*/true) != 0) {
        // After a failure the glyph is still the old one and has to be freed here.
        FT_Done_Glyph(glyph);
        return {};
    }
    auto* drawn = reinterpret_cast<FT_BitmapGlyph>(glyph);
    // The picture has an empty edge, for the blur, and for smooth sides when it is drawn at an angle.
    const int radius = int(std::ceil(look.blur / 1.7f));
    // Each of the three passes spreads the picture by the radius, and one pixel stays empty. A
    // blur of 3 gives a radius of 2 and an edge of 7.
    const int edge = radius * 3 + 1;
    Picture picture;
    const int width = int(drawn->bitmap.width) + 2 * edge;
    const int height = int(drawn->bitmap.rows) + 2 * edge;
    std::vector<uint8_t> alpha(size_t(width) * height);
    for (int y = 0; y < int(drawn->bitmap.rows); ++y) {
        std::copy_n(drawn->bitmap.buffer + y * drawn->bitmap.pitch, drawn->bitmap.width,
            alpha.begin() + (y + edge) * width + edge);
    }
    if (radius > 0) Blur(alpha, width, height, radius);
    picture.left = drawn->left - edge;
    // FreeType measures the top upwards from the baseline, so the sign changes. A top of 9 with an
    // edge of 1 gives -10.
    picture.top = -drawn->top - edge;
    FT_Done_Glyph(glyph);
    // Nothing was drawn, as for a space. The result has no page, and its size is 0.
    if (width <= 2 * edge || height <= 2 * edge) return {};
    picture.width = width;
    picture.height = height;
    Bitmap pixels(width, height);
    // White multiplied by its alpha, so the four channels are equal.
    std::ranges::transform(alpha, pixels.pixels.begin(), [](uint8_t a) { return Color32{a, a, a, a}; });
    AllPages().AddPicture(picture, pixels);
    return picture;
}

}
