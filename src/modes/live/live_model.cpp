/*
 * Holds the data of a live match and the last known status of each watched opponent. Where a
 * change is signalled, the new values are written first, so that listeners can read them from the
 * model. SetWaiting and SetConnected fill in the session before they change the state through
 * SetState. Opponents have to be named by WatchPlayers before UpdatePlayer takes anything about
 * them.
 */
#include "modes/live/live_model.h"

#include "platform/foundation/clock.h"
#include "platform/foundation/log.h"

namespace Lexaro {

// ---- One player ----

bool PlayerPresence::IsAvailable() const {
    using enum LivePVPStatus;
    // NONE counts as available here, but not as online in IsOnline: an opponent of whom nothing is
    // known may still be invited.
    return Value == NONE || Value == AVAILABLE || Value == READY;
}

bool PlayerPresence::IsPlayingLive() const {
    using enum LivePVPStatus;
    return Value == PLAYING_LIVEPVP || Value == NOT_FULL_RACK || Value == THINKING || Value == INACTIVE;
}

bool PlayerPresence::IsOnline() const {
    using enum LivePVPStatus;
    return Value != NONE && Value != OFFLINE && Value != BACKGROUND && Value != ADS;
}

void PlayerPresence::Update(LivePVPStatus value, const Text& context) {
    Value = value;
    // Only an absent context keeps the old one; an empty text replaces it.
    if (!context.Null()) Context = context;
    // Server time, because IsAnyOpponent measures the age of the status against the same clock.
    UpdatedTime = Clock::Instance()->ServerTime();
    IsAwaited = false;
}

// ---- The board ----

void LivePVPSessionModel::OnOpenBoard(const Text& gameId) {
    GameId = gameId;
}

void LivePVPSessionModel::OnCloseBoard() {
    // The times are reset without OnSessionTimesChanged being raised.
    PlayerSessionTime = OpponentSessionTime = 0;
    GameId = {};
}

void LivePVPSessionModel::SetIsMyTurn(bool isMyTurn, bool force) {
    const bool hasChanged = IsMyTurn != isMyTurn;
    IsMyTurn = isMyTurn;
    if (hasChanged || force) OnTurnChanged.Raise();
}

void LivePVPSessionModel::SetTimes(float ownSeconds, float opponentSeconds) {
    PlayerSessionTime = ownSeconds;
    OpponentSessionTime = opponentSeconds;
    OnSessionTimesChanged.Raise();
}

// ---- The session ----

void LivePVPSessionModel::SetState(LivePVPState state) {
    // Setting the same state again raises nothing, so a new session id with an unchanged state
    // goes unannounced.
    if (State == state) return;
    State = state;
    OnSessionStatusChanged.Raise();
}

void LivePVPSessionModel::SetWaiting(Guid sessionId, DateTime expirationTime) {
    SessionId = sessionId;
    PlayerSessionTime = OpponentSessionTime = 0;
    InviteExpirationTime = expirationTime;
    // One busy opponent among several is enough for LONG_WAITING. With no watched opponents,
    // `all_of` is true and the result is SHORT_WAIT.
    const bool areAvailable =
        std::ranges::all_of(Players, [](auto& player) { return player.second.IsAvailable(); });
    SetState(areAvailable ? LivePVPState::SHORT_WAIT : LivePVPState::LONG_WAITING);
}

void LivePVPSessionModel::SetConnected(Guid sessionId) {
    SessionId = sessionId;
    PlayerSessionTime = OpponentSessionTime = 0;
    // The new opponent's clock may be behind that of the last one.
    _lastTileUpdate = {};
    SetState(LivePVPState::CONNECTED);
}

// Leaves the state as it is and raises no signal; the caller has to set the new state.
void LivePVPSessionModel::ClearSession() {
    OpponentTiles.clear();
    HighlightedSquares.clear();
    SessionId = Guid();
}

void LivePVPSessionModel::SetOpponentTiles(
    std::vector<int> tiles, std::vector<int> highlighted, DateTime sentTime) {
    // Tiles sent at second 5 are dropped if those of second 7 are already here. Equal times pass,
    // so the later arrival wins.
    if (sentTime < _lastTileUpdate) return;
    _lastTileUpdate = sentTime;
    OpponentTiles = std::move(tiles);
    HighlightedSquares = std::move(highlighted);
    TilesRequiredFeedback = false;
    OnTileBoardChanged.Raise();
}

// ---- The status of the players ----

void LivePVPSessionModel::WatchPlayers(const std::vector<int>& userIds) {
    // Opponents who were watched before start again from NONE too.
    Players = {};
    for (int userId : userIds) Players[userId] = {};
}

void LivePVPSessionModel::UpdatePlayer(int userId, LivePVPStatus value, const Text& context) {
    if (!Players.Contains(userId)) return;  // the player isn't watched any more
    Players[userId].Update(value, context);
    OnOpponentStatusChanged.Raise(userId);
}

bool LivePVPSessionModel::IsOpponentOnline(int userId) const {
    return Players.Get(userId).IsOnline();
}

bool LivePVPSessionModel::IsAnyOpponent(std::initializer_list<LivePVPStatus> statuses, double maxAge) const {
    const DateTime now = Clock::Instance()->ServerTime();
    return std::ranges::any_of(Players, [&](auto& entry) {
        auto& player = entry.second;
        // With a `maxAge` of 10, a status from 12 seconds ago doesn't count; with -1 it does.
        return std::ranges::count(statuses, player.Value) &&
            (maxAge < 0 || (now - player.UpdatedTime).TotalSeconds() < maxAge);
    });
}

bool LivePVPSessionModel::IsGameReady() const {
    // One opponent who is ready for the same game is enough.
    return Own.Value == LivePVPStatus::READY && std::ranges::any_of(Players, [&](auto& player) {
        return player.second.Value == LivePVPStatus::READY && player.second.Context == Own.Context;
    });
}

bool LivePVPSessionModel::IsAnybodyAwaited() const {
    return std::ranges::any_of(Players, [](auto& player) { return player.second.IsAwaited; });
}

}
