// Delivers tiles of past Masters events.
#pragma once
#include "base/text.h"
#include "platform/foundation/api/layers.h"

namespace Lexaro {

// Asks the server for tiles that the player has earned in an event, but hasn't collected before its end. The
// server sends them to the player's inbox.
class MastersAutoExchange {
public:
    void Start();  // needs the player's metagame objects, so these must have been loaded
    // Claims the inbox message that brings this tile, if the player already owns the tile.
    void AutoClaimUpgradeableTile(const Text& key);

private:
    bool _hasExchanged = false;
};

}
