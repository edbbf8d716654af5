/*
 * Tracks the status of the player and of the watched opponents, and exchanges it with them.
 * RequestStatus marks opponents as awaited, and their messages or the timeout lead to one of its
 * two callbacks. During a live match, four silences run: three of them turn a lack of news into
 * THINKING, INACTIVE or BACKGROUND, and the last ends the session. OnSessionStarted and
 * OnSessionEnded switch them on and off.
 */
#include "modes/live/presence.h"

#include "framework/mvvm/ads_overlay_changed_event.h"
#include "framework/mvvm/client_events.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popups_service.h"
#include "match/core/board_model.h"
#include "metagame/api/player_service.h"
#include "modes/api/records/settings.h"
#include "modes/live/live_matches.h"
#include "platform/network/api/network_health_service.h"
#include "social/api/records/reactions.h"

namespace Lexaro {

LivePresence::Silence::Silence(const Setting<float>& seconds, Function<void()> onPassed)
    : seconds(seconds), onPassed(std::move(onPassed)) {}

// Reads the setting at each start, so a changed value takes effect at the next restart.
void LivePresence::Silence::Restart() {
    HasPassed = false;
    timer.Start(double(seconds()));
}

// HasPassed is cleared too, so that a stopped silence no longer affects AdjustForSilence.
void LivePresence::Silence::Stop() {
    HasPassed = false;
    timer.Stop();
}

LivePresence::LivePresence(LiveMatches& live)
    : _live(live),
      _thinking(Settings::LivePvpCheckThinkingTime, [this] { UpdateOpponentStatuses(); }),
      _inactive(Settings::LivePvpCheckInactiveTime, [this] { UpdateOpponentStatuses(); }),
      _background(Settings::LivePvpCheckBackgroundTime, [this] { UpdateOpponentStatuses(); }),
      _offline(Settings::LivePvpCheckOfflineTime, [this] { OnOpponentGone(); }) {
    _connections += DomainEvents::RegisterDomainEventHandler<AdsOverlayChangedEvent>([this](auto& event) {
        // Stored first, because OwnStatus reads it.
        _isWatchingAdvert = event.IsOpening;
        ChangeOwnStatus(OwnStatus(), /*context=*/{}, /*onlyActive=*/false);
    });
    // While the program is paused, silence doesn't mean that the opponent has gone.
    _connections += DomainEvents::RegisterDomainEventHandler<ApplicationPauseEvent>([this](auto& event) {
        // Outside a match, _offline must not be started, because its end leaves the session.
        if (!_live.Model.IsConnected()) return;
        if (event.IsPaused) {
            _offline.Stop();
        } else {
            _offline.Restart();
        }
    });
}

// ---- The player's own status ----

LivePVPStatus LivePresence::OwnStatus() const {
    using enum LivePVPStatus;
    // The player is busy while one of these popups is open.
    static constexpr std::array<std::string_view, 5> busyPopups{
        "PrizeBox_Popup", "EndLeaguePopupContent", "LexaroArenaOverPopup", "Showdown", "Showdown_Lobby"};
    Service<IPopupsService> popups;
    const Text popup = popups->CurrentPopupName();
    const auto currentPlace = Service<INavigationService>()->Current();
    // The order of these tests is a ranking: an advert during a connected match gives ADS, not
    // PLAYING_LIVEPVP.
    if (_isWatchingAdvert) return ADS;
    if (_live.Model.IsConnected() || popup == "LexaroMatchStartPopupContent") return PLAYING_LIVEPVP;
    // A game without a live board is some other game, which makes the player BUSY.
    const bool isInOtherGame = currentPlace->Route == NavigationRoute::GAME && !_live.Session.Board();
    if (isInOtherGame || std::ranges::count(busyPopups, popup.OrIfEmpty("").View())) return BUSY;
    return _live.Session.Board() ? READY : AVAILABLE;
}

// Changes only the model. Sending is left to the caller.
void LivePresence::UpdateOwnStatus() {
    _live.Model.Own.Update(OwnStatus());
}

// Not every change of the player's status matters to the opponents.
static bool MattersToOpponents(LivePVPStatus oldStatus, LivePVPStatus newStatus) {
    using enum LivePVPStatus;
    if (newStatus == oldStatus) return false;
    if (newStatus == READY) return true;
    // The step from READY to PLAYING_LIVEPVP isn't reported here, because OnSessionStarted sends
    // it through SendAlive.
    if (newStatus == PLAYING_LIVEPVP) return oldStatus == BACKGROUND || oldStatus == ADS;
    if (newStatus == AVAILABLE) return oldStatus == READY;
    return (newStatus == BACKGROUND || newStatus == ADS) &&
        (oldStatus == READY || oldStatus == PLAYING_LIVEPVP);
}

// Also true if it isn't known when the player was here last, or if that information is old.
static bool WasSeenLately(int userId) {
    const auto player = Service<ILexaroPlayerService>()->GetPlayer(userId);
    const auto maxAge = TimeSpan::FromSeconds(double(Settings::NonActivePlayerKeySeconds()));
    // With a limit of 100 seconds, a LastSeen 300 seconds before CacheTime counts as too long ago,
    // but only while CacheTime itself is at most 100 seconds old.
    return !player->LastSeen || player->CacheTime - *player->LastSeen <= maxAge ||
        Clock::Instance()->ServerTime() - player->CacheTime > maxAge;
}

void LivePresence::ChangeOwnStatus(LivePVPStatus status, const Text& context, bool onlyActive) {
    auto& ownPresence = _live.Model.Own;
    const LivePVPStatus oldStatus = ownPresence.Value;
    // SendStatus isn't given the status, so the model must hold the new one before the message
    // goes out. The old one is read above for the comparison.
    ownPresence.Update(status, context);
    if (!MattersToOpponents(oldStatus, status)) return;
    std::vector<int> players = _live.Model.Players.Keys();
    if (onlyActive) std::erase_if(players, [](int player) { return !WasSeenLately(player); });
    // Only READY asks the opponents to answer with their own status.
    _live.Connection.SendStatus(status == LivePVPStatus::READY, players);
}

void LivePresence::OnStatusRequested(int opponentId) {
    UpdateOwnStatus();
    // Asks for no answer in return, as two programs would otherwise keep answering each other.
    if (!_live.IsHidden()) _live.Connection.SendStatus(/*requiresFeedback=*/false, {opponentId});
}

// ---- The board ----

void LivePresence::OnOpenBoard(const std::vector<int>& opponents) {
    _requestTimeout.Stop();  // the lobby's questions don't matter any more
    // Without callbacks, TryCompleteRequest ignores late answers to the old request.
    _onAnswered = nullptr;
    _onSilent = nullptr;
    // Comes before the change of status, which is sent to the watched players.
    _live.Model.WatchPlayers(opponents);
    ChangeOwnStatus(LivePVPStatus::READY, _live.Session.GameId(), /*onlyActive=*/true);
}

void LivePresence::OnCloseBoard() {
    // Here the status goes first, because nobody would receive it once the list of watched players
    // is empty.
    ChangeOwnStatus(LivePVPStatus::AVAILABLE, /*context=*/"", /*onlyActive=*/true);
    _live.Model.WatchPlayers({});
}

// ---- Asking the opponents ----

void LivePresence::RequestStatus(
    const std::vector<int>& players, Function<void()> onAnswered, Function<void()> onSilent) {
    // An empty list stands for all watched players.
    const std::vector<int> requestedPlayers = players.empty() ? _live.Model.Players.Keys() : players;
    _onAnswered = std::move(onAnswered);
    _onSilent = std::move(onSilent);
    _requestTimeout.Start(double(Settings::PeerDataTimeout()));
    for (int player : requestedPlayers) {
        // A player who isn't watched is asked too, but doesn't hold up the request.
        if (_live.Model.Players.Contains(player)) _live.Model.Players[player].IsAwaited = true;
    }
    UpdateOwnStatus();
    _live.Connection.SendStatus(/*requiresFeedback=*/true, requestedPlayers);
    // Needed for the case that nobody is awaited, as no message would then complete the request.
    TryCompleteRequest();
}

void LivePresence::TryCompleteRequest() {
    if (!_onAnswered || _live.Model.IsAnybodyAwaited()) return;
    _requestTimeout.Stop();
    auto& players = _live.Model.Players;
    // all_of is true for an empty list, hence the first test: with nobody to watch, the request
    // counts as answered.
    const bool isNobodyThere = !players.Empty() && std::ranges::all_of(players, [](auto& player) {
        return player.second.Value == LivePVPStatus::OFFLINE;
    });
    auto callback = std::move(isNobodyThere ? _onSilent : _onAnswered);
    // Both are cleared before the call, so that a callback can make a new request without losing
    // its callbacks.
    _onAnswered = nullptr;
    _onSilent = nullptr;
    if (callback) callback();
}

void LivePresence::OnRequestTimeout() {
    const double maxAge = double(Settings::LivePvpCheckOfflineTime());
    // An opponent who is watching an advert can't answer.
    const bool isWatchingAd =
        !_live.Model.IsConnected() && _live.Model.IsAnyOpponent({LivePVPStatus::ADS}, maxAge);
    for (int player : _live.Model.Players.Keys()) {
        auto& presence = _live.Model.Players[player];
        if (!presence.IsAwaited) continue;
        // Cleared in either case, as a leftover flag would hold up the next request.
        presence.IsAwaited = false;
        // One recent ADS status is enough to spare all awaited players from OFFLINE, and the
        // request then counts as answered.
        if (!isWatchingAd) _live.Model.UpdatePlayer(player, LivePVPStatus::OFFLINE);
    }
    auto callback = isWatchingAd ? std::move(_onAnswered) : std::move(_onSilent);
    _onAnswered = nullptr;
    _onSilent = nullptr;
    if (callback) callback();
}

// ---- The opponent ----

void LivePresence::OnStatusReceived(int opponentId, const ValueContextMessageDto& message) {
    _live.Model.UpdatePlayer(opponentId,
        AdjustForSilence(ParseEnum<LivePVPStatus>(message.Value.OrIfEmpty("")).value_or(LivePVPStatus::NONE)),
        message.Context);
    if (_live.Model.IsConnected()) {
        // A message shows that the opponent's program is running, not that the opponent is doing
        // something, so _thinking and _inactive go on.
        _background.Restart();
        _offline.Restart();
    }
    TryCompleteRequest();
}

// Tiles are a sign of the opponent in person, so the turn timers start afresh as well.
void LivePresence::OnTiles(int opponentId) {
    _live.Model.UpdatePlayer(opponentId, LivePVPStatus::PLAYING_LIVEPVP);
    RestartTurnTimers();
    _background.Restart();
    _offline.Restart();
}

LivePVPStatus LivePresence::AdjustForSilence(LivePVPStatus status) const {
    using enum LivePVPStatus;
    // These statuses say more than silence does, so they stay. For others, the strongest sign
    // wins: if both _thinking and _inactive have passed, the result is INACTIVE.
    if (status == OFFLINE || status == READY || status == BUSY || status == ADS) return status;
    if (_background.HasPassed) return BACKGROUND;
    if (_inactive.HasPassed) return INACTIVE;
    return _thinking.HasPassed ? THINKING : status;
}

void LivePresence::UpdateOpponentStatuses() {
    for (int player : _live.Model.Players.Keys()) {
        const LivePVPStatus oldStatus = _live.Model.Players.Get(player).Value;
        const LivePVPStatus newStatus = AdjustForSilence(oldStatus);
        // Skips players whose status stays the same, so the model isn't updated without need.
        if (newStatus != oldStatus) _live.Model.UpdatePlayer(player, newStatus);
    }
}

// ---- During a live match ----

void LivePresence::OnSessionStarted() {
    UpdateOwnStatus();  // otherwise, the first message would still say READY
    SendAlive();
    _background.Restart();
    _offline.Restart();
    RestartTurnTimers();
    if (auto* board = _live.Session.Board()) {
        // Each turn change must reset the timers, because they run only during the opponent's
        // turn.
        _turnConnection = board->BoardModel()->OnTurnOver.Connect([this] { RestartTurnTimers(); });
    }
}

void LivePresence::OnSessionEnded() {
    _turnConnection = {};
    _aliveTimer.Stop();
    for (auto* silence : {&_thinking, &_inactive, &_background, &_offline}) silence->Stop();
    // If the board is still open, the player is ready for another match there, and all watched
    // players are told.
    if (_live.Session.Board()) ChangeOwnStatus(LivePVPStatus::READY, /*context=*/{}, /*onlyActive=*/false);
}

// Each call starts _aliveTimer anew, so OnSessionEnded has to stop it.
void LivePresence::SendAlive() {
    _live.Connection.SendStatus(/*requiresFeedback=*/false, _live.Model.Players.Keys());
    _aliveTimer.Start(double(Settings::LivePvpSendAliveFrequency()));
}

void LivePresence::RestartTurnTimers() {
    for (auto* silence : {&_thinking, &_inactive}) {
        if (_live.Session.IsMyTurn()) {
            // During the player's own turn, the opponent has nothing to do, so silence must not
            // count as THINKING or INACTIVE.
            silence->Stop();
        } else {
            silence->Restart();
        }
    }
}

void LivePresence::OnOpponentGone() {
    _live.Session.Leave(LivePVPEndSessionContext::OPPONENT_INTERRUPTED, true);
    // If the player's own internet works, the popup reports DISCONNECT, otherwise CONNECTION_LOST.
    _live.OpenPopup(NetworkHealthHelper::IsInternetHealthy() ? LivePVPInfoType::DISCONNECT
                                                             : LivePVPInfoType::CONNECTION_LOST);
}

}
