// The tiles that the two players of a live match lay before they play them: each sees where, but no letters.
#pragma once
#include "base/ordered_map.h"
#include "base/signal.h"
#include "match/board/api/board_manager.h"

namespace Lexaro {

class LiveMatches;
struct LivePVPTilesDto;

class OwnTiles {
public:
    OwnTiles(LiveMatches& live, IBoardManager& board);
    void OnAsked();

private:
    void Forget();
    void OnFrame(float seconds);
    void Record(bool evenInOthersTurn);
    void Send(float seconds);

    LiveMatches& _live;
    Weak<IBoardManager> _board;
    std::vector<int> _squares, _highlighted;
    std::deque<Ref<LivePVPTilesDto>> _queue;
    float _pause = 0;   // until the next may go
    float _typing = 0;  // until he has paused
    bool _hasChanged = false;
    Connections _connections;
};

class OpponentTiles {
public:
    OpponentTiles(LiveMatches& live, IBoardManager& board);
    ~OpponentTiles();

private:
    void Show();
    void Remove(const std::vector<int>& but);

    LiveMatches& _live;
    Weak<IBoardManager> _board;
    Connections _connections;
};

}
