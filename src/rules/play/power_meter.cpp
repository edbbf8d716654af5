#include "rules/play/power_meter.h"

#include "platform/foundation/api/parallel_service.h"
#include "platform/foundation/common_service_factory.h"
#include "rules/board/api/records/board_state.h"
#include "rules/board/tile.h"

namespace Lexaro {

// The search works on copies, because the main thread goes on changing the board and the rack.
struct PowerMeter::Search : IParallelTask {
    Ref<Dawg> words;
    BoardLayout layout;
    BoardState board;
    std::vector<Ref<Tile>> rack;
    std::vector<float> scores;
    bool isDone = false;
    Function<void()> onScoresReady;

    void Work() override {
        for (auto& move : DawgBoardScanner(words).Scan(layout, board, rack, ActualScores)) {
            scores.push_back(move.score);
        }
        std::ranges::sort(scores);
    }
    void Complete() override {
        isDone = true;
        if (onScoresReady) {
            auto callback = std::exchange(onScoresReady, nullptr);
            callback();
        }
    }
};

void PowerMeter::PrepareCache(const BoardState& board, Rack rack) {
    CancelAnalysis();
    _search = Make<Search>();
    _search->words = _words;
    _search->layout = *_layout;
    _search->layout.Extra = DeepCopy(_layout->Extra);
    _search->board = *board.Copy();
    for (auto& tile : rack) _search->rack.push_back(tile ? Make<Tile>(*tile) : nullptr);
    Service<IParallelService>()->QueueWork(_search);
}

void PowerMeter::CancelAnalysis() {
    if (_search) _search->onScoresReady = nullptr;
}

void PowerMeter::AnalyzeWhenReady(
    int score, Ref<WordPowerMeterDataParcel> levels, Function<void(Reading)> onReading) {
    if (!_search) return onReading({Reading::NoAvailableMoves});
    if (_search->isDone) return onReading(ReadPowerMeter(_search->scores, score, *levels));
    // The search owns this function, so the function has only a plain pointer to the search.
    _search->onScoresReady = [search = _search.Get(), score, levels,
                                 answer = std::move(onReading)]() mutable {
        answer(ReadPowerMeter(search->scores, score, *levels));
    };
}

PowerMeter::Reading ReadPowerMeter(
    std::span<const float> scores, int score, const WordPowerMeterDataParcel& levels) {
    using Reading = PowerMeter::Reading;
    if (scores.empty()) return {Reading::NoAvailableMoves};
    if (float(score) < scores.front() || float(score) > scores.back()) return {Reading::InvalidWord};

    // The table has a group of rows for each number of possible moves. The group with the largest number
    // also stands for all higher numbers.
    int group = 0;
    for (auto& row : levels.Data) group = std::max(group, row->Count);
    group = std::min(group, int(scores.size()));
    Ref<WordPowerMeterData> reachedLevel;
    const float range = scores.back() - scores.front();
    const float pointsAboveLowest = float(score) - scores.front();
    for (auto& row : levels.Data) {
        // If all moves have the same score, each of them is the best one.
        bool isReached = row->Count == group &&
            (range > 0 ? pointsAboveLowest <= range * row->Percent : row->Percent >= 1);
        if (isReached && (!reachedLevel || row->Percent < reachedLevel->Percent)) reachedLevel = row;
    }
    return reachedLevel ? Reading{Reading::Level, reachedLevel->Value} : Reading{Reading::InvalidWord};
}

}
