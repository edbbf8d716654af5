// Settings of a match.
#pragma once
#include "platform/foundation/api/setting.h"

namespace Lexaro::Settings {

inline const Setting<double> BoardPace{"board-pace", 1.0};
inline const Setting<bool> EnableConnectivityActionsSystem{"enable-connectivity-actions-system", true};
// milliseconds: humans, bots, duels, sync-self
inline const Setting<int> GamePollingDelay{"game-polling-delay-{}-v2"};
// at how many turns left, by the number of turns
inline const Setting<OrderedMap<int, std::vector<int>>> GauntletShowTurnMessage{"gauntlet-show-turn-message"};
// Stars and quests come with the end of a match, so that nothing interrupts it; else with each word.
inline const Setting<bool> MatchPrizesAtItsEnd{"match-prizes-at-its-end"};
inline const Setting<int> ModernBoardIdleTime{"modern-board-idle-time", 15};
inline const Setting<bool> ShowBoostersCelebration{"show-boosters-celebration", true};

}
