/*
 * Compares the links for several routes with the expected text, then reads them back with
 * DeepLinkRoute, which has to find the same route.
 */
#include "spare/deep_link_uri.h"

#include <gtest/gtest.h>

#include "platform/games/api/deep_link_route.h"

using namespace Lexaro;

TEST(DeepLinkUri, LeadsToTheRouteItWasMadeFor) {
    using enum TopLevelRoute;
    // LEAGUES has no case of its own, so its id is dropped. The last two links have three slashes,
    // which the reader must also accept.
    const std::tuple<TopLevelRoute, const char*, const char*> cases[] = {
        {GAME, "17", "lexaroqz://GAME/17"},
        {GAME, "", "lexaroqz://GAME"},
        {LEAGUES, "17", "lexaroqz://LEAGUES"},
        {GAMEROOMS, "5", "lexaroqz:///GAMEROOMS/5"},
        {ACCOUNT, "abc", "lexaroqz:///account/recovery?s=abc"},
    };
    for (auto& [route, id, uri] : cases) {
        EXPECT_EQ(GetUriFromDeeplinkRoute(route, id), uri);
        EXPECT_EQ(DeepLinkRoute(uri).TopLevelRoute, route) << uri;
    }
    EXPECT_EQ(GetUriFromDeeplinkRoute(NEW_GAME, "", NewGameRoutes::PRACTICE), "lexaroqz://NEW_GAME/PRACTICE");
    EXPECT_EQ(GetUriFromDeeplinkRoute(UNKNOWN, "17"), nullptr);
}
