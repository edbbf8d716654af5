/*
 * Searches for the moves of a rack on a worker thread and keeps them, so that an unchanged
 * position isn't searched twice. Cache starts the search, callbacks wait in a list, and Scan hands
 * them the moves when it is done.
 */
#include "match/core/move_cacher.h"

#include "platform/foundation/log.h"
#include "rules/board/api/records/board_state.h"
#include "rules/words/dawg_board_scanner.h"

namespace Lexaro {

bool MoveCacher::Cache(Ref<Dawg> words, const BoardLayout& layout, const BoardState& state, const Tiles& rack,
    CallWithCache onComplete) {
    if (_state == MoveCacheStates::CACHING) {
        RunWhenCacheAvailable(std::move(onComplete));
        return true;
    }
    auto board = state.FlagsBySquare(layout);
    // Board, rack and layout must all be unchanged. False then means that the moves are already
    // there, and onComplete is neither called nor kept.
    if (HasCache() && board == _scannedBoard && rack == _scannedRack &&
        Equal(_scannedLayout.Get(), &layout)) {
        return false;
    }
    _scannedBoard = std::move(board);
    _scannedRack = rack;
    _state = MoveCacheStates::CACHING;
    RunWhenCacheAvailable(std::move(onComplete));

    // The worker gets copies, because the game goes on meanwhile.
    Tiles letters;
    for (auto& tile : rack) letters.push_back(Make<Tile>(*tile));
    _scannedLayout = Make<BoardLayout>(layout);
    _scannedLayout->Extra = DeepCopy(layout.Extra);
    _routines.Start(Scan([words, layout = _scannedLayout, state = state.Copy(), letters] {
        return DawgBoardScanner(words).Scan(*layout, *state, letters, ActualScores);
    }));
    return true;
}

Routine MoveCacher::Scan(Function<std::vector<Move>()> search) {
    // No callback may run before Cache has returned.
    co_await NextFrame();
    try {
        _moves = co_await Worker(std::move(search));
        _state = MoveCacheStates::CACHED;
    } catch (const std::exception& failure) {
        Log::Error(failure);
        // After a failure the waiting callbacks still run, with an empty list. The state lets the
        // next Cache call search again.
        _moves.clear();
        _state = MoveCacheStates::NO_CACHE;
    }
    const auto moves = _moves;  // a callback may clear _moves
    // The list is emptied before the first call, so a callback can add another without disturbing
    // this loop.
    for (auto& call : std::exchange(_callbacks, {})) call(moves);
}

void MoveCacher::RunWhenCacheAvailable(CallWithCache call) {
    if (!call) return;
    if (HasCache()) {
        call(_moves);
    } else {
        _callbacks.push_back(std::move(call));
    }
}

void MoveCacher::Clear() {
    _routines.StopAll();
    _state = MoveCacheStates::NO_CACHE;
    _moves.clear();
}

}
