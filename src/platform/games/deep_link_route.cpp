/*
 * Splits a link once, in the constructor, into a queue of path arguments and a map of query
 * parameters; readers then take the arguments in order with GetNextParam.
 */
#include "platform/games/api/deep_link_route.h"

#include "base/strings.h"

namespace Lexaro {

DeepLinkRoute::DeepLinkRoute(const Text& route, bool isNative)
    : FullRoute(route), IsNativeDeeplink(isNative) {
    static constexpr std::string_view schemeEnd = "://";
    std::string_view path = route;
    if (size_t scheme = path.find(schemeEnd); scheme != path.npos) {
        path.remove_prefix(scheme + schemeEnd.size());
    }
    if (size_t query = path.find('?'); query != path.npos) {
        for (auto& item : Split(path.substr(query + 1), "&")) {
            size_t sign = item.View().find('=');
            if (sign != std::string_view::npos) {
                _queryParams.Set(item.View().substr(0, sign), item.View().substr(sign + 1));
            }
        }
        // The query is cut off before the path is split, so a slash in a parameter's value doesn't
        // become an argument.
        path = path.substr(0, query);
    }
    for (auto& part : Split(path, "/", /*skipEmpty=*/true)) _arguments.push_back(part);
    // Peeking leaves the place in the queue, so the first GetNextParam returns it again.
    auto place = ParseEnum<::Lexaro::TopLevelRoute>(PeekArgument(), /*ignoreCase=*/true);
    TopLevelRoute = place.value_or(TopLevelRoute);
}

Text DeepLinkRoute::GetNextParam() {
    Text next = PeekArgument();
    if (IsProcessing()) _arguments.pop_front();
    return next;
}

}
