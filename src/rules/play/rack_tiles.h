// Tiles on their way from a rack to the board or back into the bag.
#pragma once
#include "rules/board/api/records/board.h"
#include "rules/play/dictionary_manager.h"

namespace Kindrel {
class IRandom;
}

namespace Lexaro {

struct ClassicLexaroDataParcel;
struct LexaroPlayerStateDataParcel;

Ref<LexaroPlayerStateDataParcel> PlayerOf(const ClassicLexaroDataParcel& game, int userId);  // or null
int LastPlayingUserId(const ClassicLexaroDataParcel& game);  // when all others have left; or else 0

// With letter and value. These throw CommonException for a letter that the language, or the rack, does not have.
std::vector<Ref<Tile>> ToTiles(std::span<const Ref<TransferTile>> tiles, const DictionaryManager& dictionary);
// Takes them off a rack and answers its letters: " " for a blank, whatever it shows.
std::vector<LocaleLetter> TakeFromRack(std::vector<Text>& rack, std::span<const Ref<Tile>> tiles);

// Letters, sorted.
struct ExchangedTiles {
    Text Played;
    Text Received;
};
// New letters for tiles of a rack, the first `unique` ones others than those given back, if possible. Nothing happens with
// fewer than seven tiles in the bag.
std::optional<ExchangedTiles> ExchangeTiles(std::vector<Text>& rack, std::span<const Ref<Tile>> tiles,
    TileBagState& bag, IRandom& random, size_t unique = 0);

std::string SortedLetters(std::vector<Text> letters);

}
