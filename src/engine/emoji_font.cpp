/*
 * Finds the picture of an emoji in the system's emoji font and returns it as a sprite. FindEmoji
 * opens the font on its first use, lets HarfBuzz turn the code points into a single glyph, and has
 * FreeType load the coloured bitmap of that glyph. Pictures that are still in use are shared by
 * glyph number; others are painted anew.
 */
#include "engine/emoji_font.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include <hb.h>

#include "engine/system_fonts.h"

namespace Engine {

namespace {

struct EmojiFont {
    FT_Face face = nullptr;  // null if the font can't be used
    hb_font_t* shaper = nullptr;
    std::unordered_map<uint32_t, Watcher> pictures;  // those that are in use, by the glyph's number

    explicit EmojiFont(const FontFile& file) {
        FT_Library library;
        if (FT_Init_FreeType(&library) != 0) return;
        if (FT_New_Face(library, file.path.c_str(), file.index, &face) != 0) return;
        // The last size is the largest. Fonts without sizes describe their pictures in another way.
        if (FT_Select_Size(face, face->num_fixed_sizes - 1) != 0) {
            FT_Done_Face(std::exchange(face, nullptr));
            return;
        }
        hb_blob_t* blob = hb_blob_create_from_file(file.path.c_str());
        hb_face_t* shapes = hb_face_create(blob, unsigned(file.index));
        shaper = hb_font_create(shapes);
        // The shaper holds its own reference to the face, and the face one to the blob, so these
        // can go.
        hb_face_destroy(shapes);
        hb_blob_destroy(blob);
    }

    // Returns the only glyph of the character, or 0 if it has none or several.
    uint32_t GlyphOf(std::u32string_view character) const {
        hb_buffer_t* buffer = hb_buffer_create();
        hb_buffer_add_utf32(buffer, reinterpret_cast<const uint32_t*>(character.data()),
            int(character.size()), 0, int(character.size()));
        hb_buffer_guess_segment_properties(buffer);
        hb_shape(shaper, buffer, /*features=*/nullptr, 0);
        unsigned count = 0;
        const auto* glyphs = hb_buffer_get_glyph_infos(buffer, &count);
        // Shaping has replaced the code points by glyph numbers. The two code points of a flag
        // give one glyph if the font joins them; two glyphs give 0.
        const uint32_t glyph = count == 1 ? glyphs[0].codepoint : 0;
        hb_buffer_destroy(buffer);
        return glyph;
    }

    Ref<Sprite> Paint(uint32_t glyph) const {
        // This refers to the glyph slot of the face, so it describes the glyph only after
        // FT_Load_Glyph has filled it.
        const auto& picture = face->glyph->bitmap;
        if (FT_Load_Glyph(face, glyph, FT_LOAD_COLOR) != 0 || picture.pixel_mode != FT_PIXEL_MODE_BGRA) {
            return nullptr;
        }
        Bitmap pixels(int(picture.width), int(picture.rows));
        for (int y = 0; y < pixels.height; ++y) {
            const uint8_t* from = picture.buffer + y * picture.pitch;
            for (int x = 0; x < pixels.width; ++x, from += 4) {
                // FreeType stores blue first. Its colours are already multiplied by alpha and are
                // copied like that.
                pixels.Row(y)[x] = {from[2], from[1], from[0], from[3]};
            }
        }
        return Make<Sprite>(Make<Texture>(std::move(pixels)));
    }
};

}

Ref<Sprite> FindEmoji(std::u32string_view character) {
    const FontFile* file = SystemFonts::FindEmojis();
    if (!file) return nullptr;
    // Made once. If the font can't be used, its face stays null and later calls return null too.
    static auto& font = *new EmojiFont(*file);
    // The character must not be empty, as its first code point is read here.
    if (!font.face || !FT_Get_Char_Index(font.face, character[0])) return nullptr;
    const uint32_t glyph = font.GlyphOf(character);
    if (glyph == 0) return nullptr;
    auto& watcher = font.pictures[glyph];
    if (auto known = watcher.Hold()) return Ref<Sprite>(known);
    Ref<Sprite> picture = font.Paint(glyph);
    if (picture) watcher = picture.Held();
    return picture;
}

}
