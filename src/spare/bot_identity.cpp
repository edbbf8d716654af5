/*
 * Maps the names of computer opponents to their identities with one table, which both functions
 * search from the start. The table is constant, so nothing has to be set up first. A new name
 * needs only a new row.
 */
#include "spare/bot_identity.h"

namespace Lexaro::BotIdentityFactory {

struct Name {
    std::string_view text;
    BotIdentity identity;
    // Rows that leave this out count as visible.
    bool isSurface = true;
};
// Several names share SPECIAL_GUEST, so an identity doesn't lead back to a single name.
static constexpr Name names[] = {
    {"ai", BotIdentity::PRACTICE},
    {"ai-onlinenow", BotIdentity::ONLINE_NOW, false},
    {"ai-onlinenow-ftue", BotIdentity::ONLINE_NOW},
    {"ai-firstchallenger", BotIdentity::FIRST_CHALLENGER},
    {"ai-dynamicforced", BotIdentity::DYNAMIC_FORCED},
    {"ai-hidden", BotIdentity::HIDDEN, false},
    {"ai-specialguest", BotIdentity::SPECIAL_GUEST},
    {"ai-specialguest-beginner", BotIdentity::SPECIAL_GUEST},
    {"ai-specialguest-easy", BotIdentity::SPECIAL_GUEST},
    {"ai-specialguest-medium", BotIdentity::SPECIAL_GUEST},
    {"ai-specialguest-hard", BotIdentity::SPECIAL_GUEST},
    {"ai-specialguest-grandmaster", BotIdentity::SPECIAL_GUEST},
};

BotIdentity GetIdentidyFromString(const Text& identity) {
    // Compares the whole name including its case, so "AI" isn't found.
    auto found = std::ranges::find(names, identity.View(), &Name::text);
    return found == std::end(names) ? BotIdentity::UNKNOWN : found->identity;
}

std::vector<Text> GetAllSurfaceBotIdentityStringNames() {
    std::vector<Text> surface;
    for (auto& name : names) {
        if (name.isSurface) surface.emplace_back(name.text);
    }
    return surface;
}

}
