/*
 * Converts between letters, flag bytes, tiles and the TransferTile records that carry them.
 * SetFlags stores the byte and decides whether the tile is a blank, and SetContent then looks up
 * the letter to show.
 */
#include "rules/board/tile.h"

#include "platform/foundation/log.h"
#include "rules/board/api/records/board.h"

namespace Lexaro {

uint8_t Tile::GetFlagForLetter(GameLocale locale, std::string_view letter, bool isBlank) {
    auto id =
        CharacterMappings::LetterId(locale, CharacterMappings::ConvertAllToMultiCharacters(locale, letter));
    if (!id) return UNKNOWN_LETTER_FLAG;
    // The letter with the id 5 gives 0x05, or 0x85 if a blank stands for it.
    return *id | (isBlank ? BLANK_TILE_FLAG : 0);
}

std::optional<std::string_view> Tile::GetLetterForFlag(GameLocale locale, uint8_t flags) {
    auto letters = CharacterMappings::CharacterMap(locale);
    size_t id = flags & ~BLANK_TILE_FLAG;
    return id < letters.size() ? std::optional(letters[id]) : std::nullopt;
}

Ref<Tile> Tile::CreateFromLocaleLetter(const LocaleLetter& letter) {
    auto tile =
        Make<Tile>(CharacterMappings::LetterId(letter.Locale, letter.Letter).value_or(UNKNOWN_LETTER_FLAG));
    tile->Content = letter;
    return tile;
}

void Tile::SetFlags(uint8_t flags) {
    _flags = flags;
    // IsBlank is set here but not cleared. So a blank that ChangeLetter gives plain flags stays a
    // blank, and Flags() adds the bit again.
    if (flags == 0 || IsBlankTile(flags)) IsBlank = true;
}

void Tile::SetContent(GameLocale locale) {
    if (auto letter = GetLetterForFlag(locale, _flags)) {
        Content = {locale, *letter};
    } else {
        Log::Error(Concat("No character mapping for flag ", GetCharacterCode(), " (", _flags,
            " before removing blank tile flag) in locale ", EnumName(locale)));
    }
}

void Tile::ChangeLetter(uint8_t flags, GameLocale locale) {
    SetFlags(flags);
    SetContent(locale);
}

Ref<Tile> TransferTile::ToTile() const {
    // The new tile has flags but no Content yet, as that needs a locale: SetContent must follow. A
    // missing index becomes 0.
    auto tile = Make<Tile>(Flags, BoardIndex.value_or(0));
    tile->ScoreOverride = ScoreOverride;
    return tile;
}

Ref<TransferTile> TransferTile::FromTile(const Tile& tile) {
    auto transfer = Make<TransferTile>();
    transfer->Flags = tile.Flags();
    transfer->BoardIndex = uint16_t(tile.BoardIndex);
    transfer->ScoreOverride = tile.ScoreOverride;
    return transfer;
}

}
