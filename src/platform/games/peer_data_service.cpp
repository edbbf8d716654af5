/*
 * Carries small messages both ways: SendData posts them for the named players, and events that
 * arrive through DomainEvents are raised on _messageReceived, where SubscribeToMessages sorts them
 * by channel and type.
 */
#include "platform/games/peer_data_service.h"

#include "platform/foundation/domain_events.h"
#include "platform/games/api/records/game_routes.h"
#include "platform/network/harbix_network_request_factory.h"

namespace Lexaro {

PeerDataUpdaterService::PeerDataUpdaterService() {
    _pushConnection = DomainEvents::RegisterDomainEventHandler<PeerDataUpdaterEvent>(
        [this](const PeerDataUpdaterEvent& event) {
            // Subscribers dereference the message without testing it, so an event without one has
            // to stop here.
            if (event.Message) _messageReceived.Raise(event);
        });
}

void PeerDataUpdaterService::SendData(const Text& channel, Ref<PeerDataMessageDto> message,
    std::vector<int> targetPlayers, bool requiresFeedback) {
    if (targetPlayers.empty()) {
        Log().WithDimension("channel", channel).Warn("Peer data, empty target player list");
        return;
    }
    auto request = Make<PeerDataRequest>();
    request->Channel = channel;
    request->Message = std::move(message);
    request->TargetPlayers = std::move(targetPlayers);
    request->RequiresFeedback = requiresFeedback;
    // No callback is given, so the caller of SendData doesn't learn the outcome.
    Service<INetworkRequestService>()->SendNetworkRequest(Api::SendPeerData(request), nullptr);
}

}
