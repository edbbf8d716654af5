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

constexpr const ErrorRow* nonsense[] = {&Errors::General::InternalServerError,
    &Errors::General::SerializationError, &Errors::General::InvalidResponse,
    &Errors::General::ServiceUnavailable};

using TextConfig = TextErrorMessagePopupContent::Config;
struct BackToLobbyConfig : TextConfig {
    BackToLobbyConfig() {
        LobbyButton = true;
        AllowRetry = false;  // the server would refuse the same request again
    }
};

}

template <class Config>
void LexaroErrorsService::Show(const Ref<Error>& error) {
    RegisterMessage(error, [](const Ref<Error>& happened) {
        auto config = Make<Config>();
        config->Error = happened;
        config->ErrorPriority = ErrorPriority::HIGH;
        return config;
    });
}

void LexaroErrorsService::Init() {
    if (_isInit) return;
    ErrorsService::Init();
    Show<BackToLobbyConfig>(LexaroErrors::HarbixGame::GameDataDesync);
    Show<PoorConnectionPopupContent::Config>(LexaroErrors::General::UnableToLoadScene);
    Show<TextConfig>(LexaroErrors::Store::InvalidPurchaseState);
    Show<TextConfig>(LexaroErrors::HarbixGame::MissingAvailableBotsList);
    Show<TextConfig>(Errors::Games::UserHasBlockedYou);
    Show<TextConfig>(LexaroErrors::General::DiskFull);
    Show<MaintenancePopupContent::Config>(LexaroErrors::General::Maintenance);
    Show<MaintenancePopupContent::Config>(Errors::General::Maintenance);
    Show<MultipleDeviceErrorPopupContent::MultipleDeviceErrorConfig>(LexaroErrors::General::MultipleDevices);
    for (auto* error : nonsense) Show<TextConfig>(*error);
    Show<NetworkErrorMessagePopupContent::NetworkErrorConfig>(Errors::General::NetworkingError);
    Show<NetworkErrorMessagePopupContent::NetworkErrorConfig>(Errors::General::NetworkRequestTimedOut);

    _connections += DomainEvents::RegisterDomainEventHandler<MaintenanceModeEvent>([this](auto& e) {
        if (e.OnMaintenance) {
            HandleError(Errors::General::Maintenance, nullptr, "Any request");
        } else {
            Withdraw(Errors::General::Maintenance);
        }
    });
    _connections += DomainEvents::RegisterDomainEventHandler<MultipleDevicesDetectedEvent>([this](auto& e) {
        LogInfo().Message("MultipleDevicesDetectedEvent Handler");
        Text own = Service<DeviceInfo>()->QuellonToken;
        if (!own.Empty() && !e.QuellonToken.Empty() && own != e.QuellonToken) {
            DomainEvents::Raise(ErrorDomainEvent(LexaroErrors::General::MultipleDevices));
        }
    });

    _connections += Engine::System::NothingOpens().Connect([](auto& address) {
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
        _connections +=
            GameConsole::AddCallback(command, [error] { DomainEvents::Raise(ErrorDomainEvent(*error)); }, "");
    }
    _connections +=
        GameConsole::AddCallback("error-enable-popups", [this] { _enableGeneralErrorPopups = true; }, "");
}

// Most failed requests don't concern the player. Network errors and unusable answers are shown only if a
// feature raises an ErrorDomainEvent for them.
bool LexaroErrorsService::ShowsFailedRequests(const Error& error) const {
    // The handler of MaintenanceModeEvent shows this error, and removes it when the maintenance is over.
    if (error.ErrorCode == Errors::General::Maintenance.ErrorCode) return false;
    // DiskWatch tells the player about this one.
    if (error.ErrorCode == LexaroErrors::General::DiskFull.ErrorCode) return false;
    return _enableGeneralErrorPopups || !(IsNetworkError(error) || IsNonsense(error));
}

bool IsNonsense(const Error& error) {
    return std::ranges::any_of(nonsense, [&](auto* row) { return row->ErrorCode == error.ErrorCode; });
}

}
