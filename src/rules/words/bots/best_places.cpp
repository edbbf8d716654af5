#include "rules/words/bots/best_places.h"

#include "rules/board/tile.h"
#include "rules/word_filter/all_language_bad_word_filter.h"
#include "rules/words/bots/laid_tiles.h"
#include "rules/words/rack_use.h"

namespace Lexaro {

std::vector<Move> FindBestPlaces(const DawgFile& list, const BoardLayout& layout, const BoardState& state,
    Rack rack, int tilesInBag, double most) {
    struct Place {
        float value;
        bool takesBlank;
        const Move* move;
    };
    const auto moves = DawgBoardScanner(list).Scan(layout, state, rack, ScoresAsLaid);
    const auto leaves = LeaveValues(list.Locale, rack, tilesInBag);
    if (!moves.empty()) most = std::max<double>(most, std::ranges::min(moves, {}, &Move::score).score);
    std::vector<Place> places;
    places.reserve(moves.size());
    for (auto& move : moves) {
        if (move.score > most) continue;
        size_t kept = leaves.size() - 1;
        bool takesBlank = false;
        for (auto& laid : TakeFromRack(rack, move, layout, state, list.Locale)) {
            kept &= ~(size_t(1) << laid.slot);
            takesBlank |= Tile::IsBlankTile(laid.flags);
        }
        places.push_back({move.score + float(leaves[kept]), takesBlank, &move});
    }
    std::ranges::stable_sort(places, std::greater(), &Place::value);

    std::vector<Move> best;
    std::set<std::string_view> seen;
    bool sparesBlanks = false;
    for (auto& [value, takesBlank, move] : places) {
        if (takesBlank && sparesBlanks) continue;
        const bool isNew = seen.insert(move->word.View()).second;
        if (!isNew || IsOffensiveWord(move->word)) continue;
        sparesBlanks |= !takesBlank;
        best.push_back(*move);
    }
    return best;
}

}
