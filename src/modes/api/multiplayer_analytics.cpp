#include "modes/api/multiplayer_analytics.h"

#include "framework/shell/api/navigation_service.h"
#include "sdk/analytics/api/analytics_module.h"

namespace Lexaro::MultiplayerAnalytics {

namespace {

constexpr const char* LobbyHome = "LOBBY_HOME";
constexpr const char* BoardGame = "board_game";
constexpr const char* Entry = "entry_multiplayer";
constexpr const char* Start = "multiplayer_start_game";

struct Screen {
    Text name, category, subcategory = {};

    void Load(From from, const Text& flow, int order, const Text& object = "screen") {
        Track(from, UIInteractionType::Load, object, flow, order);
    }
    void Tap(From from, const Text& object, const Text& flow, int order = 1) {
        Track(from, UIInteractionType::Tap, object, flow, order);
    }
    void Track(From from, const Text& interaction, const Text& object, const Text& flow, int order) {
        AnalyticsModule().Publish(UIAnalyticsModel{.ScreenId = name,
            .ScreenName = name,
            .ScreenType = UIScreenType::Screen,
            .ScreenCategory = category,
            .ScreenSubcategory = subcategory,
            .InteractionType = interaction,
            .InteractionObject = object,
            .PreviousScreenName = from.Name,
            .PreviousScreenCategory = from.Category,
            .InteractionObjectCategory = UIInteractionObjectCategory::Display,
            .FlowName = flow,
            .FlowOrder = order});
    }
};

ScreenNameAndCategory Home() {
    return {LobbyHome, "home"};
}
Screen Lobby() {
    return {"lobby_multiplayer", "multiplayer", "lobby"};
}
Screen Proposal() {
    return {"start_game_popup", "multiplayer", "visibility"};
}

}

ScreenNameAndCategory GetScreenNameAndCategory(const Text& navigationPath) {
    constexpr struct {
        const char *path, *name, *category;
    } screens[] = {
        {"LOBBY/LOBBY_HOME/", LobbyHome, "home"},
        {"GAME/GAME_LEXARO/", BoardGame, "game"},
        {"LOBBY/LOBBY_STORE/", "LOBBY_STORE", "home"},
        {"LOBBY/LOBBY_EVENTS/", "LOBBY_EVENTS", "home"},
        {"LOBBY/LOBBY_ARENA/", "LOBBY_ARENA", "home"},
        {"LOBBY/LOBBY_GAME_ROOMS/", "LOBBY_GAME_ROOMS", "home"},
    };
    for (auto& screen : screens) {
        if (navigationPath.View().find(screen.path) != std::string_view::npos) {
            return {screen.name, screen.category};
        }
    }
    Log::Warn("Cannot get screen name from path");
    Log::Warn("Cannot get category name from screen name");
    return {"STRING NOT FOUND", "STRING NOT FOUND"};
}

ScreenNameAndCategory CurrentScreen() {
    return GetScreenNameAndCategory(Service<INavigationService>()->Current()->ToString());
}

void LobbyCardEntry() {
    Screen{LobbyHome, "main_lobby", "carousel_card"}.Tap(Home(), "start_multiplayer_card", Entry);
}

void EOTTEntry(From from) {
    const bool isAfterTurn = from.Name == BoardGame;
    Screen screen = isAfterTurn ? Screen{"end_of_turn_tray", "end_of_turn", "end_of_turn_tray"}
                                : Screen{LobbyHome, "main_lobby", "active_game_card"};
    screen.Tap(from, "start_multiplayer_card", Entry);
}

void BigBannerEntry(From from) {
    Screen{"play_with_friends", "friends", "multiplayer"}.Tap(from, "multiplayer_button", Entry);
}
void SmallBannerEntry(From from) {
    Screen{"play_with_friends", "friends", "more_ways"}.Tap(from, "multiplayer_button", Entry);
}
void StartGamePopup() {
    Proposal().Load(Home(), "entry_multiplayer_popup", 1);
}
void StartMatchStartGamesPopup(From from) {
    Proposal().Tap(from, "start_game_button", Start);
}

void PlayWithFriend(From from) {
    Lobby().Load(from, Entry, 2);
}
void StartMatchPlayWithFriend(From from) {
    Lobby().Tap(from, "start_game_button", Start);
}
void MatchMePlayWithFriend(From from) {
    Lobby().Tap(from, "matchme_button", Start);
}

void MatchScreenShow(From from, const Text& screenName) {
    Screen{screenName, "matchup", "game"}.Load(from, "matchup", 1);
}

void MatchScreenInteract(From from, const Text& interactionObject, const Text& screenName) {
    Screen{screenName, "matchup", "game"}.Tap(from, interactionObject, "matchup", 2);
}

void RematchMatchSummary(From from, bool won, const Text& category) {
    Screen{won ? "match_summary_won" : "match_summary_lost", category}.Tap(
        from, "rematch_game_button", "rematch_game");
}

void ResultScreenInteract(
    From from, const Text& screenName, const Text& interactionObject, const Text& category) {
    Screen{screenName, category}.Tap(from, interactionObject, "game_end");
}

void SharePopup(From from, const Text& category) {
    Screen{"share_match_summary", category, "share"}.Load(from, "game_end", 2, "popup");
}
void GameStatsScreen(From from, const Text& category) {
    Screen{"game_stats", category}.Load(from, "game_end", 2);
}

}
