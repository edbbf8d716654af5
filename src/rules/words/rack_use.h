// What a move takes from a rack, and what it leaves there.
#pragma once
#include "rules/board/api/records/board.h"
#include "rules/board/tile.h"

namespace Lexaro {

// A tile that is too good to spend where a move without it scores as much.
bool IsPrecious(GameLocale locale, const Text& letter);

// About how many points these letters will bring or cost in later turns.
int LeaveValue(GameLocale locale, std::span<const Text> leave, int tilesInBag);
// By what stays of a rack: bit i of the position stands for the tile in slot i.
std::vector<int> LeaveValues(GameLocale locale, std::span<const Ref<Tile>> rack, int tilesInBag);
// Those without which the others are worth most; at least one.
std::vector<Ref<Tile>> TilesToExchange(GameLocale locale, std::span<const Ref<Tile>> rack, int tilesInBag);

// Letters in order, equal ones together; a blank is " ".
class EducationRack {
public:
    EducationRack(GameLocale locale, std::vector<Text> letters);

    const std::vector<Text>& Letters() const { return _letters; }
    bool IsAllVowels() const;      // these two are false for an empty rack
    bool IsAllConsonants() const;  // a blank counts as one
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
// Throws InvalidOperation when the rack lacks one of the tiles.
TileUsage GetTileUsageForMove(
    GameLocale locale, std::vector<Text> rack, std::span<const Ref<TransferTile>> tiles);

}
