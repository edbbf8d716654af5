/*
 * Turns each step of a player into one UI event for the analytics module. A public function
 * chooses the screen, the object and the flow, and hands them to a short-lived Screen, whose
 * TrackLoad and TrackTap both end in Track, which publishes the event. Nothing is remembered
 * between calls, so the previous screen comes from the caller or is fixed to the home lobby. The
 * order numbers are fixed too: they give the place of a step in its flow, and don't count events.
 */
#include "modes/api/multiplayer_analytics.h"

#include "framework/shell/api/navigation_service.h"
#include "sdk/analytics/api/analytics_module.h"

namespace Lexaro::MultiplayerAnalytics {

namespace {

constexpr const char* LobbyHome = "LOBBY_HOME";
// GetScreenNameAndCategory returns this name for the board, and TrackGameListCard compares with
// it, so both have to use the same constant.
constexpr const char* BoardGame = "board_game";
constexpr const char* EntryFlow = "entry_multiplayer";
constexpr const char* StartFlow = "multiplayer_start_game";

// With only two initialisers, as for the match summary, the subcategory stays empty.
struct Screen {
    Text name, category, subcategory = {};

    void TrackLoad(PreviousScreen from, const Text& flow, int order, const Text& object = "screen") {
        Track(from, UIInteractionType::Load, object, flow, order);
    }
    void TrackTap(PreviousScreen from, const Text& object, const Text& flow, int order = 1) {
        Track(from, UIInteractionType::Tap, object, flow, order);
    }
    void Track(
        PreviousScreen from, const Text& interaction, const Text& object, const Text& flow, int order) {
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

ScreenNameAndCategory HomeScreen() {
    return {LobbyHome, "home"};
}
Screen LobbyScreen() {
    return {"lobby_multiplayer", "multiplayer", "lobby"};
}
Screen StartGameScreen() {
    return {"start_game_popup", "multiplayer", "visibility"};
}

}

// A path matches if it contains an entry of the table anywhere, and the first match in the table's
// order wins. The closing slash keeps LOBBY/LOBBY_STORE/ from matching a longer name that begins
// the same way.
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
    // An unknown path doesn't stop the tracking: callers get the same placeholder as name and
    // category, and send it like a real screen.
    Log::Warn("Cannot get screen name from path");
    Log::Warn("Cannot get category name from screen name");
    return {"STRING NOT FOUND", "STRING NOT FOUND"};
}

ScreenNameAndCategory CurrentScreen() {
    return GetScreenNameAndCategory(Service<INavigationService>()->Current()->ToString());
}

void TrackLobbyCard() {
    Screen{LobbyHome, "main_lobby", "carousel_card"}.TrackTap(
        HomeScreen(), "start_multiplayer_card", EntryFlow);
}

// Any previous screen other than the board, even the placeholder for an unknown path, is reported
// as the card in the home lobby.
void TrackGameListCard(PreviousScreen from) {
    const bool isAfterTurn = from.Name == BoardGame;
    Screen screen = isAfterTurn ? Screen{"end_of_turn_tray", "end_of_turn", "end_of_turn_tray"}
                                : Screen{LobbyHome, "main_lobby", "active_game_card"};
    screen.TrackTap(from, "start_multiplayer_card", EntryFlow);
}

void TrackBigBanner(PreviousScreen from) {
    Screen{"play_with_friends", "friends", "multiplayer"}.TrackTap(from, "multiplayer_button", EntryFlow);
}
void TrackSmallBanner(PreviousScreen from) {
    Screen{"play_with_friends", "friends", "more_ways"}.TrackTap(from, "multiplayer_button", EntryFlow);
}
// The previous screen is the home lobby, whatever the player has really come from.
void TrackStartGamePopup() {
    StartGameScreen().TrackLoad(HomeScreen(), "entry_multiplayer_popup", 1);
}
void TrackStartFromPopup(PreviousScreen from) {
    StartGameScreen().TrackTap(from, "start_game_button", StartFlow);
}

// This is step 2 of the entry flow, because the taps on the cards and banners are sent with the
// default order 1.
void TrackLobbyOpened(PreviousScreen from) {
    LobbyScreen().TrackLoad(from, EntryFlow, 2);
}
void TrackStartFromLobby(PreviousScreen from) {
    LobbyScreen().TrackTap(from, "start_game_button", StartFlow);
}
void TrackMatchMeFromLobby(PreviousScreen from) {
    LobbyScreen().TrackTap(from, "matchme_button", StartFlow);
}

void TrackVersusScreen(PreviousScreen from, const Text& screenName) {
    Screen{screenName, "matchup", "game"}.TrackLoad(from, "matchup", 1);
}

void TrackVersusScreenTap(PreviousScreen from, const Text& interactionObject, const Text& screenName) {
    Screen{screenName, "matchup", "game"}.TrackTap(from, interactionObject, "matchup", 2);
}

void TrackRematch(PreviousScreen from, bool won, const Text& category) {
    Screen{won ? "match_summary_won" : "match_summary_lost", category}.TrackTap(
        from, "rematch_game_button", "rematch_game");
}

void TrackSummaryTap(
    PreviousScreen from, const Text& screenName, const Text& interactionObject, const Text& category) {
    Screen{screenName, category}.TrackTap(from, interactionObject, "game_end");
}

// Step 2 of the flow game_end, in which TrackSummaryTap sends step 1. The object is a popup here
// instead of the default screen.
void TrackSharePopup(PreviousScreen from, const Text& category) {
    Screen{"share_match_summary", category, "share"}.TrackLoad(from, "game_end", 2, "popup");
}
void TrackGameStats(PreviousScreen from, const Text& category) {
    Screen{"game_stats", category}.TrackLoad(from, "game_end", 2);
}

}
