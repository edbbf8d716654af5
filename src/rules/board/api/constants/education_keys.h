// What coaching calls its assessments, warnings and counts.
#pragma once
#include "platform/foundation/api/layers.h"

namespace Lexaro {

namespace Constants::Education {
inline constexpr std::string_view CoachingLevelIdMetadataKey = "education-coaching-level-id";
inline constexpr std::string_view EnabledFreebiesMetadataKey = "education-free-boosters-count";
}

namespace Constants::Education::MoveAssessmentKey {
inline constexpr std::string_view CommonBingo = "common-bingo";
inline constexpr std::string_view CommonWord = "common-word";
inline constexpr std::string_view UncommonWord = "uncommon-word";
inline constexpr std::string_view TwoLetter = "two-letter";
inline constexpr std::string_view Hook = "hook";
inline constexpr std::string_view Parallel = "parallel";
inline constexpr std::string_view ScoringSpot = "scoring-spot";
inline constexpr std::string_view ParallelHook = "parallel-hook";
inline constexpr std::string_view MoveWithoutUsingBlankTiles = "better-move-without-using-blank-available";
inline constexpr std::string_view MoveWithoutSTiles = "better-move-without-using-s-available";
inline constexpr std::string_view GenericGoodRackLeave = "generic-good-rack-leave";
inline constexpr std::string_view PassTurn = "turn-pass";
inline constexpr std::string_view SwapTiles = "swap-tiles";
inline constexpr std::array All{CommonBingo, CommonWord, UncommonWord, Hook, Parallel, ScoringSpot, ParallelHook, MoveWithoutUsingBlankTiles,
    MoveWithoutSTiles, GenericGoodRackLeave, PassTurn, SwapTiles, TwoLetter};
}

namespace Constants::Education::MoveWarningsKey {
inline constexpr std::string_view DangerousHook = "move-open-to-dangerous-hook";
inline constexpr std::string_view DangerousHookOnTW = "move-open-to-dangerous-hook-tw";
inline constexpr std::string_view DangerousHookOnTL = "move-open-to-dangerous-hook-tl";
inline constexpr std::string_view VowelExposedToPremium = "move-exposes-vowel-to-premium";
inline constexpr std::string_view ExposesTripleWordMultiplier = "move-exposes-triple-word-multiplier";
inline constexpr std::string_view SuggestedMovesAsWarnings = "suggested-moves-as-warnings";
inline constexpr std::string_view TileWithoutComplementary = "tile-without-complementary";
inline constexpr std::string_view TooManyOfSameTile = "too-many-of-same-tile-in-rack-leave";
inline constexpr std::string_view NoConsonants = "no-consonants-in-rack-leave";
inline constexpr std::string_view NoVowels = "no-vowels-in-rack-leave";
inline constexpr std::string_view QWhithoutU = "q-without-u";
}

namespace Constants::Education::StatisticKeys {
inline constexpr std::string_view AverageMoveScore = "average-move-score";
inline constexpr std::string_view BestMoveScore = "best-move-score";
inline constexpr std::string_view Bingos = "bingo-count";
inline constexpr std::string_view Hooks = "hook-count";
inline constexpr std::string_view PraiseCount = "praise-count";
inline constexpr std::string_view MistakeCount = "mistake-count";
inline constexpr std::string_view PraiseStreak = "praise-streak";
}

}
