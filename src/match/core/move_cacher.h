// Finds every move that a rack allows on a board. It searches on another thread, and keeps the moves until
// the rack or the board changes.
#pragma once
#include "base/routine.h"
#include "rules/board/move.h"
#include "rules/board/tile.h"

namespace Lexaro {

struct BoardLayout;
struct BoardState;
class Dawg;

enum class MoveCacheStates { NO_CACHE, CACHING, CACHED };

class MoveCacher {
public:
    using CallWithCache = Function<void(const std::vector<Move>&)>;
    using Tiles = std::vector<Ref<Tile>>;

    // Returns false if rack and board haven't changed since the last scan; `onComplete` isn't called then.
    // If a scan is already running, `onComplete` gets its moves, even if they are for another rack. If the
    // scan fails, it gets none.
    bool Cache(Ref<Dawg> words, const BoardLayout& layout, const BoardState& state, const Tiles& rack,
        CallWithCache onComplete);
    void RunWhenCacheAvailable(CallWithCache call);  // at once, or after the next scan
    void Clear();  // also stops a running scan

    MoveCacheStates CacheState() const { return _state; }
    bool HasCache() const { return _state == MoveCacheStates::CACHED; }
    bool Active() const { return _state != MoveCacheStates::NO_CACHE; }
    const std::vector<Move>& Moves() const { return _moves; }

private:
    Routine Scan(Function<std::vector<Move>()> search);

    MoveCacheStates _state{};
    std::vector<Move> _moves;
    std::vector<CallWithCache> _callbacks;
    // What was scanned last.
    std::vector<uint8_t> _scannedBoard;
    Ref<BoardLayout> _scannedLayout;
    Tiles _scannedRack;
    Routines _routines;
};

}
