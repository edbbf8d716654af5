// Deals the tiles of a player's round, on his device and on the server. They follow from the game's seed and from what he has used,
// however it lay; so the server knows what he can have had.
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

// The words that some tiles can lay into the slots, scored as on a board whose start is the first slot.
std::vector<Move> FindShowdownWords(
    const DawgBoardScanner& scanner, std::span<const Text> letters, std::span<const PremiumTileType> slots);

class ShowdownDealer {
public:
    static constexpr size_t MostTiles = 8;  // on the rack, and in the word

    ShowdownDealer(const ShowdownModule& rules, int randomSeed, SpecialTilesConfig specialTiles);

    const SpecialTilesConfig SpecialTiles;
    const size_t RackSize;
    const std::vector<PremiumTileType> Slots;

    struct Deal {
        std::vector<ShowdownTile> Added;  // one of them is special
        std::vector<ShowdownTile> Instead;  // of the whole rack, if it had no word with them
    };
    Deal Refill(std::span<const Text> rack);  // to what a word has left
    std::vector<ShowdownTile> Replace();  // the whole rack, by one that has a word
    // one of so many tiles to be gilded
    size_t Choose(size_t count) { return size_t(_random.Next(int(count))); }

private:
    std::vector<ShowdownTile> Draw(size_t count, std::span<const Text> rack);
    bool HasWord(std::span<const Text> letters) const {
        return !FindShowdownWords(_scanner, letters, Slots).empty();
    }

    const ShowdownModule& _rules;
    const DawgBoardScanner _scanner;
    PseudoRandom _random;
    bool _hasDealt = false;
};

}
