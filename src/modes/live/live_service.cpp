/*
 * Offers the live matches to the rest of the program as a service, and creates or destroys them
 * when the feature setting changes. `_matches` is null while the feature is off, so calls from
 * outside either do nothing then or fall back to a plain result. Init has to run first, because it
 * creates the gate that ApplySetting reads. Signals of the model are passed on, so that listeners
 * needn't know when LiveMatches is replaced.
 */
#include "modes/live/live_service.h"

#include "app/startup/api/feature.h"
#include "framework/mvvm/player_prefs_proxy.h"
#include "match/board/api/board_events.h"
#include "match/core/api/turn_service.h"
#include "modes/api/records/settings.h"
#include "modes/api/streamline_service.h"
#include "modes/live/register.h"
#include "platform/foundation/api/records/game_lists.h"
#include "social/api/chat_room_service.h"

namespace Lexaro {

LiveMatches* TheLiveMatches() {
    return CommonServiceFactory::GetService<ILivePVPService>().As<LivePVPService>()->Matches();
}

void LivePVPService::Init() {
    _gate = std::make_unique<FeatureEnabledHelper>(
        FeatureGate{.IsOn = Settings::LivePvpFeatureEnabled, .Name = "livepvp", .InStreamline = true});
    _connections += _gate->EnabledStateChanged.Connect([this](bool) { ApplySetting(); });
    _connections += DomainEvents::RegisterDomainEventHandler<LexaroBoardStateEvent>([this](auto& change) {
        // Loading the board of a game against a person is enough; the game needn't be finished or
        // suited to live play.
        if (change.IsLoadingFinished() && _matches && !LiveMatches::IsUnlocked() &&
            IsAgainstPerson(Service<ILexaroTurnService>()->GameDetailDto())) {
            LiveMatches::Unlock();
            OnFeatureAvailabilityChanged.Raise(IsOfferedInGame());
        }
    });
    // The timeout of 0 lets the handling of the event finish first, since ApplySetting may destroy
    // the live matches whose session is just ending.
    _connections +=
        DomainEvents::RegisterDomainEventHandler<LivePVPIsConnectedChangedEvent>([this](auto& change) {
            // ApplySetting doesn't switch the feature off during a live match, so it is called again
            // afterwards.
            if (!change.IsConnected) _applyTimer = TickerTimeout(0, [this] { ApplySetting(); });
        });
    _connections +=
        DomainEvents::RegisterDomainEventHandler<ChatRoomUserBlockStateChanged>([this](auto& change) {
            const bool isPlayedWith =
                (IsConnected() || IsSessionStarting()) && _matches->Model.Players.Contains(change.UserId);
            // Blocking a watched opponent ends the match or the attempt to start one. Unblocking
            // only changes what is offered, which is why the signal below is raised in both cases.
            if (change.IsBlocked && isPlayedWith) {
                _matches->Session.Leave(LivePVPEndSessionContext::SELF_LEAVE, false);
            }
            OnFeatureAvailabilityChanged.Raise(IsOfferedInGame());
        });
    _gate->RefreshAndNotify();
    // If RefreshAndNotify has already led here through the handler above, this call finds nothing
    // to change and returns.
    ApplySetting();
}

void LivePVPService::ApplySetting() {
    const bool isEnabled = _gate->IsConfigEnabled();
    // If the setting goes off during a match, nothing happens yet; the call after the match then
    // removes `_matches`.
    if (isEnabled == IsFeatureEnabled() || IsConnected()) return;
    // Disconnected before the model that owns the signal is destroyed.
    _statusConnections = {};
    _matches = nullptr;
    if (isEnabled) {
        _matches = std::make_unique<LiveMatches>();
        _statusConnections +=
            _matches->Model.OnSessionStatusChanged.Connect([this] { OnSessionStatusChanged.Raise(); });
    }
    // Raised last, because IsOfferedInGame reads the new `_matches`.
    OnFeatureAvailabilityChanged.Raise(IsOfferedInGame());
}

void LivePVPService::PublishSysUIAnalytics(LivePVPUIAnalytics event) {
    if (_matches) _matches->Analytics.Publish(event);
}

// ---- The game on the board ----

// Blocked opponents are left out, because their messages wouldn't arrive.
bool LivePVPService::IsOfferedInGame() const {
    // The eligibility check also rejects a null game, so it must stay ahead of the access to the
    // players.
    const auto game = Service<ILexaroTurnService>()->GameDetailDto();
    return _matches && IsGameLivePVPEligible(game) && std::ranges::none_of(game->Players, [](auto& player) {
        return Service<IChatRoomLexaroService>()->IsUserBlocked(player->UserId);
    });
}

void LivePVPService::OpenLoadingPopup() {
    if (_matches) _matches->OpenPopup(LivePVPInfoType::LOADING);
}

void LivePVPService::Quit() {
    if (IsConnected() || IsSessionStarting()) _matches->Connection.LeaveSession(_matches->Model.SessionId);
}

void LivePVPService::TryRematch(Action<> create) {
    if (_matches) {
        _matches->Rematch.Request(std::move(create));
    } else {
        // Without live matches the rematch is created at once, as an ordinary game.
        create();
    }
}

// ---- In the lobby ----

std::vector<int> LivePVPService::OnlineUsers() const {
    return IsAvailable() ? _matches->Online.UserIds() : std::vector<int>();
}

bool LivePVPService::IsFeatureAndMatchMeAvailable() const {
    return IsAvailable() && Settings::LivePvpMatchMeLiveToggle();
}

void LivePVPService::BeginMatchMeSearch(Answer<> ended) {
    if (_matches) {
        _matches->Search.Begin(std::move(ended));
    } else {
        // No search can start, so its end is reported immediately and the caller doesn't wait for
        // it.
        ended();
    }
}

void LivePVPService::CancelMatchMeSearch(bool returns) {
    if (_matches) _matches->Search.Cancel(returns);
}

// TheLiveMatches casts the registered service to LivePVPService, so another class registered here
// would break it.
const Feature LiveFeature{
    .parts = RegisterLiveViews,
    .services = [] { CommonServiceFactory::Register<ILivePVPService, LivePVPService>(); },
    .start = {{StartStage::LATE, Initialize<ILivePVPService>}},
};

}
