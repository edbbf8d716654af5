// Moments in the lobby and before a new game that the server's rules and tutorials can react to.
#pragma once
#include "framework/shell/api/triggers.h"

namespace Lexaro::Triggers {

inline const Trigger EnterAnyNavigation{"ENTER_ANY_NAVIGATION"};

// ---- The lobby ----

inline const Trigger EnterHomeLobby{"ENTER_HOME_LOBBY"};  // at every arrival
inline const Trigger EnterLobby{"ENTER_LOBBY"};           // at the first arrival since the program's start
inline const Trigger ReturnToLobby{"RETURN_TO_LOBBY"};    // at every later arrival
inline const Trigger EnterLobbyPopupShow{"ENTER_LOBBY_POPUP_SHOW"};
inline const Trigger OnAppResumeHomeLobby{"ON_APP_RESUME_HOME_LOBBY"};
inline const Trigger QuestOneAway{"QUEST_ONE_AWAY"};  // at an arrival, if a quest lacks only one step
inline const Trigger MultiplayerEnterHomeLobbyReplayDyncon{"MULTIPLAYER_ENTER_HOME_LOBBY_REPLAY_DYNCON"};
inline const Trigger EnterShopLobby{"ENTER_SHOP_LOBBY"};

// Places for promotions in the home lobby: at its left and right edge, and above its tabs.
inline const Trigger EventAlertSpotLeft{"EVENT_ALERT_SPOT_LEFT"},
    EventAlertSpotRight{"EVENT_ALERT_SPOT_RIGHT"};
inline const Trigger HomeLobby2BottomBarNotification{"HOME_LOBBY2_BOTTOM_BAR_NOTIFICATION"};

// ---- A new game ----

inline const Trigger EnterStartNewGameSearch{"ENTER_START_NEW_GAME_SEARCH"};
inline const Trigger EnterMatchStartPopup{"ENTER_MATCH_START_POPUP"};

}
