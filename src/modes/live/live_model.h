// The state of the live match on the open board, and the status of its players. These classes only keep data:
// they send nothing, and have no timers.
#pragma once
#include "base/date_time.h"
#include "base/enum_names.h"
#include "base/guid.h"
#include "base/ordered_map.h"
#include "base/signal.h"
#include "platform/foundation/api/layers.h"

namespace Lexaro {

enum class LivePVPState : int32_t {
    AVAILABLE = 0,  // the player can invite the opponent
    LONG_WAITING = 1,  // the player has invited an opponent who wasn't available
    SHORT_WAIT = 2,  // the player has invited an opponent who was available
    CONNECTED = 3,
    DISABLED = 4,  // not possible in this game or with this opponent
    LOADING = 5,  // the player is entering a session
};
ENUM_NAMES(LivePVPState, AVAILABLE, LONG_WAITING, SHORT_WAIT, CONNECTED, DISABLED, LOADING)

// The players' clients send each other these names.
enum class LivePVPStatus : int32_t {
    NONE = 0,
    OFFLINE = 10,
    AVAILABLE = 20,
    READY = 30,  // at the board of the game
    PLAYING_LIVEPVP = 40,
    BUSY = 50,
    NOT_FULL_RACK = 60,
    THINKING = 70,
    INACTIVE = 80,
    BACKGROUND = 90,
    ADS = 100,
};
ENUM_NAMES(LivePVPStatus, NONE, OFFLINE, AVAILABLE, READY, PLAYING_LIVEPVP, BUSY, NOT_FULL_RACK, THINKING,
    INACTIVE, BACKGROUND, ADS)

struct PlayerPresence {
    LivePVPStatus Value = LivePVPStatus::NONE;
    Text Context = "";  // the id of the game that `Value` is about
    DateTime UpdatedTime;
    bool IsAwaited = false;  // the player was asked, and hasn't answered yet

    bool IsAvailable() const;
    bool IsPlayingLive() const;
    bool IsOnline() const;
    void Update(LivePVPStatus value, const Text& context = {});  // an absent `context` keeps the old one
};

class LivePVPSessionModel {
public:
    // ---- The board ----

    Text GameId;  // absent unless a game is open that can be played live
    bool IsMyTurn = false;
    float PlayerSessionTime = 0, OpponentSessionTime = 0;  // seconds that each has taken in this session

    void OnOpenBoard(const Text& gameId);
    void OnCloseBoard();
    void SetIsMyTurn(bool isMyTurn, bool force);
    void SetTimes(float ownSeconds, float opponentSeconds);
    Signal<> OnTurnChanged, OnSessionTimesChanged;

    // ---- The session ----

    LivePVPState State = LivePVPState::DISABLED;
    Guid SessionId;
    DateTime InviteExpirationTime;
    bool IsOpponentTryingRematch = false;

    bool Is(LivePVPState state) const { return State == state; }
    bool IsConnected() const { return Is(LivePVPState::CONNECTED); }
    bool IsWaiting() const { return Is(LivePVPState::SHORT_WAIT) || Is(LivePVPState::LONG_WAITING); }
    void SetState(LivePVPState state);
    void SetWaiting(Guid sessionId, DateTime expirationTime);
    void SetConnected(Guid sessionId);
    void ClearSession();
    Signal<> OnSessionStatusChanged;

    // ---- The tiles that the opponent has laid, but not played yet ----

    std::vector<int> OpponentTiles, HighlightedSquares;  // the numbers of their squares
    bool TilesRequiredFeedback = false;  // the opponent is asked for tiles until some have arrived

    // Ignores the tiles if newer ones have already arrived.
    void SetOpponentTiles(std::vector<int> tiles, std::vector<int> highlighted, DateTime sentTime);
    Signal<> OnTileBoardChanged;

    // ---- The status of the players ----

    PlayerPresence Own;
    OrderedMap<int, PlayerPresence> Players;  // the opponents that are watched, by their user ids

    void WatchPlayers(const std::vector<int>& userIds);  // replaces the watched opponents
    void UpdatePlayer(int userId, LivePVPStatus value, const Text& context = {});
    Signal<int> OnOpponentStatusChanged;

    bool IsOpponentOnline(int userId) const;
    // Whether an opponent has one of the statuses, and has sent it less than `maxAge` seconds ago. A negative
    // `maxAge` allows any time.
    bool IsAnyOpponent(std::initializer_list<LivePVPStatus> statuses, double maxAge = -1) const;
    bool IsGameReady() const;  // both players are at the board of the same game
    bool IsAnybodyAwaited() const;

private:
    DateTime _lastTileUpdate;
};

}
