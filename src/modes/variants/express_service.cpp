#include "modes/variants/express_service.h"

#include "framework/mvvm/player_prefs_proxy.h"
#include "match/core/api/game_modes.h"
#include "metagame/api/profile_service.h"
#include "modes/api/records/ladder_routes.h"
#include "modes/api/records/settings.h"
#include "modes/api/records/tree_climb.h"
#include "modes/api/streamline_service.h"
#include "platform/foundation/clock.h"
#include "platform/network/harbix_network_request_factory.h"
#include "platform/services/user_service.h"
#include "rules/modes/api/records/mode_configuration.h"
#include "rules/triggers/api/rules_hold.h"
#include "sdk/config/api/config_settings_service.h"

namespace Lexaro {

static constexpr const char* LastEventSeen = "LAST_EVENT_SEEN_USER_PREF";

void LexaroExpressService::Init() {
    _connections.Clear();
    _connections += DomainEvents::RegisterDomainEventHandler<ConfigSettingsUpdatedEvent>([this](auto&) {
        const bool before = _featureEnabled;
        ReadSettings();
        if (_featureEnabled != before) LexaroExpressEnabledEvent::Raise();
    });
    _connections += DomainEvents::RegisterDomainEventHandler<LexaroProfileInitEvent>(
        [this](auto&) { LeaveExpressIfDisabled(); });
    _current = nullptr;
    ReadSettings();
    if (_featureEnabled) GetCurrentEvent(nullptr);
}

void LexaroExpressService::ReadSettings() {
    _turnLimit = Settings::ExpressRules()->TurnLimit;
    _shownTurnsPercentages = Settings::LexaroExpressTurnMessage();
    _featureEnabled =
        Settings::LexaroExpressEnabled() && !Service<IStreamlineGameModeService>()->IsGameStreamlineMode();
    LeaveExpressIfDisabled();
}

void LexaroExpressService::LeaveExpressIfDisabled() {
    if (!_featureEnabled && GameModeExtensions::NeedsExpressKey(_profile->Self()->DefaultGameMode)) {
        _profile->ChangeDefaultGameMode(GameMode::MODERN, /*fromStartingChoice=*/false);
    }
}

GameMode LexaroExpressService::DefaultGameMode() const {
    auto& self = *_profile->Self();
    if (!self.Dto) return GameMode::MODERN;
    const bool isExpress = GameModeExtensions::NeedsExpressKey(self.DefaultGameMode);
    return isExpress && !_featureEnabled ? GameMode::MODERN : self.DefaultGameMode;
}

// ---- The current event ----

void LexaroExpressService::GetCurrentEvent(Answer<Ref<LexaroExpressEventDto>> callback, bool forceRefresh) {
    if (auto waiting = _waiting.lock()) return waiting->push_back(std::move(callback));
    if (!forceRefresh && _current && _current->EndDate >= Clock::Instance()->ServerTime()) {
        return callback(_current);
    }
    _current = nullptr;
    auto waiting = std::make_shared<std::vector<decltype(callback)>>();
    waiting->push_back(std::move(callback));
    _waiting = waiting;
    Service<INetworkRequestService>()->SendNetworkRequest(
        Api::ListExpressEvents(), [self = Weak(this), waiting](const auto& answer) {
            if (!self) return;
            self->_waiting.reset();
            if (answer->IsSuccess && answer->Data) {
                self->ChooseEvent(*answer->Data);
            } else {
                self->Log()
                    .WithDimension("error_message", HarbixResponse<>(answer).ToString())
                    .Error("OnLexaroExpressListReceived() ERROR");
            }
            const auto current = self->_current;
            for (auto& asked : *waiting) asked(current);
        });
}

void LexaroExpressService::ChooseEvent(const LexaroExpressResponse& list) {
    _defaultSize = list.DefaultBoardLayoutSize;
    if (!_profile->Self()->Dto) return;
    auto events = list.Events;
    std::erase_if(events, [&](auto& event) {
        return !event->Active || event->EndDate <= Clock::Instance()->ServerTime() ||
            !RulesHold(event->EligibilityRules, _profile->Self()->UserId);
    });
    if (events.empty()) return;
    _current =
        std::ranges::min(events, {}, [](auto& event) { return std::pair(event->StartDate, event->Weight); });
    LexaroExpressReceivedEvent::Raise();
}

Text LexaroExpressService::CurrentKey() const {
    return _current ? _current->Key : "";
}
// The limit counts the turns of both players.
int LexaroExpressService::CurrentTurns() const {
    return (_current ? _current->Turns : _turnLimit) / 2;
}
int LexaroExpressService::CurrentBoardSize() const {
    return _current ? _current->BoardLayoutSize : _defaultSize;
}

bool LexaroExpressService::GetShouldShowBurst() const {
    return _current && _current->BurstTagVisible &&
        _current->Id != PlayerPrefsProxy::GetInt(OwnKey(LastEventSeen));
}

void LexaroExpressService::SetLastEventSeen(int eventId) {
    if (eventId == PlayerPrefsProxy::GetInt(OwnKey(LastEventSeen))) return;
    PlayerPrefsProxy::PutInt(OwnKey(LastEventSeen), eventId);
    LexaroExpressSeenEvent::Raise();
}

}
