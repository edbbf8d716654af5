// Settings of matches.
#pragma once
#include "platform/foundation/api/setting.h"

namespace Lexaro::Settings {

inline const Setting<double> BoardPace{"board-pace", 1.0};
inline const Setting<bool> EnableConnectivityActionsSystem{"enable-connectivity-actions-system", true};
inline const Setting<int> GamePollingDelay{"game-polling-delay-{humans|bots|duels|sync-self}-v2"};  // ms
// By the number of turns of a gauntlet round: with how many turns left the player gets a message.
inline const Setting<OrderedMap<int, std::vector<int>>> GauntletShowTurnMessage{"gauntlet-show-turn-message"};
// true: the player gets stars and quest prizes only at the end of a match, so that they don't interrupt it.
// false: after each word.
inline const Setting<bool> MatchPrizesAtItsEnd{"match-prizes-at-its-end"};
inline const Setting<int> ModernBoardIdleTime{"modern-board-idle-time", 15};
inline const Setting<bool> ShowBoostersCelebration{"show-boosters-celebration", true};

}
