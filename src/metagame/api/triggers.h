// The triggers that the metagame fires.
#pragma once
#include "framework/shell/api/triggers.h"

namespace Lexaro::Triggers {

inline const Trigger SystemShowImmediately{"SYSTEM_SHOW_IMMEDIATELY"};  // the client has received new rules

// The player has tapped a feature that is still locked.
inline const Trigger ClickLockedAdventures{"CLICK_LOCKED_ADVENTURES"};
inline const Trigger ClickLockedArenas{"CLICK_LOCKED_ARENAS"};
inline const Trigger ClickLockedDailyLoot{"CLICK_LOCKED_DAILYLOOT"};
inline const Trigger ClickLockedDailyPuzzle{"CLICK_LOCKED_DAILY_PUZZLE"};
inline const Trigger ClickLockedDuels{"CLICK_LOCKED_DUELS"};
inline const Trigger ClickLockedExercises{"CLICK_LOCKED_EXERCISES"};
inline const Trigger ClickLockedGameRooms{"CLICK_LOCKED_GAMEROOMS"};
inline const Trigger ClickLockedGauntlet{"CLICK_LOCKED_GAUNTLET"};
inline const Trigger ClickLockedMeta{"CLICK_LOCKED_META"};
inline const Trigger ClickLockedProfile{"CLICK_LOCKED_PROFILE"};
inline const Trigger ClickLockedShowdown{"CLICK_LOCKED_SHOWDOWN"};
inline const Trigger ClickLockedStore{"CLICK_LOCKED_STORE"};
inline const Trigger EnterExerciseUnlocked{"ENTER_EXERCISE_UNLOCKED"};

inline const Trigger LevelUpPostRewards{"LEVEL_UP_POST_REWARDS"};  // after the prizes for a new level
inline const Trigger EnterChest{"ENTER_CHEST"};
inline const Trigger ExitChest{"EXIT_CHEST"};
inline const Trigger EnterDailyChestPopup{"ENTER_DAILY_CHEST_POPUP"};
inline const Trigger EnterLockedDailyChestPopup{"ENTER_LOCKED_DAILY_CHEST_POPUP_"};
inline const Trigger EnterCharms{"ENTER_CHARMS"};
inline const Trigger EnterBoardLobby{"ENTER_BOARD_LOBBY"};  // the lobby's page with the tiles
inline const Trigger EventFeaturedMeta{"EVENT_FEATURED_META"};  // a place for promotions on that page

// The player has tapped something while the rating is being introduced.
inline const Trigger ClickScoreLexaroBar{"CLICK_SCORE_LEXARO_BAR"};
inline const Trigger ClickScoreShowDetails{"CLICK_SCORE_SHOW_DETAILS"};

}
