/*
 * Checks the choice of places and of tiles to exchange against the real rules and word lists in
 * content/rules. The tests of places lay a word on an empty board, search with a small rack and
 * compare the result with an independent source: the complete scan or the score that the rules
 * give. The last test needs no board and compares exchanged letters in several languages.
 */
#include "rules/words/bots/best_places.h"

#include <gtest/gtest.h>

#include "base/unicode.h"
#include "rules/modes/set_up_rules.h"
#include "rules/play/tile_placement.h"
#include "rules/words/bots/laid_tiles.h"
#include "rules/words/rack_use.h"
#include "rules/words/testing.h"

using namespace Lexaro;

TEST(BestPlaces, GiveEachWordItsHighestScoreAndSaveBlanks) {
    SetUpRules("content/rules");
    const BoardLayout layout = TestLayout();
    BoardState board(layout);
    Lay(board, layout, "cat", 6, 7, /*isVertical=*/false);
    const DawgFile list{GameLocale::English_US};
    const auto rack = EnglishRack("doneri ");

    const auto allMoves = DawgBoardScanner(list).Scan(layout, board, rack);
    const auto best = FindBestPlaces(list, layout, board, rack, /*tilesInBag=*/50);

    std::set<Text> seenWords;
    for (auto& move : best) {
        EXPECT_TRUE(seenWords.insert(move.word).second) << move.word;
        for (auto& other : allMoves) {
            // Places are ranked by score plus the value of the kept tiles. The score alone decides
            // only between places that take the same tiles, so other places of the word may well
            // score more.
            const bool usesSameTiles = other.word == move.word && other.blankBitMap == move.blankBitMap &&
                other.rackLettersUsed == move.rackLettersUsed;
            if (usesSameTiles) EXPECT_LE(other.score, move.score) << move.word;
        }
    }

    auto isPlain = [](auto& move) { return move.blankBitMap == 0; };
    const auto firstPlain = std::ranges::find_if(best, isPlain);
    // At least one word with the blank comes first: it uses all seven tiles.
    EXPECT_GT(firstPlain, best.begin());
    EXPECT_GT(best.end() - firstPlain, 50);
    // The list is sorted by value, and after the first word without a blank no word with one may
    // follow.
    EXPECT_TRUE(std::all_of(firstPlain, best.end(), isPlain));

    // If all places have more points than allowed, those with the lowest score are used.
    EXPECT_FALSE(FindBestPlaces(list, layout, board, rack, /*tilesInBag=*/50, /*maxPoints=*/0).empty());
}

// The word on the board consists of blanks, which are worth nothing. A scan that gave them their
// letters' points would score words that extend or cross BATH too high. So each score is compared
// with the one the rules work out for the laid tiles.
TEST(BestPlaces, ScoresAreCorrectBesideBlanks) {
    SetUpRules("content/rules");
    const BoardLayout layout = TestLayout();
    BoardState board(layout);
    Lay(board, layout, "BATH", 4, 7, /*isVertical=*/false);  // all blanks
    const DawgFile list{GameLocale::English_US};
    const auto rack = EnglishRack("oxen");

    const auto best = FindBestPlaces(list, layout, board, rack, /*tilesInBag=*/50);

    EXPECT_GT(best.size(), 5u);
    for (auto& move : best) {
        const auto tiles = MoveToPlayedTiles(rack, move, layout, board, list.Locale);
        DictionaryManager::SetupTiles(tiles, list.Locale);
        EXPECT_EQ(move.score, GetPotentialScore(layout, board, tiles)) << move.word;
    }
}

TEST(BestPlaces, FormNoOffensiveCrossingWord) {
    SetUpRules("content/rules");
    const BoardLayout layout = TestLayout();
    BoardState board(layout);
    Lay(board, layout, "as", 6, 7, /*isVertical=*/false);
    const DawgFile list{GameLocale::English_US};
    const auto rack = EnglishRack("so");

    // Of these two letters, only the S can lie behind AS.
    const int squareBehindAs = 7 * layout.Width + 8;
    // Only a vertical move is of interest, as it makes AS plus the S a crossing word. In a
    // horizontal move the same letters would be the main word, which is filtered separately.
    const auto laysSBehindAs = [&](const Move& move) {
        const auto squares = move.GetBoardIndexes(list.Locale, layout.Width);
        return move.isVertical && std::ranges::count(squares, squareBehindAs) > 0;
    };
    // This scan runs without the option that avoids offensive crossings. It proves that the place
    // exists, since otherwise the final check would pass without testing anything.
    const auto allMoves = DawgBoardScanner(list).Scan(layout, board, rack);
    EXPECT_TRUE(std::ranges::any_of(allMoves, laysSBehindAs)) << "People may lay such a word";

    // With an empty bag, the S isn't worth keeping.
    const auto best = FindBestPlaces(list, layout, board, rack, /*tilesInBag=*/0);
    // An empty list would also satisfy the next check.
    EXPECT_FALSE(best.empty());
    EXPECT_TRUE(std::ranges::none_of(best, laysSBehindAs));
}

TEST(BestPlaces, ExchangesKeepTheUsefulLetters) {
    using enum GameLocale;
    const std::tuple<GameLocale, const char*, const char*> cases[] = {
        {English_US, "vqe svv", "vqvv"},
        {English_US, "uvxiioz", "vi"},
        {English_US, "oipaiel", "oipi"},
        {German, "uvxiioz", "uvxioz"},
        {Turkish, "aeıoiuk", "ıoiu"},
    };
    for (auto [locale, letters, expected] : cases) {
        std::vector<Ref<Tile>> rack;
        // The Turkish ı takes two bytes in UTF-8, so the rack has to be split by code points and
        // not by chars.
        for (const char32_t letter : CodePoints(letters)) {
            rack.push_back(Tile::CreateFromLocaleLetter({locale, FromCodePoints({&letter, 1})}));
        }
        std::string exchangedLetters;
        for (auto& tile : TilesToExchange(locale, rack, /*tilesInBag=*/50)) {
            exchangedLetters += tile->Content.Letter.Str();
        }
        EXPECT_EQ(exchangedLetters, expected) << EnumName(locale);
    }
}
