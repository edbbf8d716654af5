// Records for adventures: how the player wins a level, and the request for new hearts.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"
#include "modes/api/enums/adventures.h"
#include "modes/api/enums/tree_climb.h"

namespace Lexaro {

struct AdventuresWinningConditions : Record {
    int MovementsCount = 0;
    int ScoreGoal = 0;
    bool FinishLine = false;
    bool CompleteAllConditions = false;
    bool RunDifficultyUnmodifiable = false;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct AdventuresLivesResetRequest : Record {
    Text TreeKey;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
