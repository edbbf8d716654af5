/*
 * Finds the words that cross at one square by walking over the board's tiles in both directions. A
 * search first discards the words of the previous one, and the two getters derive their texts and
 * tiles from what it stored.
 */
#include "match/board/view/long_tap_module.h"

#include "match/core/board_tiles.h"

namespace Lexaro {

bool LongTapModule::CollectWordsNearBoardIndex(const BoardTiles& tiles, int centralIndex) {
    using enum EdgeType;
    auto letterAt = [&](int index) {
        auto tile = tiles.GetTile(index, TileLayer::BOARD);
        return tile && tile->IsValidContent() ? tile : nullptr;
    };
    _words.clear();
    if (!letterAt(centralIndex)) return false;
    for (auto [backwards, forwards] : {std::pair(LEFT, RIGHT), std::pair(UP, DOWN)}) {
        int index = centralIndex;
        // Goes back to the first letter of the run, so that a press in the middle of a word still
        // yields all of it.
        while (auto before = letterAt(tiles.Squares.GetNeighborIndex(index, backwards))) {
            index = before->Index;
        }
        std::vector<Ref<TileModel>> word;
        for (; auto tile = letterAt(index); index = tiles.Squares.GetNeighborIndex(index, forwards)) {
            word.push_back(tile);
        }
        // A single letter is no word in this direction. A tile without neighbours therefore gives
        // true, but no words.
        if (word.size() > 1) _words.push_back(std::move(word));
    }
    return true;
}

std::vector<Text> LongTapModule::GetWordsCollected() const {
    std::vector<Text> words;
    for (auto& tiles : _words) {
        std::string word;
        for (auto& tile : tiles) word += tile->Content.View();
        words.push_back(word);
    }
    return words;
}

std::vector<Ref<TileModel>> LongTapModule::GetCollectedTiles() const {
    std::vector<Ref<TileModel>> tiles;
    for (auto& tile : _words | std::views::join) {
        // The tile at the crossing is in both words: words of 3 and 4 tiles give 6 tiles, not 7.
        if (std::ranges::count(tiles, tile) == 0) tiles.push_back(tile);
    }
    return tiles;
}

}
