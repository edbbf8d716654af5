/*
 * Launches the server process on a worker and brings it back when the connection is lost. An
 * offline event starts a loop that launches the server about every three seconds until an online
 * event stops it. If the address has changed, the loop hands the new one to the configuration, the
 * network service and the SDK. Data loss found at a launch is kept until the client is ready, and
 * then shown in a dialog.
 */
#include "app/startup/game_server.h"

#include "app/startup/environment_config.h"
#include "base/awaited.h"
#include "engine/dialog.h"
#include "framework/assets/api/localizable_string.h"
#include "framework/mvvm/client_events.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/foundation/domain_events.h"
#include "platform/foundation/log.h"
#include "platform/network/api/network_events.h"
#include "platform/network/network_service.h"
#include "sdk/core/service_factory.h"
#include "sdk/core/service_host.h"
#include "server/api/server_process.h"

namespace Lexaro {

GameServer::GameServer(std::filesystem::path data, std::vector<std::string> options)
    : _data(std::move(data)), _options(std::move(options)) {
    _connectivityChanged =
        DomainEvents::RegisterDomainEventHandler<ConnectivityChangedEvent>([this](auto& e) {
            if (e.IsOnline) {
                _restarting.Stop();
            } else if (_process && !_restarting.IsRunning()) {
                // Without a process, no launch has succeeded yet and there is nothing to restart.
                // Further offline events don't start a second loop.
                _restarting = _routines.Start(RestartUntilOnline());
            }
        });
    _startupStateChanged = DomainEvents::RegisterDomainEventHandler<StartupStateChangeEvent>([this](auto& e) {
        _isClientReady = e.State == StartupState::COMPLETE;
        ShowDamageDialog();
    });
}

void GameServer::Start(Answer<Text> done) {
    _launching = _routines.Start(Launch(std::move(done)));
}

// `reason` is what the server has printed instead of its port.
static LocalizableString ProblemText(std::string_view reason) {
    if (reason == PlayedByNewerProgram) return "STARTUP_NEWER_GAMES"_text;
    if (reason == OpenOnAnotherComputer) return "STARTUP_OTHER_COMPUTER"_text;
    return {};
}

Routine GameServer::Launch(Answer<Text> done) {
    try {
        // The worker gets copies of the folder and the options, so it doesn't depend on this
        // object. If the constructor throws, _process keeps its old value.
        _process = co_await Worker(
            [data = _data, options = _options] { return std::make_shared<ServerProcess>(data, options); });
    } catch (const std::exception& failure) {
        Log::Error(failure);
        _problem = ProblemText(failure.what());
        co_return;  // dropping `done` answers with an absent text
    }
    // Several launches may pass before the dialog can open. The highest value of Loss is kept, so
    // a later launch without loss doesn't hide an earlier one.
    _loss = std::max(_loss, _process->DataLoss());
    done(_process->Url());
    // After a restart in the lobby no change of the startup state follows, so the dialog has to be
    // tried here, too.
    ShowDamageDialog();
}

// Starts the server again and again until the connection is back. Normally, the server gets its old port. If
// another program has taken that port in the meantime, everything that uses the address gets the new one.
Routine GameServer::RestartUntilOnline() {
    for (;;) {
        Awaited<Text> address;
        // If a launch is already running, it is only awaited. Then `address` never becomes ready,
        // and this round changes no address.
        if (!_launching.IsRunning()) Start(address.Callback());
        co_await _launching;
        Service<NetworkService> network;
        if (address.Ready() && !address.Result().Empty() && address.Result() != network->BaseUrl) {
            EnvironmentConfig::ApiUrl = address.Result();
            network->BaseUrl = address.Result().Str();
            Corvane::SdkService<Corvane::ServiceHost>()->SetAddress(address.Result());
        }
        co_await RealSeconds(3);
    }
}

void GameServer::ShowDamageDialog() {
    if (!_isClientReady) return;
    // Taking the value out shows each loss once. This must stay after the check above, or a loss
    // found during the start would be forgotten.
    const auto loss = std::exchange(_loss, ServerProcess::Loss::None);
    if (loss == ServerProcess::Loss::None) return;
    const LocalizableString title{"GAMES_DAMAGED_TITLE"_text};
    const LocalizableString goOn{"GAMES_DAMAGED_GO_ON"_text};
    const LocalizableString message =
        loss == ServerProcess::Loss::SinceCopy ? "GAMES_DAMAGED_RESTORED"_text : "GAMES_DAMAGED_LOST"_text;
    Engine::Dialog::Show(title.Localize(), message.Localize(), {goOn.Localize()}, nullptr);
}

}
