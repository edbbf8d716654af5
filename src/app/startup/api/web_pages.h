// The addresses of pages that open in the player's browser. The game server has all of them, but its
// settings can name other addresses.
#pragma once
#include "base/text.h"
#include "platform/foundation/api/layers.h"

namespace Lexaro::WebPages {

Text TermsOfService();
Text Privacy();
Text AccountDeletion();
Text ApplicationUpdate();

Text InLanguage(const Text& page);  // adds the game's language to the address

}
