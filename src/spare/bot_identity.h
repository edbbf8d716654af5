// The names under which the server offers its computer opponents.
#pragma once
#include "base/text.h"
#include "rules/play/api/enums/bots.h"

namespace Lexaro::BotIdentityFactory {

BotIdentity GetIdentidyFromString(const Text& identity);  // UNKNOWN for any other
std::vector<Text> GetAllSurfaceBotIdentityStringNames();  // those that players can see
inline std::vector<Text> GetAllHiddenBotIdentityStringNames() {
    return {"ai-hidden"};
}

}
