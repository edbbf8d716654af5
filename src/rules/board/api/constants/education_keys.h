// What coaching calls its assessments, warnings and counts.
#pragma once
#include "platform/foundation/api/layers.h"

namespace Lexaro {

namespace Constants::Education::MoveAssessmentKey {
// The keys are lower-case words joined by hyphens, and "parallel" is a prefix of "parallel-hook",
// so compare whole keys.
inline constexpr std::string_view CommonBingo = "common-bingo";
inline constexpr std::string_view CommonWord = "common-word";
inline constexpr std::string_view UncommonWord = "uncommon-word";
inline constexpr std::string_view TwoLetter = "two-letter";
inline constexpr std::string_view Hook = "hook";
inline constexpr std::string_view Parallel = "parallel";
inline constexpr std::string_view ScoringSpot = "scoring-spot";
inline constexpr std::string_view ParallelHook = "parallel-hook";
// The text says that a better move was available, which the constant leaves out. The same holds
// for the next key.
inline constexpr std::string_view MoveWithoutUsingBlankTiles = "better-move-without-using-blank-available";
inline constexpr std::string_view MoveWithoutSTiles = "better-move-without-using-s-available";
inline constexpr std::string_view GenericGoodRackLeave = "generic-good-rack-leave";
inline constexpr std::string_view PassTurn = "turn-pass";
inline constexpr std::string_view SwapTiles = "swap-tiles";
// The size is deduced from the list, here 13. A new key must be added by hand. The order differs
// from the declarations: TwoLetter is declared fourth but comes last, so don't use positions as if
// they matched.
inline constexpr std::array All{CommonBingo, CommonWord, UncommonWord, Hook, Parallel, ScoringSpot, ParallelHook, MoveWithoutUsingBlankTiles,
    MoveWithoutSTiles, GenericGoodRackLeave, PassTurn, SwapTiles, TwoLetter};
}

}
