// How the lobby's buttons, tabs and trays report what the player sees and taps.
#pragma once
#include "base/text.h"
#include "platform/foundation/api/layers.h"

namespace Lexaro::HomeLobbyAnalyticsCommands {

// Being inline, each constant has a single definition shared by all files that include this
// header.
inline constexpr std::string_view FLOW_NAME = "home_lobby_interaction", FLOW_NAME_V2 = "home_lobby_2",
                                  FLOW_NAME_V2_INTERACTION = "home_lobby_2_interaction";
// CENTRAL and CENTER are different texts, so swapping one for the other changes the section that
// is reported. The text of EOTT_GAMES_TRAY doesn't follow its name either.
inline constexpr std::string_view HEADER = "header", CENTRAL = "central", CENTER = "center",
                                  FOOTER = "footer", ACTIVE_GAMES_TRAY = "active_games_tray",
                                  EOTT_GAMES_TRAY = "end_of_turn_tray";
inline constexpr std::string_view USER_PROFILE_BUTTON = "user_profile_button",
                                  USER_PROFILE_LEVEL_BUTTON = "user_profile_level_button",
                                  STORE_GEMS_BUTTON = "store_gems_button",
                                  PLAY_WITH_FRIENDS_BUTTON = "play_with_friends_button",
                                  INBOX_BUTTON = "inbox_button",
                                  START_GAME_MODE_SELECTION_BUTTON = "start_game_mode_selection_button",
                                  SOCIAL_LEADERBOARD_BUTTON = "social_leaderboard_button",
                                  NEW_GAME_BUTTON = "new_game_button";
inline constexpr std::string_view STORE_TAB = "store_tab", EVENTS_TAB = "events_tab", HOME_TAB = "home_tab",
                                  ARENA_TAB = "arena_tab";

void OnLobbyLoaded();
// A caller that gives flowOrder has to give hasPip too, since the defaults apply from the right.
void OnButtonInteraction(
    const Text& interactionObject, const Text& screenSection, bool hasPip = false, int flowOrder = 1);
// Takes no arguments, so it can be bound directly as an Action<>, as the new game popup does with
// _onSelectMode.
void OnModeButton();  // the button that opens the choice between regular and express games
// Unlike OnButtonInteraction, this one makes the caller name the flow, and the position has no
// default.
void OnActiveGameTrayInteraction(const Text& interactionObject, const Text& section, int positionIndex,
    const Text& flowName, int flowOrder = 1);

}
