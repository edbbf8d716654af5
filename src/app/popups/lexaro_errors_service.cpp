/*
 * Connects errors with the popups that tell the player about them, and decides which failed
 * requests are shown at all. Init registers a kind of popup for each error, then listens for
 * maintenance, for a second device and for addresses that couldn't be opened. It also adds console
 * commands that raise some of the errors by hand. Errors raised as events and errors of failed
 * requests take different ways: only the latter are filtered by ShowsFailedRequests.
 */
#include "app/popups/lexaro_errors_service.h"

#include "app/popups/api/app_state_popups.h"
#include "app/popups/api/error_popups.h"
#include "engine/device.h"
#include "framework/mvvm/game_console.h"
#include "framework/shell/api/connection_popups.h"
#include "platform/foundation/errors.h"
#include "platform/network/api/network_events.h"
#include "platform/network/network_request.h"
#include "platform/services/device_info.h"
#include "rules/board/api/lexaro_errors.h"
#include "sdk/analytics/api/records/client_events.h"

namespace Lexaro {

namespace {

// Init registers popups from this list and IsUnusableAnswer searches it, so a new entry gets its
// popup and is kept quiet for ordinary requests at the same time.
constexpr const ErrorRow* UnusableAnswers[] = {&Errors::General::InternalServerError,
    &Errors::General::SerializationError, &Errors::General::InvalidResponse,
    &Errors::General::ServiceUnavailable};

using TextConfig = TextErrorMessagePopupContent::Config;
// For errors after which the server would refuse the same request again.
struct RefusalConfig : TextConfig {
    RefusalConfig() { AllowRetry = false; }
};
// Builds on the refusal, so the popup offers the way to the lobby but no retry.
struct BackToLobbyConfig : RefusalConfig {
    BackToLobbyConfig() { LobbyButton = true; }
};

}

// Registers a function instead of a finished config, so each raised error gets a new config that
// carries this very error.
template <class Config>
void LexaroErrorsService::RegisterPopup(const Ref<Error>& error) {
    RegisterMessage(error, [](const Ref<Error>& raisedError) {
        auto config = Make<Config>();
        config->Error = raisedError;
        config->ErrorPriority = ErrorPriority::HIGH;
        return config;
    });
}

void LexaroErrorsService::Init() {
    // A second run would subscribe the handlers below again, and each event would then be handled
    // twice.
    if (_isInit) return;
    ErrorsService::Init();
    RegisterPopup<BackToLobbyConfig>(LexaroErrors::HarbixGame::GameDataDesync);
    RegisterPopup<PoorConnectionPopupContent::Config>(LexaroErrors::General::UnableToLoadScene);
    RegisterPopup<RefusalConfig>(LexaroErrors::Store::InvalidPurchaseState);
    RegisterPopup<TextConfig>(LexaroErrors::HarbixGame::MissingAvailableBotsList);
    RegisterPopup<RefusalConfig>(Errors::Games::UserHasBlockedYou);
    RegisterPopup<TextConfig>(LexaroErrors::General::DiskFull);
    RegisterPopup<MaintenancePopupContent::Config>(LexaroErrors::General::Maintenance);
    RegisterPopup<MaintenancePopupContent::Config>(Errors::General::Maintenance);
    RegisterPopup<MultipleDeviceErrorPopupContent::MultipleDeviceErrorConfig>(
        LexaroErrors::General::MultipleDevices);
    for (auto* error : UnusableAnswers) RegisterPopup<TextConfig>(*error);
    RegisterPopup<NetworkErrorMessagePopupContent::NetworkErrorConfig>(Errors::General::NetworkingError);
    RegisterPopup<NetworkErrorMessagePopupContent::NetworkErrorConfig>(
        Errors::General::NetworkRequestTimedOut);

    _lasting += DomainEvents::RegisterDomainEventHandler<MaintenanceModeEvent>([this](auto& e) {
        // The same event reports the beginning and the end of maintenance, so both branches must
        // name the same error.
        if (e.OnMaintenance) {
            HandleError(Errors::General::Maintenance, nullptr, "Any request");
        } else {
            DropWaitingPopup(Errors::General::Maintenance);
        }
    });
    _lasting += DomainEvents::RegisterDomainEventHandler<MultipleDevicesDetectedEvent>([this](auto& e) {
        LogInfo().Message("MultipleDevicesDetectedEvent Handler");
        Text ownToken = Service<DeviceInfo>()->QuellonToken;
        // Both tokens must be known, since an empty one proves nothing about a second device. With
        // the own token "A", an event with "A" is ignored and one with "B" raises the error.
        if (!ownToken.Empty() && !e.QuellonToken.Empty() && ownToken != e.QuellonToken) {
            DomainEvents::Raise(ErrorDomainEvent(LexaroErrors::General::MultipleDevices));
        }
    });

    // This popup is opened directly, without a registered error. The address goes along as the
    // argument for the message.
    _lasting += Engine::System::OpenUrlFailed().Connect([](auto& address) {
        auto config = Make<ErrorPopupContent::Config>();
        config->localizedTitle = "NO_BROWSER"_text;
        config->localizedMessage = "NO_BROWSER_TEXT"_text;
        config->Args = address;
        Service<IPopupsService>()->OpenPopup(config);
    });

    for (auto [command, error] :
        {std::pair{"error-network-disconnect", &LexaroErrors::General::NetworkDisconnected},
            {"error-multi-devices", &LexaroErrors::General::MultipleDevices},
            {"error-game-desync", &LexaroErrors::HarbixGame::GameDataDesync},
            {"error-maintenance", &Errors::General::Maintenance}}) {
        // The command raises an event, as a feature would, so the filter for failed requests
        // doesn't apply.
        _lasting +=
            GameConsole::AddCallback(command, [error] { DomainEvents::Raise(ErrorDomainEvent(*error)); }, "");
    }
    // No command turns this off again.
    _lasting +=
        GameConsole::AddCallback("error-enable-popups", [this] { _enableGeneralErrorPopups = true; }, "");
}

// Most failed requests don't concern the player. Network errors and unusable answers are shown only if a
// feature raises an ErrorDomainEvent for them.
bool LexaroErrorsService::ShowsFailedRequests(const Error& error) const {
    // The handler of MaintenanceModeEvent shows this error, and removes it when the maintenance is over.
    if (error.ErrorCode == Errors::General::Maintenance.ErrorCode) return false;
    // DiskWatch tells the player about this one.
    if (error.ErrorCode == LexaroErrors::General::DiskFull.ErrorCode) return false;
    // The flag can't bring back the two errors above, which have returned already.
    // InvalidResponse, for example, gives false by default and true once the flag is set.
    return _enableGeneralErrorPopups || !(IsNetworkError(error) || IsUnusableAnswer(error));
}

bool IsUnusableAnswer(const Error& error) {
    // Codes are compared instead of addresses, so an error object that is a copy of its row is
    // recognized too.
    return std::ranges::any_of(UnusableAnswers, [&](auto* row) { return row->ErrorCode == error.ErrorCode; });
}

}
