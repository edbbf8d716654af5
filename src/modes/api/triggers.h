// The triggers that arenas and other modes fire.
#pragma once
#include "framework/shell/api/triggers.h"

namespace Lexaro::Triggers {

// ---- Arenas ----

inline const Trigger EnterGameTypeLobby{"ENTER_GAME_TYPE_LOBBY"};  // the list of arenas
inline const Trigger EnterAnyArenaLobby{"ENTER_ANY_ARENA_LOBBY"};  // a room, whatever its game
inline const Trigger EnterRushLobby{"ENTER_RUSH_LOBBY"};
inline const Trigger ClickInfoRushLobby{"CLICK_INFO_RUSH_LOBBY"};
inline const Trigger EnterRaradidLobby{"ENTER_RARADID_LOBBY"};
inline const Trigger ClickInfoRaradidLobby{"CLICK_INFO_RARADID_LOBBY"};
inline const Trigger EnterWordFindLobby{"ENTER_WORD_FIND_LOBBY"};
inline const Trigger ClickInfoVadiriveLobby{"CLICK_INFO_VADIRIVE_LOBBY"};
// A round of a minigame has begun.
inline const Trigger EnterRaradid{"ENTER_RARADID"};
inline const Trigger EnterVadirive{"ENTER_VADIRIVE"};

// ---- Other modes ----

inline const Trigger EnterDuelsLobby{"ENTER_DUELS_LOBBY"};
inline const Trigger ClickInfoDuels{"CLICK_INFO_DUELS"};
inline const Trigger ShowdownLobbyFtue{"SHOWDOWN_LOBBY_FTUE"};
inline const Trigger EnterShowdownLobby{"ENTER_SHOWDOWN_LOBBY"};
inline const Trigger EnterAdventuresLobby{"ENTER_ADVENTURES_LOBBY"};
inline const Trigger ClickAdventuresPlay{"CLICK_ADVENTURES_PLAY"};
inline const Trigger MultiplayerLobbyFtueReplay{"MULTIPLAYER_LOBBY_FTUE_REPLAY"};
// The multiplayer card has appeared in the home lobby's carousel.
inline const Trigger MultiplayerEnterHomeLobbyReplay{"MULTIPLAYER_ENTER_HOME_LOBBY_REPLAY"};
inline const Trigger ClickBlitzBoardBack{"CLICK_BLITZ_BOARD_BACK"};
inline const Trigger EnterOvertime{"ENTER_OVERTIME"};
inline const Trigger ClickInfoLeagues{"CLICK_INFO_LEAGUES"};  // the league can't be opened now
inline const Trigger FtueGameRoomsTournaments{"FTUE_GAMEROOMS_TOURNAMENTS_ONBOARDING_POPUP"};

// ---- Cards in the lobby ----

inline const Trigger EventPromoLobbyCarousel{"EVENT_PROMO_LOBBY_CAROUSEL"};  // a place for promotions
// The hints on the tiles of the events lobby.
inline const Trigger HintAdventuresCard{"HINT_ADVENTURES_CARD"};
inline const Trigger HintPuzzlePathCard{"HINT_PUZZLE_PATH_CARD"};
inline const Trigger HintDuelsCard{"HINT_DUELS_CARD"};
inline const Trigger HintShowdownCard{"HINT_SHOWDOWN_CARD"};

}
