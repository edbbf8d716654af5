/*
 * Links the clients of one game through peer messages: the client that ends the game sends its id,
 * and a client that receives it asks the server for the record. Both directions use the same
 * channel.
 */
#include "match/core/game_peer_controller.h"

#include "platform/foundation/common_service_factory.h"
#include "platform/games/api/game_data_service.h"
#include "platform/games/api/peer_data_service.h"
#include "rules/play/api/records/game.h"

namespace Lexaro {

static constexpr const char* PeerChannel = "GAME";
static constexpr const char* GameEndedStatus = "GAME_ENDED";

// The message alone doesn't end the game. It only makes this client look at the server's record.
GamePeerController::GamePeerController(Text gameId, std::vector<int> opponents)
    : _gameId(std::move(gameId)), _opponents(std::move(opponents)) {
    // The handler uses this object's _gameId through the captured pointer, so the subscription
    // must not outlive the controller.
    _statusListener = Service<IPeerDataUpdaterService>()->SubscribeToMessages<ValueContextMessageDto>(
        PeerChannel, [this](int, const ValueContextMessageDto& status) {
            // Messages about other games can arrive on the same channel, so the id is compared as
            // well as the value.
            if (status.Context == _gameId && status.Value == GameEndedStatus) {
                Service<IGameDataService>()->GetGameFromServer(_gameId);
            }
        });
}

void GamePeerController::SendGameEndedStatus() const {
    auto status = Make<ValueContextMessageDto>();
    status->Value = GameEndedStatus;
    status->Context = _gameId;
    Service<IPeerDataUpdaterService>()->SendData(PeerChannel, status, _opponents, false);
}

}
