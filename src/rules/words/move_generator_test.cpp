#include "rules/words/move_generator.h"

#include <gmock/gmock.h>

#include "rules/words/testing.h"
#include "rules/words/plain_generator.h"

namespace Lexaro {

static std::ostream& operator<<(std::ostream& out, const Move& move) {
    return out << move.word << " at " << move.x << "," << move.y << (move.isVertical ? " down " : " across ") << move.score << " blanks "
               << move.blankBitMap << " laid " << int(move.rackLettersUsed) << (move.isBingo ? " bingo" : "");
}

// The same moves in the same order as the plain form.
TEST(MoveGenerator, EqualsThePlainForm) {
    const BoardLayout layout = TestLayout();
    for (GameLocale locale : LocalesInUse()) {
        Dawg dawg(ReadDawgFile({locale}), locale);
        for (auto& [tiles, rack] : PlayPositions(dawg, layout, 10, 1)) {
            AllValidMovesFilter found(layout);
            GenerateMoves(dawg, layout, tiles, rack, found);
            auto plain = PlainGenerator(dawg, layout, tiles, rack).Run();
            ASSERT_EQ(found.Moves.size(), plain.size());
            for (size_t i = 0; i < plain.size(); ++i) ASSERT_EQ(found.Moves[i], plain[i]) << found.Moves[i] << plain[i];
        }
    }
}

}
