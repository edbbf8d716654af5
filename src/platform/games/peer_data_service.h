// Sends messages to other players through the game server, and receives theirs.
#pragma once
#include "platform/games/api/peer_data_service.h"

namespace Lexaro {

class PeerDataUpdaterService : public BaseService, public IPeerDataUpdaterService {
public:
    PeerDataUpdaterService();
    void SendData(const Text& channel, Ref<PeerDataMessageDto> message, std::vector<int> targetPlayers,
        bool requiresFeedback) override;

private:
    Connection _pushConnection;
};

}
