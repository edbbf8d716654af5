/*
 * Puts a fixed scheme before a place that depends on the route: its name alone, its name with an
 * id or a narrower route, or the path for account recovery. Arguments that a route has no use for
 * are ignored.
 */
#include "spare/deep_link_uri.h"

#include "platform/foundation/api/setting.h"

namespace Lexaro {

static const Setting<Text> DefaultRecovery{"account-recovery-default", "00000000000000000000000000000000"};

Text GetUriFromDeeplinkRoute(
    TopLevelRoute route, const Text& routeId, NewGameRoutes newGame, ExistingGameRoutes existingGame) {
    using enum TopLevelRoute;
    // Leaves out the slash if nothing follows, so GAME without an id gives "GAME".
    auto routeWith = [&](const Text& rest) {
        return rest.Empty() ? Text(EnumName(route)) : Text(Concat(EnumName(route), '/', rest));
    };
    auto uri = [](const Text& place) -> Text { return Concat("lexaroqz://", place); };
    switch (route) {
        case UNKNOWN: return nullptr;
        case GAME:
            // A value other than NONE takes precedence over `routeId`.
            return uri(
                routeWith(existingGame == ExistingGameRoutes::NONE ? routeId : EnumName(existingGame)));
        case NEW_GAME: return uri(routeWith(newGame == NewGameRoutes::NONE ? Text() : EnumName(newGame)));
        case NEWCHAT: return uri(routeWith(routeId));
        case ACCOUNT: return uri(Concat("/account/recovery?s=", routeId.OrIfEmpty(DefaultRecovery())));
        case GAMEROOMS:
        case GAMEROOMS_TOURNAMENT:
        case GAMEROOMS_INVITE: return uri(Concat('/', EnumName(route), '/', routeId));
        default: return uri(EnumName(route));
    }
}

}
