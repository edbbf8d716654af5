#include "app/startup/game_server.h"

#include "platform/foundation/domain_events.h"
#include "platform/foundation/log.h"
#include "platform/network/api/network_events.h"
#include "server/api/server_process.h"

namespace Lexaro {

GameServer::GameServer(std::filesystem::path data, std::vector<std::string> options) : _data(std::move(data)), _options(std::move(options)) {
    // It comes back at its old address, where the requests under way are looking for it.
    _lost = DomainEvents::RegisterDomainEventHandler<ConnectivityChangedEvent>([this](auto& e) {
        if (!e.IsOnline && !_launching.Running()) Start(nullptr);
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

}
