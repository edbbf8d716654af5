#pragma once
#include "base/text.h"

namespace Lexaro {

// Steps that were earned in an event that has ended, but not collected, come by the inbox.
class MastersAutoExchange {
public:
    void Start();                                     // once the player's objects are known
    void AutoClaimUpgradeableTile(const Text& key);  // its message is of no use once he has it

private:
    bool _hasExchanged = false;
};

}
