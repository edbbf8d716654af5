// Finds fonts of the system for characters that the game's own fonts lack.
#pragma once

namespace Engine {

struct FontFile {
    std::filesystem::path path;
    int index = 0;  // of the font in the file, as FreeType counts
};

class SystemFonts {
public:
    // Has a thread read the list of fonts, because that takes too long for a frame. The first search waits for
    // it.
    static void BeginReading();
    // Returns the font that suits the system's language best. Empty if none has the character.
    static std::optional<FontFile> FindWith(char32_t code);
    static std::optional<FontFile> FindEmojis();  // a font with coloured pictures
};

}
