/*
 * Ranks all places by score plus the value of the kept tiles, then goes down the ranking and takes
 * each word the first time it appears. The order matters: because the best places come first, the
 * first one seen for a word is its best, and one pass can decide about blanks.
 */
#include "rules/words/bots/best_places.h"

#include "rules/board/tile.h"
#include "rules/word_filter/all_language_bad_word_filter.h"
#include "rules/words/bots/laid_tiles.h"
#include "rules/words/rack_use.h"

namespace Lexaro {

std::vector<Move> FindBestPlaces(const DawgFile& wordList, const BoardLayout& layout, const BoardState& state,
    Rack rack, int tilesInBag, double maxPoints) {
    struct Place {
        float value;
        bool takesBlank;
        const Move* move;
    };
    ScanOptions options = ActualScores;
    options.AvoidsOffensiveCrossings = true;
    const auto moves = DawgBoardScanner(wordList).Scan(layout, state, rack, options);
    const auto leaveValues = LeaveValues(wordList.Locale, rack, tilesInBag);
    if (!moves.empty()) {
        // Raises the limit to the lowest score, so that at least one place passes the check below.
        maxPoints = std::max<double>(maxPoints, std::ranges::min(moves, {}, &Move::score).score);
    }
    std::vector<Place> places;
    places.reserve(moves.size());
    for (auto& move : moves) {
        if (move.score > maxPoints) continue;
        // The index into leaveValues is a bit mask of the kept rack slots. Of 128 values, 127
        // stands for keeping all seven, and laying slots 0 and 2 leaves 127 - 1 - 4 = 122.
        size_t keptSlots = leaveValues.size() - 1;
        bool takesBlank = false;
        for (auto& laid : FindLaidTiles(rack, move, layout, state, wordList.Locale)) {
            keptSlots &= ~(size_t(1) << laid.slot);
            takesBlank |= Tile::IsBlankTile(laid.flags);
        }
        places.push_back({move.score + float(leaveValues[keptSlots]), takesBlank, &move});
    }
    std::ranges::stable_sort(places, std::greater(), &Place::value);

    std::vector<Move> best;
    std::set<std::string_view> seenWords;
    bool hasWordWithoutBlank = false;
    for (auto& [value, takesBlank, move] : places) {
        if (takesBlank && hasWordWithoutBlank) continue;
        const bool isNew = seenWords.insert(move->word.View()).second;
        if (!isNew || IsOffensiveWord(wordList.Locale, move->word)) continue;
        // Only an accepted word counts here, so an offensive word without a blank doesn't shut out
        // the words with one.
        hasWordWithoutBlank |= !takesBlank;
        best.push_back(*move);
    }
    return best;
}

}
