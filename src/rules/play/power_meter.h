// Tells how good a play is, compared with all plays that the rack allows. The possible moves of a position
// are searched only once, in the background.
#pragma once
#include "base/function.h"
#include "rules/play/api/records/boost_parcels.h"
#include "rules/words/dawg_board_scanner.h"

namespace Lexaro {

class PowerMeter {
public:
    struct Reading {
        enum { Level, InvalidWord, NoAvailableMoves } kind;
        int level = 0;  // a WordPowerMeterData::Value, if `kind` is Level
    };

    PowerMeter(Ref<Dawg> words, Ref<BoardLayout> layout)
        : _words(std::move(words)), _layout(std::move(layout)) {}
    ~PowerMeter() { CancelAnalysis(); }
    PowerMeter(const PowerMeter&) = delete;

    // Must be called whenever the board or the rack has changed. Drops an analysis that still waits.
    void PrepareCache(const BoardState& board, Rack rack);
    // Calls `onReading` at once, or when the search is done. If the analysis is dropped before that, or
    // replaced by a new one, `onReading` is never called.
    void AnalyzeWhenReady(int score, Ref<WordPowerMeterDataParcel> levels, Function<void(Reading)> onReading);

private:
    struct Search;
    void CancelAnalysis();

    Ref<Dawg> _words;
    Ref<BoardLayout> _layout;
    Ref<Search> _search;
};

// `scores` has the scores of all possible moves, in ascending order.
PowerMeter::Reading ReadPowerMeter(
    std::span<const float> scores, int score, const WordPowerMeterDataParcel& levels);

}
