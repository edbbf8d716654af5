/*
 * Defines the descriptors for the push opt-in cache and for the maze records it holds by text key.
 * Two of its maps are keyed by prompt type instead, one with counts and one with dates.
 */
#include "spare/records/push_opt_in.h"

#include "platform/foundation/api/enums/users.h"

namespace Kindrel {

RECORD(PushOptInMazeRecord, UsedForPushOptIn = 1, NumberOfExploredTiles = 2);
RECORD(PushOptInCacheModel, MazeRecordDictionary = 1, PopupShownDictionary = 2,
    FirstTimeTriggeredDictionary = 3, IsPopupDisabled = 4, IsFlowInProgress = 5,
    NumberOfCompletedTournaments = 6, NumberOfCompletedTreeClimb = 7, LastPlayedTreeClimbId = 8,
    LastPopupShownDateTime = 9, PlayedDudTowers = 10, DictionaryForPlayedTreeClimbSeasons = 11);

}
