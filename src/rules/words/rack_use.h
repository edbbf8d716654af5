// What a move takes from a rack and what it leaves, for the coach.
#pragma once
#include "rules/board/api/records/board.h"
#include "rules/board/tile.h"

namespace Lexaro {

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
TileUsage GetTileUsageForMove(GameLocale locale, std::vector<Text> rack, std::span<const Ref<TransferTile>> tiles);

}
