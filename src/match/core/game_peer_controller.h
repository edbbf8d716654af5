// Tells the others at once when the player's turn has ended the game, and fetches its record when one of them tells the same.
#pragma once
#include "base/signal.h"
#include "base/text.h"
#include "platform/foundation/api/layers.h"

namespace Lexaro {

class GamePeerController {
public:
    GamePeerController(Text gameId, std::vector<int> opponents);
    void SendGameEndedStatus() const;

private:
    const Text _gameId;
    const std::vector<int> _opponents;
    Connection _statuses;
};

}
