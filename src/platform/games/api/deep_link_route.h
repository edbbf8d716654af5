// A link to a place in the client, with arguments: "lexaroqz://GAME/123/CHAT?ref=push".
#pragma once
#include "app/lobby/api/enums/lobby.h"
#include "base/numbers.h"
#include "base/ordered_map.h"

namespace Lexaro {

class DeepLinkRoute {
public:
    explicit DeepLinkRoute(const Text& route, bool isNative = false);

    const Text FullRoute;
    const bool IsNativeDeeplink;  // whether the link comes from outside the program
    ::Lexaro::TopLevelRoute TopLevelRoute = ::Lexaro::TopLevelRoute::UNKNOWN;

    Text GetNamedParam(const Text& key) const { return _queryParams.Get(key); }

    // The arguments are the parts of the path, and the first one is the name of the route. The code that
    // follows the link takes the arguments that it needs.
    bool IsProcessing() const { return !_arguments.empty(); }
    void ClearArgumentQueue() { _arguments.clear(); }
    Text GetNextParam();  // removes the argument; absent if there is none left
    Text PeekArgument(size_t index = 0) const {
        return index < _arguments.size() ? _arguments[index] : Text();
    }
    Text LastArgument() const { return IsProcessing() ? _arguments.back() : Text(); }
    void AddArgument(Text argument) { _arguments.push_back(std::move(argument)); }
    // Returns the argument as a number, or as the member of an enumeration with this name or number. Returns
    // `fallback` if it is neither.
    template <class T>
    T GetNextParamOrDefault(T fallback) {
        return ArgumentAs(GetNextParam(), fallback);
    }
    template <class T>
    T PeekNextParamOrDefault(T fallback, size_t index = 0) const {
        return ArgumentAs(PeekArgument(index), fallback);
    }

private:
    template <class T>
    static T ArgumentAs(const Text& argument, T fallback) {
        if constexpr (NamedEnum<T>) {
            if (auto named = ParseEnum<T>(argument, /*ignoreCase=*/true)) return *named;
            auto number = ParseNumber<int>(argument);
            return number ? T(*number) : fallback;
        } else {
            return ParseNumber<T>(argument).value_or(fallback);
        }
    }

    std::deque<Text> _arguments;
    OrderedMap<Text, Text> _queryParams;
};

}
