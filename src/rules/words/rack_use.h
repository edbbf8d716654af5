// Rates the tiles that stay on a rack after a move, and finds out which tiles a move takes.
#pragma once
#include "rules/board/api/records/board.h"
#include "rules/board/tile.h"

namespace Lexaro {

// Whether a letter is so useful that a move without it is better than another one with the same score.
bool IsPrecious(GameLocale locale, const Text& letter);

// Estimates how many points the letters left on a rack will bring or cost in later turns.
int LeaveValue(GameLocale locale, std::span<const Text> leave, int tilesInBag);
// The values of everything that can be left of a rack. Bit i of the index is set if the tile in slot i stays.
std::vector<int> LeaveValues(GameLocale locale, std::span<const Ref<Tile>> rack, int tilesInBag);
// The tiles that should be exchanged, so that the others are worth most. This is at least one.
std::vector<Ref<Tile>> TilesToExchange(GameLocale locale, std::span<const Ref<Tile>> rack, int tilesInBag);

// The sorted letters of a rack, with " " for a blank.
class EducationRack {
public:
    EducationRack(GameLocale locale, std::vector<Text> letters);

    const std::vector<Text>& Letters() const { return _letters; }
    bool IsAllVowels() const;  // false for an empty rack
    bool IsAllConsonants() const;  // the same; a blank counts as a consonant
    bool ContainsAny(std::span<const Text> letters) const;

    struct Run {
        int Amount;
        Text Tile;
    };
    std::vector<Run> FindTilesWithCountBeyondMaxAmount(int maxAmount) const;

private:
    GameLocale _locale;
    std::vector<Text> _letters;
};

struct TileUsage {
    std::vector<Ref<Tile>> Play;
    std::vector<Ref<Tile>> Leave;
};
// Throws InvalidOperation if the rack lacks one of the tiles.
TileUsage GetTileUsageForMove(
    GameLocale locale, std::vector<Text> rack, std::span<const Ref<TransferTile>> tiles);

}
