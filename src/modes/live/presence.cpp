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

LivePresence::Silence::Silence(const Setting<float>& seconds, Function<void()> passed)
    : seconds(seconds), passed(std::move(passed)) {}

void LivePresence::Silence::Restart() {
    HasPassed = false;
    timer.Start(double(seconds()));
}

void LivePresence::Silence::Stop() {
    HasPassed = false;
    timer.Stop();
}

LivePresence::LivePresence(LiveMatches& live)
    : _live(live),
      _thinking(Settings::LivePvpCheckThinkingTime, [this] { Refresh(); }),
      _inactive(Settings::LivePvpCheckInactiveTime, [this] { Refresh(); }),
      _background(Settings::LivePvpCheckBackgroundTime, [this] { Refresh(); }),
      _offline(Settings::LivePvpCheckOfflineTime, [this] { OnGone(); }) {
    _connections += DomainEvents::RegisterDomainEventHandler<AdsOverlayChangedEvent>([this](auto& event) {
        _isWatchingAdvert = event.IsOpening;
        SetOwn(OwnStatus(), /*context=*/{}, /*onlyActive=*/false);
    });
    // While the program is paused, silence doesn't mean that the opponent has gone.
    _connections += DomainEvents::RegisterDomainEventHandler<ApplicationPauseEvent>([this](auto& event) {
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
    static constexpr std::array<std::string_view, 4> busyPopups{
        "PrizeBox_Popup", "EndLeaguePopupContent", "Showdown", "Showdown_Lobby"};
    Service<IPopupsService> popups;
    const Text popup = popups->CurrentPopupName();
    const auto place = Service<INavigationService>()->Current();
    if (_isWatchingAdvert) return ADS;
    if (_live.Model.IsConnected() || popup == "LexaroMatchStartPopupContent") return PLAYING_LIVEPVP;
    const bool isInOtherGame = place->Route == NavigationRoute::GAME && !_live.Session.Board();
    if (isInOtherGame || std::ranges::count(busyPopups, popup.OrIfEmpty("").View())) return BUSY;
    return _live.Session.Board() ? READY : AVAILABLE;
}

void LivePresence::UpdateOwn() {
    _live.Model.Own.Update(OwnStatus());
}

// Not every change of the player's status matters to the opponents.
static bool IsWorthTelling(LivePVPStatus before, LivePVPStatus now) {
    using enum LivePVPStatus;
    if (now == before) return false;
    if (now == READY) return true;
    if (now == PLAYING_LIVEPVP) return before == BACKGROUND || before == ADS;
    if (now == AVAILABLE) return before == READY;
    return (now == BACKGROUND || now == ADS) && (before == READY || before == PLAYING_LIVEPVP);
}

// Also true if it isn't known when the player was here last, or if that information is old.
static bool WasHereLately(int userId) {
    const auto player = Service<ILexaroPlayerService>()->GetPlayer(userId);
    const auto lately = TimeSpan::FromSeconds(double(Settings::NonActivePlayerKeySeconds()));
    return !player->LastSeen || player->CacheTime - *player->LastSeen <= lately ||
        Clock::Instance()->ServerTime() - player->CacheTime > lately;
}

void LivePresence::SetOwn(LivePVPStatus status, const Text& context, bool onlyActive) {
    auto& own = _live.Model.Own;
    const LivePVPStatus before = own.Value;
    own.Update(status, context);
    if (!IsWorthTelling(before, status)) return;
    std::vector<int> players = _live.Model.Players.Keys();
    if (onlyActive) std::erase_if(players, [](int player) { return !WasHereLately(player); });
    _live.Connection.SendStatus(status == LivePVPStatus::READY, players);
}

void LivePresence::OnAsked(int by) {
    UpdateOwn();
    if (!_live.IsHidden()) _live.Connection.SendStatus(/*requiresFeedback=*/false, {by});
}

// ---- The board ----

void LivePresence::OnOpenBoard(const std::vector<int>& opponents) {
    _patience.Stop();  // the lobby's questions don't matter any more
    _ready = nullptr;
    _silent = nullptr;
    _live.Model.Track(opponents);
    SetOwn(LivePVPStatus::READY, _live.Session.GameId(), /*onlyActive=*/true);
}

void LivePresence::OnCloseBoard() {
    SetOwn(LivePVPStatus::AVAILABLE, /*context=*/"", /*onlyActive=*/true);
    _live.Model.Track({});
}

// ---- Asking the opponents ----

void LivePresence::Ask(const std::vector<int>& players, Function<void()> ready, Function<void()> silent) {
    const std::vector<int> asked = players.empty() ? _live.Model.Players.Keys() : players;
    _ready = std::move(ready);
    _silent = std::move(silent);
    _patience.Start(double(Settings::PeerDataTimeout()));
    for (int player : asked) {
        if (_live.Model.Players.Contains(player)) _live.Model.Players[player].IsAwaited = true;
    }
    UpdateOwn();
    _live.Connection.SendStatus(/*requiresFeedback=*/true, asked);
    Settle();
}

void LivePresence::Settle() {
    if (!_ready || _live.Model.IsAnybodyAwaited()) return;
    _patience.Stop();
    auto& players = _live.Model.Players;
    const bool isNobodyThere = !players.Empty() && std::ranges::all_of(players, [](auto& player) {
        return player.second.Value == LivePVPStatus::OFFLINE;
    });
    auto then = std::move(isNobodyThere ? _silent : _ready);
    _ready = nullptr;
    _silent = nullptr;
    if (then) then();
}

void LivePresence::OnSilent() {
    const double freshness = double(Settings::LivePvpCheckOfflineTime());
    // An opponent who is watching an advert can't answer.
    const bool watchesAdvert =
        !_live.Model.IsConnected() && _live.Model.IsAnyOpponent({LivePVPStatus::ADS}, freshness);
    for (int player : _live.Model.Players.Keys()) {
        auto& presence = _live.Model.Players[player];
        if (!presence.IsAwaited) continue;
        presence.IsAwaited = false;
        if (!watchesAdvert) _live.Model.UpdatePlayer(player, LivePVPStatus::OFFLINE);
    }
    auto then = watchesAdvert ? std::move(_ready) : std::move(_silent);
    _ready = nullptr;
    _silent = nullptr;
    if (then) then();
}

// ---- The opponent ----

void LivePresence::OnTold(int by, const ValueContextMessageDto& message) {
    _live.Model.UpdatePlayer(by,
        Soften(ParseEnum<LivePVPStatus>(message.Value.OrIfEmpty("")).value_or(LivePVPStatus::NONE)),
        message.Context);
    if (_live.Model.IsConnected()) {
        _background.Restart();
        _offline.Restart();
    }
    Settle();
}

void LivePresence::OnTiles(int by) {
    _live.Model.UpdatePlayer(by, LivePVPStatus::PLAYING_LIVEPVP);
    OnTurn();
    _background.Restart();
    _offline.Restart();
}

LivePVPStatus LivePresence::Soften(LivePVPStatus status) const {
    using enum LivePVPStatus;
    if (status == OFFLINE || status == READY || status == BUSY || status == ADS) return status;
    if (_background.HasPassed) return BACKGROUND;
    if (_inactive.HasPassed) return INACTIVE;
    return _thinking.HasPassed ? THINKING : status;
}

void LivePresence::Refresh() {
    for (int player : _live.Model.Players.Keys()) {
        const LivePVPStatus before = _live.Model.Players.Get(player).Value;
        const LivePVPStatus now = Soften(before);
        if (now != before) _live.Model.UpdatePlayer(player, now);
    }
}

// ---- During a live match ----

void LivePresence::OnSessionStarted() {
    UpdateOwn();  // otherwise, the first message would still say READY
    SendAlive();
    _background.Restart();
    _offline.Restart();
    OnTurn();
    if (auto* board = _live.Session.Board()) {
        _turns = board->BoardModel()->OnTurnOver.Connect([this] { OnTurn(); });
    }
}

void LivePresence::OnSessionEnded() {
    _turns = {};
    _alive.Stop();
    for (auto* silence : {&_thinking, &_inactive, &_background, &_offline}) silence->Stop();
    if (_live.Session.Board()) SetOwn(LivePVPStatus::READY, /*context=*/{}, /*onlyActive=*/false);
}

void LivePresence::SendAlive() {
    _live.Connection.SendStatus(/*requiresFeedback=*/false, _live.Model.Players.Keys());
    _alive.Start(double(Settings::LivePvpSendAliveFrequency()));
}

void LivePresence::OnTurn() {
    for (auto* silence : {&_thinking, &_inactive}) {
        if (_live.Session.IsMyTurn()) {
            silence->Stop();
        } else {
            silence->Restart();
        }
    }
}

void LivePresence::OnGone() {
    _live.Session.Leave(LivePVPEndSessionContext::OPPONENT_INTERRUPTED, true);
    _live.OpenPopup(NetworkHealthHelper::IsInternetHealthy() ? LivePVPInfoType::DISCONNECT
                                                             : LivePVPInfoType::CONNECTION_LOST);
}

}
