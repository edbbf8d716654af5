// Runs the live match on the open board, from the invitation to the end.
#pragma once
#include "base/guid.h"
#include "framework/shell/delayed_callback.h"
#include "match/board/api/board_leave.h"
#include "match/board/api/board_manager.h"
#include "platform/foundation/common_service_factory.h"

namespace Lexaro {

class LiveMatches;
class OpponentTiles;
class OwnTiles;
struct LexaroBoardStateEvent;
struct LivePVPOpenSessionResponse;
struct LivePVPTilesDto;

enum class LivePVPEndSessionContext : int32_t {
    NONE,
    SELF_LEAVE,
    OPPONENT_LEAVE,
    CLEAN_DISCONTINUED_SESSION,
    INVITE_DECLINED,
    REMATCH,
    OPPONENT_INTERRUPTED,
    SESSION_INTERRUPTED,
    MATCH_ME_INTERRUPTED,
};
ENUM_NAMES(LivePVPEndSessionContext, NONE, SELF_LEAVE, OPPONENT_LEAVE, CLEAN_DISCONTINUED_SESSION,
    INVITE_DECLINED, REMATCH, OPPONENT_INTERRUPTED, SESSION_INTERRUPTED, MATCH_ME_INTERRUPTED)

// The server's answer to LiveMatches::EnterSession leads to Start if the opponent is already there, and
// otherwise to WaitForOpponent. Leave, EndLocally or OnClosed ends the session.
class LiveSession {
public:
    explicit LiveSession(LiveMatches& live);
    ~LiveSession();

    // Null unless a game is open that can be played live.
    IBoardManager* Board() const { return _board.Get(); }
    bool IsMyTurn() const;
    // The game on the board, or the last one if no board is open.
    Text GameId() const;
    bool IsRematchComing() const { return _isRematchComing; }
    // The id of the previous game, if the game on the board is a rematch.
    Text RematchGameId;

    void SetAvailable();  // allows invitations, unless InviteBlocks forbids them
    void WaitForOpponent(const LivePVPOpenSessionResponse& invitation);
    void Start(Guid sessionId);
    void Leave(LivePVPEndSessionContext reason, bool showAds);  // ends the session here and on the server
    void EndLocally();                                           // ends the session only here
    void AfterSession(bool showAds);  // does nothing if a rematch follows

    void OnInviteAnswer(int playerId, const Text& gameId, bool isAccepted);
    // The server has closed the session. `wasNotified` is false if its message about that was missed.
    void OnClosed(Guid sessionId, bool wasNotified = true);
    void OnTiles(int playerId, const LivePVPTilesDto& tiles);
    void OnTilesRequested();

private:
    void OnBoardState(const LexaroBoardStateEvent& change);
    void OnOpenBoard(IBoardManager& board);
    void OnCloseBoard();
    void OnInviteExpired();
    void UpdateClocks();
    void CollectChest();
    bool TryLeaveBoard();
    void LeaveSessionAndBoard();

    LiveMatches& _live;
    Weak<IBoardManager> _board;
    Text _lastGameId;
    DateTime _startTime;
    bool _isRematchComing = false;  // while the board changes to the rematch
    DelayedCallback _inviteExpiry{[this] { OnInviteExpired(); }};
    BoardLeaveHelper _leaveCondition;
    std::unique_ptr<OwnTiles> _ownTiles;
    std::unique_ptr<OpponentTiles> _opponentTiles;
    Connections _connections, _sessionConnections;
};

}
