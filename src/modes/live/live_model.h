// The live match on the open board, and who is there. It sends nothing and keeps no time.
#pragma once
#include "base/enum_names.h"
#include "base/guid.h"
#include "base/ordered_map.h"
#include "base/signal.h"
#include "platform/foundation/api/layers.h"

namespace Lexaro {

enum class LivePVPState : int32_t {
    AVAILABLE = 0,     // one can be begun
    LONG_WAITING = 1,  // for somebody who was not there when he was invited
    SHORT_WAIT = 2,    // for somebody who was
    CONNECTED = 3,
    DISABLED = 4,      // not with this opponent, or not in this game
    LOADING = 5,       // the server is asked
};
ENUM_NAMES(LivePVPState, AVAILABLE, LONG_WAITING, SHORT_WAIT, CONNECTED, DISABLED, LOADING)

// These names travel.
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
    Text Context = "";  // the game that it is about
    DateTime UpdatedTime;
    bool IsAwaited = false;  // he has been asked

    bool IsAvailable() const;
    bool IsPlayingLive() const;
    bool IsOnline() const;
    void Update(LivePVPStatus value, const Text& context = {});  // without one, the old one stays
};

class LivePVPSessionModel {
public:
    // ---- The board ----

    Text GameId;  // none while no board is open on which one could play live
    bool IsMyTurn = false;
    float PlayerSessionTime = 0, OpponentSessionTime = 0;  // seconds of their turns in this session

    void OnOpenBoard(const Text& gameId);
    void OnCloseBoard();
    void SetIsMyTurn(bool isMyTurn, bool force);
    void SetTimes(float own, float opponents);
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
    void Wait(Guid sessionId, DateTime expirationTime);
    void Connect(Guid sessionId);
    void Leave();
    Signal<> OnSessionStatusChanged;

    // ---- The opponent's tiles that are not played yet: squares ----

    std::vector<int> OpponentTiles, HighlightedSquares;
    bool TilesRequiredFeedback = false;  // he is asked for them until he has sent some

    // older ones than the last are dropped
    void SetOpponentTiles(std::vector<int> tiles, std::vector<int> highlighted, DateTime sent);
    Signal<> OnTileBoardChanged;

    // ---- Who is there ----

    PlayerPresence Own;
    OrderedMap<int, PlayerPresence> Players;  // the opponents that are watched, by their ids

    void Track(const std::vector<int>& userIds);  // anew
    void UpdatePlayer(int userId, LivePVPStatus value, const Text& context = {});
    Signal<int> OnOpponentStatusChanged;

    bool IsOpponentOnline(int userId) const;
    // in seconds; below zero: any
    bool IsAnyOpponent(std::initializer_list<LivePVPStatus> statuses, double maxAge = -1) const;
    bool IsGameReady() const;  // both are at the same board
    bool IsAnybodyAwaited() const;

private:
    DateTime _lastTileUpdate;
};

}
