#pragma once
#include "framework/shell/api/triggers.h"

namespace Lexaro::Triggers {

// ---- Arenas ----

inline const Trigger EnterGameTypeLobby{"ENTER_GAME_TYPE_LOBBY"};     // the list of all
inline const Trigger EnterAnyArenaLobby{"ENTER_ANY_ARENA_LOBBY"};     // one of them; then also by its game
inline const Trigger EnterRushLobby{"ENTER_RUSH_LOBBY"}, ClickInfoRushLobby{"CLICK_INFO_RUSH_LOBBY"};
inline const Trigger EnterRaradidLobby{"ENTER_RARADID_LOBBY"},
    ClickInfoRaradidLobby{"CLICK_INFO_RARADID_LOBBY"};
inline const Trigger EnterWordFindLobby{"ENTER_WORD_FIND_LOBBY"},
    ClickInfoVadiriveLobby{"CLICK_INFO_VADIRIVE_LOBBY"};
// a round of the small games begins
inline const Trigger EnterRaradid{"ENTER_RARADID"}, EnterVadirive{"ENTER_VADIRIVE"};

// ---- Other modes ----

inline const Trigger EnterDuelsLobby{"ENTER_DUELS_LOBBY"}, ClickInfoDuels{"CLICK_INFO_DUELS"};
inline const Trigger ShowdownLobbyFtue{"SHOWDOWN_LOBBY_FTUE"}, EnterShowdownLobby{"ENTER_SHOWDOWN_LOBBY"};
inline const Trigger EnterAdventuresLobby{"ENTER_ADVENTURES_LOBBY"},
    ClickAdventuresPlay{"CLICK_ADVENTURES_PLAY"};
inline const Trigger MultiplayerLobbyFtueReplay{"MULTIPLAYER_LOBBY_FTUE_REPLAY"};
// its card is there
inline const Trigger MultiplayerEnterHomeLobbyReplay{"MULTIPLAYER_ENTER_HOME_LOBBY_REPLAY"};
inline const Trigger ClickBlitzBoardBack{"CLICK_BLITZ_BOARD_BACK"};
inline const Trigger EnterOvertime{"ENTER_OVERTIME"};
inline const Trigger ClickInfoLeagues{"CLICK_INFO_LEAGUES"};  // and none is running
inline const Trigger FtueGameRoomsTournaments{"FTUE_GAMEROOMS_TOURNAMENTS_ONBOARDING_POPUP"};

// ---- The lobby's cards ----

inline const Trigger EventPromoLobbyCarousel{"EVENT_PROMO_LOBBY_CAROUSEL"};  // a place for promotions
inline const Trigger HintAdventuresCard{"HINT_ADVENTURES_CARD"}, HintPuzzlePathCard{"HINT_PUZZLE_PATH_CARD"};
inline const Trigger HintDuelsCard{"HINT_DUELS_CARD"}, HintShowdownCard{"HINT_SHOWDOWN_CARD"};

}
