// Addresses of what the player reads in his browser. The game server has each page, unless its settings name another place.
#pragma once
#include "base/text.h"
#include "platform/foundation/api/layers.h"

namespace Lexaro::WebPages {

Text TermsOfService();
Text Privacy();
Text AccountDeletion();
Text ApplicationUpdate();

Text InLanguage(const Text& page);  // opens it in the game's

}
