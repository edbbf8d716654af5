#pragma once
#include "framework/shell/api/triggers.h"

namespace Lexaro::Triggers {

inline const Trigger EnterAnyNavigation{"ENTER_ANY_NAVIGATION"};

// ---- The lobby ----

inline const Trigger EnterHomeLobby{"ENTER_HOME_LOBBY"};  // each time
inline const Trigger EnterLobby{"ENTER_LOBBY"};           // the first time since the start
inline const Trigger ReturnToLobby{"RETURN_TO_LOBBY"};    // all other times
inline const Trigger EnterLobbyPopupShow{"ENTER_LOBBY_POPUP_SHOW"};
inline const Trigger OnAppResumeHomeLobby{"ON_APP_RESUME_HOME_LOBBY"};
inline const Trigger QuestOneAway{"QUEST_ONE_AWAY"};  // and a quest lacks one step
inline const Trigger MultiplayerEnterHomeLobbyReplayDyncon{"MULTIPLAYER_ENTER_HOME_LOBBY_REPLAY_DYNCON"};
inline const Trigger EnterShopLobby{"ENTER_SHOP_LOBBY"};

// Places for promotions: the call-outs at its edges, the banner above its tabs.
inline const Trigger EventAlertSpotLeft{"EVENT_ALERT_SPOT_LEFT"},
    EventAlertSpotRight{"EVENT_ALERT_SPOT_RIGHT"};
inline const Trigger HomeLobby2BottomBarNotification{"HOME_LOBBY2_BOTTOM_BAR_NOTIFICATION"};

// ---- A new game ----

inline const Trigger EnterStartNewGameSearch{"ENTER_START_NEW_GAME_SEARCH"};
inline const Trigger EnterMatchStartPopup{"ENTER_MATCH_START_POPUP"};

}
