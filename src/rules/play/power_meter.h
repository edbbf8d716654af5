// Says how good a play is among all that the rack could make. The moves of a position are searched once, in the background.
#pragma once
#include "base/function.h"
#include "rules/play/api/records/boost_parcels.h"
#include "rules/words/dawg_board_scanner.h"

namespace Lexaro {

class PowerMeter {
public:
    struct Reading {
        enum { Level, InvalidWord, NoAvailableMoves } kind;
        int level = 0;  // a value from the game's table
    };

    PowerMeter(Ref<Dawg> words, Ref<BoardLayout> layout)
        : _words(std::move(words)), _layout(std::move(layout)) {}
    ~PowerMeter() { Forget(); }
    PowerMeter(const PowerMeter&) = delete;

    // whenever either has changed; drops a question that is open
    void PrepareCache(const BoardState& board, Rack rack);
    // At once, or when the search is done. A later question takes the place of one that is open.
    void AnalyzeWhenReady(int score, Ref<WordPowerMeterDataParcel> levels, Function<void(Reading)> answer);

private:
    struct Search;
    void Forget();

    Ref<Dawg> _words;
    Ref<BoardLayout> _layout;
    Ref<Search> _search;
};

// `scores`: those of all moves, ascending.
PowerMeter::Reading ReadPowerMeter(
    std::span<const float> scores, int score, const WordPowerMeterDataParcel& levels);

}
