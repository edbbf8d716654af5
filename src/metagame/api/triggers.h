#pragma once
#include "framework/shell/api/triggers.h"

namespace Lexaro::Triggers {

inline const Trigger SystemShowImmediately{"SYSTEM_SHOW_IMMEDIATELY"};  // as soon as the client has new rules

// A tap on what is still locked.
inline const Trigger ClickLockedAdventures{"CLICK_LOCKED_ADVENTURES"},
    ClickLockedArenas{"CLICK_LOCKED_ARENAS"};
inline const Trigger ClickLockedDailyLoot{"CLICK_LOCKED_DAILYLOOT"},
    ClickLockedDailyPuzzle{"CLICK_LOCKED_DAILY_PUZZLE"};
inline const Trigger ClickLockedDuels{"CLICK_LOCKED_DUELS"}, ClickLockedExercises{"CLICK_LOCKED_EXERCISES"};
inline const Trigger ClickLockedGameRooms{"CLICK_LOCKED_GAMEROOMS"},
    ClickLockedGauntlet{"CLICK_LOCKED_GAUNTLET"};
inline const Trigger ClickLockedMeta{"CLICK_LOCKED_META"}, ClickLockedProfile{"CLICK_LOCKED_PROFILE"};
inline const Trigger ClickLockedShowdown{"CLICK_LOCKED_SHOWDOWN"}, ClickLockedStore{"CLICK_LOCKED_STORE"};
inline const Trigger EnterExerciseUnlocked{"ENTER_EXERCISE_UNLOCKED"};

inline const Trigger LevelUpPostRewards{"LEVEL_UP_POST_REWARDS"};  // a level's prizes have been collected
inline const Trigger EnterChest{"ENTER_CHEST"}, ExitChest{"EXIT_CHEST"};
inline const Trigger EnterDailyChestPopup{"ENTER_DAILY_CHEST_POPUP"},
    EnterLockedDailyChestPopup{"ENTER_LOCKED_DAILY_CHEST_POPUP_"};
inline const Trigger EnterCharms{"ENTER_CHARMS"};
inline const Trigger EnterBoardLobby{"ENTER_BOARD_LOBBY"};  // tiles and boards
inline const Trigger EventFeaturedMeta{"EVENT_FEATURED_META"};  // a place for promotions there

// While the rating is being introduced.
inline const Trigger ClickScoreLexaroBar{"CLICK_SCORE_LEXARO_BAR"},
    ClickScoreShowDetails{"CLICK_SCORE_SHOW_DETAILS"};

}
