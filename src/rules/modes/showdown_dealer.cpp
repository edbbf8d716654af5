/*
 * Deals the tiles of a showdown and finds the words that letters can make in its slots. RefillRack
 * draws the missing tiles, makes one of them special and adds a whole new rack if the letters make
 * no word. Its random choices come from one seeded generator, so the same calls in the same order
 * give the same deals.
 */
#include "rules/modes/showdown_dealer.h"

#include "modes/api/records/showdown.h"
#include "platform/foundation/log.h"
#include "rules/board/api/records/board.h"
#include "rules/board/api/records/board_state.h"
#include "rules/board/character_mappings.h"
#include "rules/modes/word_puzzle.h"
#include "rules/words/bots/bot_move_helper.h"

namespace Lexaro {

std::vector<Move> FindShowdownWords(
    const DawgBoardScanner& scanner, std::span<const Text> letters, std::span<const PremiumTileType> slots) {
    // The slots become an empty board with a single row, so the scanner for ordinary boards can
    // find the words.
    BoardLayout row;
    row.Width = int16_t(slots.size());
    row.Height = 1;
    for (PremiumTileType slot : slots) {
        const bool isStart = row.Squares.empty();
        auto& square = row.Squares.emplace_back();
        square.IsStart = isStart;
        // The start square doubles the word, whatever the slot.
        square.TileMultiplier = isStart ? 1 : LetterMultiplier(slot);
        square.WordMultiplier = isStart ? 2 : WordMultiplier(slot);
    }
    auto moves = scanner.Scan(row, BoardState(row), BotMoveHelper::CreateRack(scanner.Locale(), letters));
    // The length is measured with the locale, because a letter can have two characters, as in
    // Spanish.
    std::erase_if(moves, [&](auto& move) { return move.GetLength(scanner.Locale()) < 2; });
    return moves;
}

static std::vector<PremiumTileType> SlotsOf(const ShowdownLevelDto& level) {
    auto slots = level.PremiumSquares;
    if (std::ssize(slots) != level.WordSize) {
        Log::Error("The premium tiles list is not the same size as the rack");
    }
    // This cuts a list that is too long and fills up one that is too short, so a wrong size is
    // logged but doesn't stop the round.
    slots.resize(std::min(size_t(level.WordSize), ShowdownDealer::MaxTiles));
    return slots;
}

ShowdownDealer::ShowdownDealer(const ShowdownModule& rules, int randomSeed, SpecialTilesConfig specialTiles)
    : SpecialTiles(std::move(specialTiles)),
      RackSize(std::min(size_t(rules.Level().RackSize), MaxTiles)),
      Slots(SlotsOf(rules.Level())),
      _rules(rules),
      _scanner(rules.Dictionary().Dawg()),
      _random(randomSeed) {}

std::vector<ShowdownTile> ShowdownDealer::DrawTiles(size_t count, std::span<const Text> rack) {
    const auto drawnLetters = _rules.DrawLetters(count, rack, _random);
    if (!drawnLetters) throw InvalidOperation("The round's bag has too few tiles for a rack");
    std::vector<ShowdownTile> tiles;
    for (auto& [locale, letter] : *drawnLetters) {
        tiles.push_back({letter, CharacterMappings::GetScoreForLetter(locale, letter)});
    }
    return tiles;
}

ShowdownDealer::Deal ShowdownDealer::RefillRack(std::span<const Text> rack) {
    // The smaller of the two sizes is subtracted because the numbers are unsigned: a rack larger
    // than RackSize then gets no tiles instead of a huge number. A full rack returns at once,
    // without a check that it has a word.
    Deal deal{DrawTiles(RackSize - std::min(RackSize, rack.size()), rack), {}};
    if (deal.AddedTiles.empty()) return deal;
    // In the first deal the first tile is special, later a random one.
    const size_t specialIndex = _hasDealt ? size_t(_random.Next(int(deal.AddedTiles.size()))) : 0;
    _hasDealt = true;
    auto& special = deal.AddedTiles[specialIndex];
    const auto& kind = SpecialTiles.PickKind(_random);
    special.Status = kind.Type;
    // The score of the kind replaces that of the letter.
    special.Score = kind.Score;

    std::vector<Text> letters(rack.begin(), rack.end());
    for (auto& tile : deal.AddedTiles) letters.push_back(tile.Letter);
    if (!HasWord(letters)) deal.ReplacementRack = ReplaceRack();
    return deal;
}

// Draws whole racks until one has a word. The 50th is returned unchecked, so the loop ends, but a
// word is not certain. No tile is made special here.
std::vector<ShowdownTile> ShowdownDealer::ReplaceRack() {
    static constexpr int MaxTries = 50;
    for (int tries = 1;; ++tries) {
        auto tiles = DrawTiles(RackSize, {});
        std::vector<Text> letters;
        for (auto& tile : tiles) letters.push_back(tile.Letter);
        if (tries == MaxTries || HasWord(letters)) return tiles;
    }
}

}
