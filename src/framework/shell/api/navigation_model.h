// A request to go somewhere, and what is told of the way.
#pragma once
#include "framework/mvvm/singleton_event.h"
#include "framework/shell/api/navigation_views.h"

namespace Harbix {

class NavigationModel : public Object {
public:
    NavigationRoute Route;
    NavigationViews View;
    // of a game, a player, a section, an address: as the view has it
    Text Id;
    bool ForceRaiseEventWhenIsNotTracked = false;  // a NavigationEvent also for a popup or a native action
    bool IsNativeDeepLink;                         // asked for from outside the program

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

// From where an offer was opened.
namespace NavigationToUpsell {
inline constexpr std::string_view NONE = "", ARENA = "arena", ARENA_RUSH = "rush", ARENA_RARADID = "raradid",
                                  ARENA_DAROREDI = "daroredi", ARENA_BOOSTS = "boost", PVP = "pvp",
                                  DUELS = "duels", HEADER = "header", EXERCISE_BUY_PROGRESS = "buy_progress",
                                  ADS = "ads", GAUNTLET = "gauntlet", ADVENTURES = "adventures",
                                  DAILY_PUZZLE = "daily_puzzle", SHOWDOWN = "showdown",
                                  MULTIPLAYER = "multiplayer", COLLECTIONS_REROLL = "collections_reroll";
}

// A navigation has been carried out. That to a game tells so before the board is entered.
struct NavigationEvent {
    NavigationRoute Route = NavigationRoute::NONE;
    NavigationViews View = NavigationViews::NONE;
    Text GameId;
    bool IsNativeDeepLink = false;
};

// Before and after a change between lobby and board has been begun.
struct BeforeSceneTransitionEvent : SingletonEvent<BeforeSceneTransitionEvent> {
    NavigationRoute Route = NavigationRoute::NONE;  // that is being entered
};
struct SceneTransitionEvent {};

struct SceneStateChangedEvent : SingletonEvent<SceneStateChangedEvent> {
    // who tells: LOBBY, or GAME for the board and the minigames
    NavigationRoute CurrentScene = NavigationRoute::NONE;
    SceneStates State = SceneStates::NONE;
};

// A panel of the lobby begins or ends its way in or out.
struct LobbyPanelNavigationEvent {
    enum class NavigationState : int32_t { NAVIGATION_STARTED = 0, NAVIGATION_COMPLETED = 1 };
    NavigationState State = NavigationState::NAVIGATION_STARTED;
    NavigationViews View = NavigationViews::NONE;
};

}
