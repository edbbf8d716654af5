// Tells the opponents at once when the player's turn has ended the game. When an opponent's client tells the
// same, fetches the record.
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
    Connection _statusListener;
};

}
