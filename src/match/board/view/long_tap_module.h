// The words that run through a pressed square.
#pragma once
#include "match/core/tile_model.h"

namespace Lexaro {

class LongTapModule {
public:
    // whether a letter lies there
    bool CollectWordsNearBoardIndex(const BoardTiles& tiles, int centralIndex);
    std::vector<Text> GetWordsCollected() const;                                 // the one across first
    std::vector<Ref<TileModel>> GetCollectedTiles() const;                       // each once
    void ClearCollectedWords() { _words.clear(); }

private:
    std::vector<std::vector<Ref<TileModel>>> _words;
};

}
