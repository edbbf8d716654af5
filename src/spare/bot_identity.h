// The server's names for the types of computer opponents.
#pragma once
#include "base/text.h"
#include "rules/play/api/enums/bots.h"

namespace Lexaro::BotIdentityFactory {

BotIdentity GetIdentidyFromString(const Text& identity);  // UNKNOWN if the name isn't known
std::vector<Text> GetAllSurfaceBotIdentityStringNames();  // the opponents that players can see
inline std::vector<Text> GetAllHiddenBotIdentityStringNames() {
    return {"ai-hidden"};
}

}
