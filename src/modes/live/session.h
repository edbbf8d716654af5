// The live match on the open board, from its invitation to its end.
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

class LiveSession {
public:
    explicit LiveSession(LiveMatches& live);
    ~LiveSession();

    // null while no game is open that could be played live
    IBoardManager* Board() const { return _board.Get(); }
    bool IsMyTurn() const;
    Text GameId() const;  // on the board; without one, the last that was
    bool IsRematchComing() const { return _isRematch; }
    Text RematchGameId;   // the game that the one on the board follows, when both wanted to go on live

    void SetAvailable();  // or not, with one who keeps declining
    void Wait(const LivePVPOpenSessionResponse& invitation);
    void Start(Guid sessionId);
    void Leave(LivePVPEndSessionContext why, bool showAds);  // and tells the server
    void Finish();                                           // here alone
    void AfterSession(bool showAds);

    void OnInviteAnswer(int playerId, const Text& gameId, bool isAccepted);
    void OnClosed(Guid sessionId, bool wasHeard = true);  // by the server; else its news were missed
    void OnTiles(int playerId, const LivePVPTilesDto& tiles);
    void OnTilesAsked();

private:
    void OnBoardState(const LexaroBoardStateEvent& change);
    void OnOpenBoard(IBoardManager& board);
    void OnCloseBoard();
    void OnInviteExpired();
    void OnSecond();
    void CollectChest();
    bool TryLeaveBoard();
    void LeaveForGood();

    LiveMatches& _live;
    Weak<IBoardManager> _board;
    Text _lastGameId;
    DateTime _began;
    bool _isRematch = false;  // the board is left for the next game
    DelayedCallback _inviteExpiry{[this] { OnInviteExpired(); }};
    BoardLeaveHelper _leaving;
    std::unique_ptr<OwnTiles> _ownTiles;
    std::unique_ptr<OpponentTiles> _opponentTiles;
    Connections _connections, _whileConnected;
};

}
