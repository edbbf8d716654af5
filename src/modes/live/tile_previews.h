// In a live match, each player sees where the opponent lays tiles before the word is played. The letters
// aren't shown.
#pragma once
#include "base/ordered_map.h"
#include "base/signal.h"
#include "match/board/api/board_manager.h"

namespace Lexaro {

class LiveMatches;
struct LivePVPTilesDto;

// Sends the places of the player's tiles to the opponent.
class OwnTiles {
public:
    OwnTiles(LiveMatches& live, IBoardManager& board);
    void OnTilesRequested();

private:
    void ForgetQueuedTiles();  // makes QueueChanges send the tiles again
    void OnFrame(float seconds);
    void QueueChanges(bool evenInOthersTurn);  // queues a message if the tiles have changed
    void SendNext(float seconds);

    LiveMatches& _live;
    Weak<IBoardManager> _board;
    std::vector<int> _queuedSquares, _queuedHighlights;
    std::deque<Ref<LivePVPTilesDto>> _queue;
    float _sendPause = 0;   // seconds until the next message can be sent
    float _typingSeconds = 0;  // seconds until the player has stopped typing
    bool _hasChanged = false;
    Connections _connections;
};

// Shows the opponent's tiles on the board.
class OpponentTiles {
public:
    OpponentTiles(LiveMatches& live, IBoardManager& board);
    ~OpponentTiles();

private:
    void ShowTiles();
    void RemoveTilesExcept(const std::vector<int>& squares);

    LiveMatches& _live;
    Weak<IBoardManager> _board;
    Connections _connections;
};

}
