// Deals the tiles of a showdown round, both on the player's device and on the server. The tiles depend only
// on the game's seed and on the tiles that the player has used, not on how they were arranged. So the server
// knows which tiles the player can have had.
#pragma once
#include "platform/foundation/random.h"
#include "rules/modes/showdown.h"
#include "rules/words/dawg_board_scanner.h"

namespace Lexaro {

struct ShowdownTile {
    Text Letter;
    int Score = 0;
    ShowdownPremiumTileStatus Status{};
};

// Finds the words that `letters` can spell in the slots. The scores are those of a board whose start square
// is the first slot.
std::vector<Move> FindShowdownWords(
    const DawgBoardScanner& scanner, std::span<const Text> letters, std::span<const PremiumTileType> slots);

class ShowdownDealer {
public:
    static constexpr size_t MaxTiles = 8;  // limit for the rack and for the word

    ShowdownDealer(const ShowdownModule& rules, int randomSeed, SpecialTilesConfig specialTiles);

    const SpecialTilesConfig SpecialTiles;
    const size_t RackSize;
    const std::vector<PremiumTileType> Slots;

    struct Deal {
        std::vector<ShowdownTile> AddedTiles;  // one of them is special
        // A new rack that replaces the whole old one. Empty if the old rack has a word with the added tiles.
        std::vector<ShowdownTile> ReplacementRack;
    };
    Deal RefillRack(std::span<const Text> rack);  // `rack`: the letters that are left after a word
    std::vector<ShowdownTile> ReplaceRack();  // draws a whole new rack, if possible one that has a word
    // Chooses one of `count` tiles to become golden, and returns its index.
    size_t ChooseGoldenTile(size_t count) { return size_t(_random.Next(int(count))); }

private:
    std::vector<ShowdownTile> DrawTiles(size_t count, std::span<const Text> rack);
    bool HasWord(std::span<const Text> letters) const {
        return !FindShowdownWords(_scanner, letters, Slots).empty();
    }

    const ShowdownModule& _rules;
    const DawgBoardScanner _scanner;
    PseudoRandom _random;
    bool _hasDealt = false;
};

}
