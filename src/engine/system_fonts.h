// Finds fonts of the system for characters that the game's own fonts lack.
#pragma once

namespace Engine {

struct FontFile {
    std::filesystem::path path;
    int index = 0;  // of the font in the file, as FreeType counts
};

class SystemFonts {
public:
    // Has a thread read the list of fonts. This takes long if fontconfig doesn't know them yet, so until then
    // the searches find nothing. If there were any, `searchAgain` is called afterwards. Without BeginReading,
    // the first search reads the list itself.
    static void BeginReading(void (*searchAgain)());
    // Returns the font that suits the system's language best. Empty if none has the character.
    static std::optional<FontFile> FindWith(char32_t code);
    static const FontFile* FindEmojis();  // a font with coloured pictures, or null
};

}
