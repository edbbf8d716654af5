// Enumerations for showdowns.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/enum_names.h"

namespace Lexaro {

// The numbers are ordered and signed, so LOSE < TIE < WIN holds. A value-initialized result is
// TIE, which can't be told from a real tie.
enum class OpponentsResult : int32_t { LOSE = -1, TIE = 0, WIN = 1 };
ENUM_NAMES(OpponentsResult, LOSE, TIE, WIN)

enum class ShowdownClaimRewardsType : int32_t { UNDEFINED = 0, BASIC = 1, IMPROVED = 2 };
ENUM_NAMES(ShowdownClaimRewardsType, UNDEFINED, BASIC, IMPROVED)

enum class ShowdownExitType : int32_t { UNDEFINED = 0, FORFEIT = 1, ELIMINATION = 2, JACKPOT_WINNER = 3 };
ENUM_NAMES(ShowdownExitType, UNDEFINED, FORFEIT, ELIMINATION, JACKPOT_WINNER)

enum class ShowdownGameStartMode : int32_t { Join = 0, Continue = 1, BuyBack = 2 };
ENUM_NAMES(ShowdownGameStartMode, Join, Continue, BuyBack)

enum class ShowdownPlayerStatus : int32_t { Out = 0, In = 1, BuyBack = 2 };
// BuyBack is 2 here and in ShowdownGameStartMode, but the two are separate types, and the compiler
// doesn't convert between them.
ENUM_NAMES(ShowdownPlayerStatus, Out, In, BuyBack)

}
