// A request to take the player to another place, and the events of navigation.
#pragma once
#include "framework/mvvm/singleton_event.h"
#include "framework/shell/api/navigation_views.h"

namespace Harbix {

class NavigationModel : public Object {
public:
    NavigationRoute Route;
    NavigationViews View;
    // What the id stands for depends on the view: a game, a player, a section or an address.
    Text Id;
    bool ForceRaiseEventWhenIsNotTracked = false;  // raises a NavigationEvent for any kind of view
    bool IsNativeDeepLink;  // the request comes from outside the program

    explicit NavigationModel(NavigationViews view, Text id = nullptr, bool isNativeDeepLink = false)
        : Route(GetRoute(view)), View(view), Id(std::move(id)), IsNativeDeepLink(isNativeDeepLink) {}

    static constexpr NavigationRoute GetRoute(NavigationViews view) {
        if (view < NavigationViews::LOBBY_MAX) return NavigationRoute::LOBBY;
        if (view < NavigationViews::GAME_MAX) return NavigationRoute::GAME;
        if (view < NavigationViews::POPUP_MAX) return NavigationRoute::POPUP;
        return view < NavigationViews::NATIVE_MAX ? NavigationRoute::NATIVE : NavigationRoute::NONE;
    }
    Text GameId() const { return Route == NavigationRoute::GAME ? Id : nullptr; }

    bool Equals(const NavigationModel& other) const {
        return Route == other.Route && View == other.View && Id == other.Id;
    }
    std::string ToStringWithoutId() const { return Concat(EnumName(Route), '/', EnumName(View)); }
    std::string ToString() const { return Concat(ToStringWithoutId(), '/', Id); }
};

namespace NavigationConstantsIDS {
inline constexpr std::string_view ARENA_LEXARO = "lexaro", ARENA_RARADID = "raradid",
                                  ARENA_DAROREDI = "daroredi", DAILY_TOURNAMENT = "dailytournament",
                                  STORE_COINS = "Coins", STORE_GEMS = "Gems", STORE_TICKETS = "Tickets";
}

// The places from which an offer can be opened.
namespace NavigationToUpsell {
inline constexpr std::string_view NONE = "", ARENA = "arena", ARENA_RUSH = "rush", ARENA_RARADID = "raradid",
                                  ARENA_DAROREDI = "daroredi", ARENA_BOOSTS = "boost", PVP = "pvp",
                                  DUELS = "duels", HEADER = "header", EXERCISE_BUY_PROGRESS = "buy_progress",
                                  ADS = "ads", GAUNTLET = "gauntlet", ADVENTURES = "adventures",
                                  DAILY_PUZZLE = "daily_puzzle", SHOWDOWN = "showdown",
                                  MULTIPLAYER = "multiplayer", COLLECTIONS_REROLL = "collections_reroll";
}

// Raised when a request to navigate has been carried out.
// For a game, it is raised before the board is entered.
struct NavigationEvent {
    NavigationRoute Route = NavigationRoute::NONE;
    NavigationViews View = NavigationViews::NONE;
    Text GameId;
    bool IsNativeDeepLink = false;
};

// Raised when the player moves between the lobby and the board: first BeforeSceneTransitionEvent and then,
// once the change has begun, SceneTransitionEvent.
struct BeforeSceneTransitionEvent : SingletonEvent<BeforeSceneTransitionEvent> {
    NavigationRoute Route = NavigationRoute::NONE;  // the one that the player is going to
};
struct SceneTransitionEvent {};

struct SceneStateChangedEvent : SingletonEvent<SceneStateChangedEvent> {
    // The scene whose state has changed: LOBBY, or GAME for the board and the minigames.
    NavigationRoute CurrentScene = NavigationRoute::NONE;
    SceneStates State = SceneStates::NONE;
};

// Raised when a panel of the lobby begins to move in or out, and when it has finished.
struct LobbyPanelNavigationEvent {
    enum class NavigationState : int32_t { NAVIGATION_STARTED = 0, NAVIGATION_COMPLETED = 1 };
    NavigationState State = NavigationState::NAVIGATION_STARTED;
    NavigationViews View = NavigationViews::NONE;
};

}
