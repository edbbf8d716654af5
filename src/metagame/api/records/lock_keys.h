// The names of the metagame objects that lock features until the player reaches a level.
#pragma once
#include "base/strings.h"
#include "base/unicode.h"
#include "metagame/api/enums/feature_locks.h"

namespace Lexaro {

// Returns "Lock.DailyPuzzle" for DAILY_PUZZLE.
inline Text LockKeyOf(FeatureLocks feature) {
    Text key = "Lock.";
    for (auto& word : Split(EnumName(feature), "_")) key += word.Str()[0] + ToLower(word.View().substr(1));
    return key;
}

}
