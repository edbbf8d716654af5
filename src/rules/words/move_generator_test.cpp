/*
 * Guards the move search in two ways. One test replays simulated games with a fixed seed and
 * compares the number of moves and a checksum with recorded values. The other runs a second
 * generator on a few positions in each language and compares the results move by move. Both
 * collect the moves through the same helper, and the output operator makes a failed comparison
 * readable.
 */
#include "rules/words/move_generator.h"

#include <gmock/gmock.h>

#include "rules/words/testing.h"
#include "rules/words/word_dictionary_factory.h"
#include "rules/words/generator_testing.h"

namespace Lexaro {

// Bit i of the blank map belongs to letter i of the word, so 5 means blanks in places 0 and 2.
static std::ostream& operator<<(std::ostream& out, const Move& move) {
    const char* direction = move.isVertical ? " down " : " across ";
    const char* bingo = move.isBingo ? " bingo" : "";
    return out << move.word << " at " << move.x << "," << move.y << direction << move.score << " blanks "
               << move.blankBitMap << " laid " << int(move.rackLettersUsed) << bingo;
}

static AllValidMovesFilter FindMoves(
    const Dawg& dawg, const BoardLayout& layout, const GamePosition& position) {
    AllValidMovesFilter found(layout);
    GenerateMoves(dawg, layout, position.tiles, position.rack, found);
    return found;
}

// Counts all moves of 1,000 positions and computes a checksum. Both numbers change only with the rules and
// with the English word list.
TEST(MoveGenerator, FindsExactlyTheRecordedMoves) {
    const BoardLayout layout = TestLayout();
    auto english = WordDictionaryFactory().GetDictionaryForLocale({GameLocale::English_US});
    size_t count = 0;
    uint64_t checksum = 0;
    for (auto& position : PlayPositions(*english, layout, /*count=*/1000, /*seed=*/2026)) {
        for (auto& move : FindMoves(*english, layout, position).Moves) {
            ++count;
            for (int part : {move.x, move.y, int(move.isVertical), int(move.score), move.blankBitMap,
                     int(move.rackLettersUsed)}) {
                // The order counts, too: from 0, the parts 7 and 3 give 7 * 31 + 3 = 220, but 3
                // and 7 give 100. Overflow wraps around, which is defined for unsigned numbers.
                checksum = checksum * 31 + part;
            }
            for (char letter : move.word.View()) checksum = checksum * 31 + letter;
        }
    }
    EXPECT_EQ(count, 352645u);
    EXPECT_EQ(checksum, 82309016089432790u);
}

// The fast search finds the same moves as PlainGenerator, in the same order.
TEST(MoveGenerator, AgreesWithThePlainGenerator) {
    const BoardLayout layout = TestLayout();
    for (GameLocale locale : LocalesInUse()) {
        auto dawg = WordDictionaryFactory().GetDictionaryForLocale({locale});
        for (auto& position : PlayPositions(*dawg, layout, /*count=*/4, /*seed=*/1)) {
            auto found = FindMoves(*dawg, layout, position);
            auto plain = PlainGenerator(*dawg, layout, position.tiles, position.rack).Run();
            // Ends the test if the numbers differ, as the loop below reads both lists with the
            // same index.
            ASSERT_EQ(found.Moves.size(), plain.size());
            for (size_t i = 0; i < plain.size(); ++i) {
                ASSERT_EQ(found.Moves[i], plain[i]) << found.Moves[i] << plain[i];
            }
        }
    }
}

}
