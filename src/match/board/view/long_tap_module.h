// Collects the words that run through a square which the player presses.
#pragma once
#include "match/core/tile_model.h"

namespace Lexaro {

class LongTapModule {
public:
    // Returns false if no letter lies on the square.
    bool CollectWordsNearBoardIndex(const BoardTiles& tiles, int centralIndex);
    std::vector<Text> GetWordsCollected() const;  // the horizontal word first
    std::vector<Ref<TileModel>> GetCollectedTiles() const;  // each tile once
    void ClearCollectedWords() { _words.clear(); }

private:
    std::vector<std::vector<Ref<TileModel>>> _words;
};

}
