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
    Function<void()> question;

    void Work() override {
        for (auto& move : DawgBoardScanner(words).Scan(layout, board, rack, ScoresAsLaid)) {
            scores.push_back(move.score);
        }
        std::ranges::sort(scores);
    }
    void Complete() override {
        isDone = true;
        if (question) {
            auto answer = std::exchange(question, nullptr);
            answer();
        }
    }
};

void PowerMeter::PrepareCache(const BoardState& board, Rack rack) {
    Forget();
    _search = Make<Search>();
    _search->words = _words;
    _search->layout = *_layout;
    _search->layout.Extra = DeepCopy(_layout->Extra);
    _search->board = *board.Copy();
    for (auto& tile : rack) _search->rack.push_back(tile ? Make<Tile>(*tile) : nullptr);
    Service<IParallelService>()->QueueWork(_search);
}

void PowerMeter::Forget() {
    if (_search) _search->question = nullptr;
}

void PowerMeter::AnalyzeWhenReady(
    int score, Ref<WordPowerMeterDataParcel> levels, Function<void(Reading)> answer) {
    if (!_search) return answer({Reading::NoAvailableMoves});
    if (_search->isDone) return answer(ReadPowerMeter(_search->scores, score, *levels));
    // The search owns this function, so the function has only a plain pointer to the search.
    _search->question = [search = _search.Get(), score, levels, answer = std::move(answer)]() mutable {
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
    Ref<WordPowerMeterData> reached;
    const float range = scores.back() - scores.front();
    const float above = float(score) - scores.front();
    for (auto& row : levels.Data) {
        // If all moves have the same score, each of them is the best one.
        bool isReached =
            row->Count == group && (range > 0 ? above <= range * row->Percent : row->Percent >= 1);
        if (isReached && (!reached || row->Percent < reached->Percent)) reached = row;
    }
    return reached ? Reading{Reading::Level, reached->Value} : Reading{Reading::InvalidWord};
}

}
