// The triggers that matches fire.
#pragma once
#include "framework/shell/api/triggers.h"

namespace Lexaro::Triggers {

inline const Trigger EnterGameBoard{"ENTER_GAME_BOARD"};
inline const Trigger EnterHamburgerMenu{"ENTER_HAMBURGER_MENU"};
inline const Trigger EnterBlankTileSelect{"ENTER_BLANK_TILE_SELECT"};
inline const Trigger ClickBoardPassTurn{"CLICK_BOARD_PASS_TURN"},
    ClickBoardForfeitGame{"CLICK_BOARD_FORFEIT_GAME"};
inline const Trigger ClickBoardWordPowerMeterOn{"CLICK_BOARD_WORD_POWER_METER_ON"};
inline const Trigger EducationUndoPressed{"EDUCATION_UNDO_PRESSED"};

// Fired by the button "how to play" of each mode. The button is hidden if the trigger has no content.
inline const Trigger ClickBoardInfoClassic{"CLICK_BOARD_INFO_CLASSIC"},
    ClickBoardInfoModern{"CLICK_BOARD_INFO_MODERN"};
inline const Trigger ClickBoardInfoSitNGo{"CLICK_BOARD_INFO_SIT_N_GO"},
    ClickBoardInfoExpress{"CLICK_BOARD_INFO_EXPRESS"};
inline const Trigger ClickBoardInfoAdventures{"CLICK_BOARD_INFO_ADVENTURES"},
    ClickBoardInfoBlitz{"CLICK_BOARD_INFO_BLITZ"};
inline const Trigger ClickInfoLexaroBoosts{"CLICK_INFO_LEXARO_BOOSTS"};

// ---- After a turn ----

inline const Trigger LexaroPvpCheckTrigger{"LEXARO_PVP_CHECKTRIGGER"},
    LexaroTournamentCheckTrigger{"LEXARO_TOURNAMENT_CHECKTRIGGER"};
inline const Trigger BoardEndOfTurnTrayTrigger{"BOARD_END_OF_TURN_TRAY_TRIGGER"};
inline const Trigger BoardEndOfTurnFavoriteOpportunity{"BOARD_END_OF_TURN_FAVORITE_OPPORTUNITY"};

// ---- A boost could help the player. It is free, or costs an advert or gems. ----

inline const Trigger HintTileSwapFree{"HINT_BOOST_LEXARO_TILESWAP_FREE"},
    HintTileSwapVideo{"HINT_BOOST_LEXARO_TILESWAP_RV"}, HintTileSwapGems{"HINT_BOOST_LEXARO_TILESWAP_GEMS"};
inline const Trigger HintQuickWordFree{"HINT_BOOST_LEXARO_QUICKWORD_FREE"},
    HintQuickWordVideo{"HINT_BOOST_LEXARO_QUICKWORD_RV"},
    HintQuickWordGems{"HINT_BOOST_LEXARO_QUICKWORD_GEMS"};
inline const Trigger HintWordRadarFree{"HINT_BOOST_LEXARO_WORDRADAR_FREE"},
    HintWordRadarVideo{"HINT_BOOST_LEXARO_WORDRADAR_RV"},
    HintWordRadarGems{"HINT_BOOST_LEXARO_WORDRADAR_GEMS"};
inline const Trigger HintVadiRiveer{"HINT_BOOST_VADIRIVEER"},
    HintBlankTile{"HINT_BOOST_BLANKTILE"};  // in adventures
inline const Trigger HintCoachsQuickWord{"HINT_BOOST_LEXARO_EDUCATION_QUICKWORD"},
    HintCoachsWordSpy{"HINT_BOOST_LEXARO_EDUCATION_WORDSPY"};

}
