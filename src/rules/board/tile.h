// One tile, on a rack or on the board.
#pragma once
#include "base/object.h"
#include "rules/board/api/records/locale_letter.h"
#include "rules/board/character_mappings.h"

namespace Lexaro {

// A tile is sent and saved as a flag byte: the id of its letter, and the bit 0x80 for a blank. A blank keeps
// this bit when it gets a letter.
class Tile : public Object {
public:
    static constexpr const char* BLANK_LETTER = " ";
    static constexpr uint8_t BLANK_TILE_FLAG = 0x80;
    static constexpr uint8_t UNKNOWN_LETTER_FLAG = 0xFF;

    // `letter` may be "ch" or "ä". Returns UNKNOWN_LETTER_FLAG for a letter that the locale doesn't have.
    static uint8_t GetFlagForLetter(GameLocale locale, std::string_view letter, bool isBlank);
    static std::optional<std::string_view> GetLetterForFlag(GameLocale locale, uint8_t flags);
    static bool IsBlankTile(uint8_t flags) { return flags & BLANK_TILE_FLAG; }
    static Ref<Tile> CreateFromLocaleLetter(const LocaleLetter& letter);

    Tile() = default;
    explicit Tile(uint8_t flags, int boardIndex = 0) : BoardIndex(boardIndex) { SetFlags(flags); }

    bool IsBlank = false;
    LocaleLetter Content;  // the letter that the tile shows; empty until SetContent is called
    int Score = 0;
    bool IsBoardTile = false;
    int BoardIndex = 0;
    std::optional<uint16_t> ScoreOverride;

    uint8_t Flags() const { return IsBlank ? _flags | BLANK_TILE_FLAG : _flags; }
    void SetFlags(uint8_t flags);  // 0 also makes a blank
    // The id of the letter, also if a blank stands for it. 0 for a blank without a letter.
    uint8_t GetCharacterCode() const { return _flags & ~BLANK_TILE_FLAG; }

    void SetContent(GameLocale locale);  // shows the letter that the flags contain
    void ChangeLetter(uint8_t flags, GameLocale locale);
    void ChangeLetter(std::string_view letter, GameLocale locale) {
        ChangeLetter(GetFlagForLetter(locale, letter, false), locale);
    }
    bool IsDummy() const { return Content.Letter.Empty(); }

private:
    uint8_t _flags = 0;
};

}
