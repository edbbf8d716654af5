#include "app/startup/game_server.h"

#include "app/startup/environment_config.h"
#include "base/awaited.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/foundation/domain_events.h"
#include "platform/foundation/log.h"
#include "platform/network/api/network_events.h"
#include "platform/network/network_service.h"
#include "sdk/core/service_factory.h"
#include "sdk/core/service_host.h"
#include "server/api/server_process.h"

namespace Lexaro {

GameServer::GameServer(std::filesystem::path data, std::vector<std::string> options) : _data(std::move(data)), _options(std::move(options)) {
    _lost = DomainEvents::RegisterDomainEventHandler<ConnectivityChangedEvent>([this](auto& e) {
        if (e.IsOnline) _bringingBack.Stop();
        else if (!_bringingBack.Running()) _bringingBack = _routines.Start(BringBack());
    });
}

void GameServer::Start(Answer<Text> done) { _launching = _routines.Start(Launch(std::move(done))); }

Routine GameServer::Launch(Answer<Text> done) {
    try {
        _process = co_await Worker([data = _data, options = _options] { return std::make_shared<ServerProcess>(data, options); });
    } catch (const std::exception& failure) {
        Log::Error(failure);
        co_return;  // the answer is dropped: none
    }
    done(_process->Url());
}

// As a rule it comes back at its old address. Where somebody else has that by now, all who wait for it follow to the new one.
Routine GameServer::BringBack() {
    for (;;) {
        Awaited<Text> address;
        if (!_launching.Running()) Start(address.Taker());
        co_await _launching;
        auto network = CommonServiceFactory::GetService<NetworkService>();
        if (address.Ready() && !address.Result().Empty() && address.Result() != network->BaseUrl) {
            EnvironmentConfig::ApiUrl = address.Result();
            network->BaseUrl = address.Result().Str();
            Corvane::CorvaneServiceFactory::GetService<Corvane::ServiceHost>()->Found(address.Result());
        }
        co_await RealSeconds(3);
    }
}

}
