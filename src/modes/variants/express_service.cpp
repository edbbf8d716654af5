/*
 * Keeps at most one express event current and answers the questions about turns, board size and
 * key from it, with defaults while there is none. The settings decide whether express is on; while
 * it is off, a player whose default mode needs an express key is moved to modern. GetCurrentEvent
 * reuses the chosen event until its end date passes on the server clock or a caller forces a
 * refresh, whereas the plain getters read it without checking the date. Calls that arrive while a
 * request is running wait for that request and share its answer.
 */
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

static constexpr const char* LastSeenEventKey = "LAST_EVENT_SEEN_USER_PREF";

void LexaroExpressService::Init() {
    _connections += DomainEvents::RegisterDomainEventHandler<ConfigSettingsUpdatedEvent>([this](auto&) {
        const bool wasEnabled = _featureEnabled;
        ReadSettings();
        // Raised only when the switch flips, in either direction, and not for each settings
        // update.
        if (_featureEnabled != wasEnabled) LexaroExpressEnabledEvent::Raise();
    });
    _connections += DomainEvents::RegisterDomainEventHandler<LexaroProfileInitEvent>(
        [this](auto&) { LeaveExpressIfDisabled(); });
    _currentEvent = nullptr;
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

// Runs after each reading of the settings and again when the profile is initialised. A profile
// that arrives later with an express default would otherwise keep it while express is off.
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
    // While a request is running, a caller only joins its list, even with forceRefresh.
    if (auto waiting = _waitingCallbacks.lock()) return waiting->push_back(std::move(callback));
    if (!forceRefresh && _currentEvent && _currentEvent->EndDate >= Clock::Instance()->ServerTime()) {
        return callback(_currentEvent);
    }
    // Cleared before the request goes out, so the defaults apply until the answer comes, and a
    // failed request leaves no event.
    _currentEvent = nullptr;
    auto callbacks = std::make_shared<std::vector<decltype(callback)>>();
    callbacks->push_back(std::move(callback));
    _waitingCallbacks = callbacks;
    Service<INetworkRequestService>()->SendNetworkRequest(
        Api::ListExpressEvents(), [self = Weak(this), callbacks](const auto& answer) {
            if (!self) return;
            // Reset before the callbacks run. One that asks for the event again then doesn't
            // append to the list being looped over.
            self->_waitingCallbacks.reset();
            if (answer->IsSuccess && answer->Data) {
                self->ChooseEvent(*answer->Data);
            } else {
                self->Log()
                    .WithDimension("error_message", HarbixResponse<>(answer).ToString())
                    .Error("OnLexaroExpressListReceived() ERROR");
            }
            // A callback may force a refresh, which clears _currentEvent. The copy still gives the
            // later callbacks the same event.
            const auto current = self->_currentEvent;
            for (auto& waitingCallback : *callbacks) waitingCallback(current);
        });
}

void LexaroExpressService::ChooseEvent(const LexaroExpressResponse& list) {
    _defaultBoardSize = list.DefaultBoardLayoutSize;
    if (!_profile->Self()->Dto) return;
    auto events = list.Events;
    std::erase_if(events, [&](auto& event) {
        return !event->Active || event->EndDate <= Clock::Instance()->ServerTime() ||
            !RulesHold(event->EligibilityRules, _profile->Self()->UserId);
    });
    if (events.empty()) return;
    // The earliest start wins, and the weight only breaks ties: a start on day 1 with weight 5
    // beats day 2 with weight 0.
    _currentEvent =
        std::ranges::min(events, {}, [](auto& event) { return std::pair(event->StartDate, event->Weight); });
    LexaroExpressReceivedEvent::Raise();
}

Text LexaroExpressService::CurrentKey() const {
    return _currentEvent ? _currentEvent->Key : "";
}
// The limit counts the turns of both players.
int LexaroExpressService::CurrentTurns() const {
    // The division rounds down, so an event with 17 turns gives 8.
    return (_currentEvent ? _currentEvent->Turns : _turnLimit) / 2;
}
int LexaroExpressService::CurrentBoardSize() const {
    return _currentEvent ? _currentEvent->BoardLayoutSize : _defaultBoardSize;
}

bool LexaroExpressService::GetShouldShowBurst() const {
    return _currentEvent && _currentEvent->BurstTagVisible &&
        _currentEvent->Id != PlayerPrefsProxy::GetInt(PlayerKey(LastSeenEventKey));
}

void LexaroExpressService::SetLastEventSeen(int eventId) {
    if (eventId == PlayerPrefsProxy::GetInt(PlayerKey(LastSeenEventKey))) return;
    PlayerPrefsProxy::PutInt(PlayerKey(LastSeenEventKey), eventId);
    LexaroExpressSeenEvent::Raise();
}

}
