// Functions for tiles that leave a rack, to the board or back into the bag.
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
// The only player who hasn't left the game. 0 if there are several.
int LastPlayingUserId(const ClassicLexaroDataParcel& game);

// Converts the tiles and sets their letters and scores. Throws CommonException for an unknown letter.
std::vector<Ref<Tile>> ToTiles(std::span<const Ref<TransferTile>> tiles, const DictionaryManager& dictionary);
// Removes tiles from a rack and returns the letters removed. A blank is " ", whatever letter it shows.
// Throws CommonException if the rack doesn't have a tile.
std::vector<LocaleLetter> RemoveFromRack(std::vector<Text>& rack, std::span<const Ref<Tile>> tiles);

// The letters that were exchanged, in sorted order.
struct ExchangedTiles {
    Text Played;
    Text Received;
};
// Exchanges tiles of a rack for new ones from the bag. If possible, the first `uniqueCount` new letters
// differ from all letters given back. Returns nothing, and changes nothing, if the bag has fewer than seven
// tiles.
std::optional<ExchangedTiles> ExchangeTiles(std::vector<Text>& rack, std::span<const Ref<Tile>> tiles,
    TileBagState& bag, IRandom& random, size_t uniqueCount = 0);

std::string SortedLetters(std::vector<Text> letters);

}
