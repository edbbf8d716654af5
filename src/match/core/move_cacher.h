// Every move that one rack has on one board: found beside the game, and kept until either changes.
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

    // False when board and rack are those of the last scan: the call is dropped. A scan that is under way is joined,
    // whatever it was started for. One that fails answers with no moves.
    bool Cache(Ref<Dawg> words, const BoardLayout& layout, const BoardState& state, const Tiles& rack,
        CallWithCache onComplete);
    void RunWhenCacheAvailable(CallWithCache call);  // at once, or after the next scan
    void Clear();  // also gives up a scan

    MoveCacheStates CacheState() const { return _state; }
    bool HasCache() const { return _state == MoveCacheStates::CACHED; }
    bool Active() const { return _state != MoveCacheStates::NO_CACHE; }
    const std::vector<Move>& Moves() const { return _moves; }

private:
    Routine Scan(Function<std::vector<Move>()> search);

    MoveCacheStates _state{};
    std::vector<Move> _moves;
    std::vector<CallWithCache> _waiting;
    std::vector<uint8_t> _board;  // what was scanned last
    Ref<BoardLayout> _layout;
    Tiles _rack;
    Routines _routines;
};

}
