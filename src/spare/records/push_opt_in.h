// Records with which a client remembers when it has asked the player to allow push notifications. This game
// doesn't use them.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"
#include "platform/foundation/api/enums/users.h"

namespace Kindrel {

struct PushOptInMazeRecord : Record {
    bool UsedForPushOptIn = false;
    int NumberOfExploredTiles = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct PushOptInCacheModel : Record {
    OrderedMap<Text, Ref<PushOptInMazeRecord>> MazeRecordDictionary;
    OrderedMap<PushOptInPromptType, int> PopupShownDictionary;
    OrderedMap<PushOptInPromptType, DateTime> FirstTimeTriggeredDictionary;
    bool IsPopupDisabled = false;
    bool IsFlowInProgress = false;
    int NumberOfCompletedTournaments = 0;
    int NumberOfCompletedTreeClimb = 0;
    Text LastPlayedTreeClimbId;
    DateTime LastPopupShownDateTime;
    std::vector<Text> PlayedDudTowers;
    OrderedMap<Text, bool> DictionaryForPlayedTreeClimbSeasons;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
