// What the client does under each kind of rules. Each table answers one question and has one column for each
// LexaroRulesType. LexaroGameData finds out the rules of a match from its record. Answers that depend on the
// mode alone are in game_modes.h.
#pragma once
#include "base/enum_names.h"
#include "base/member_table.h"
#include "platform/foundation/api/layers.h"

namespace Lexaro {

enum class LexaroRulesType : int32_t {
    REGULAR = 0,
    ONE_PLAYER_TIMED = 1,
    TWO_PLAYER_TIMED = 2,
    TWO_PLAYER_TURNBASED = 3,
    ONE_PLAYER_SCORE = 4,
    ONE_PLAYER_REACH_FINISH_LINE = 5,
    ONE_PLAYER_TURNBASED = 6,
    MULTIPLAYER_TURNBASED = 7,
    TWO_PLAYER_TIMED_BLITZ = 8,
};
ENUM_NAMES(LexaroRulesType, REGULAR, ONE_PLAYER_TIMED, TWO_PLAYER_TIMED, TWO_PLAYER_TURNBASED,
    ONE_PLAYER_SCORE, ONE_PLAYER_REACH_FINISH_LINE, ONE_PLAYER_TURNBASED, MULTIPLAYER_TURNBASED,
    TWO_PLAYER_TIMED_BLITZ)

using RulesTypes = MemberTable<LexaroRulesType::REGULAR>;

namespace LexaroRulesTypeExtensions {

// clang-format off: each letter in a table stands below its column's heading

//                                                      012345678
inline constexpr RulesTypes IsGameTypeTurnBased       {"x--x--xxx"};
inline constexpr RulesTypes IsGameTypeTimed           {"-xx------"};
inline constexpr RulesTypes CanPass                   {"x-xx-x-xx"};
inline constexpr RulesTypes CanTileSwap               {"xxxx-x-xx"};
inline constexpr RulesTypes CanShowHelp               {"x--xx--xx"};
// Boosts are posted to the server when they are used, not together with the turn.
inline constexpr RulesTypes ShouldPostAction          {"x--xx-xxx"};
// A player who can't pay for a boost is led to the store.
inline constexpr RulesTypes WithOocEnabled            {"x--xx-xxx"};
inline constexpr RulesTypes ShouldShowShareButton     {"x--x----x"};
inline constexpr RulesTypes ShouldShowForfeit         {"-xx------"};  // leaving the board means giving up
inline constexpr RulesTypes AllowOfflineForfeit       {"-x----x--"};
inline constexpr RulesTypes ShouldShowEott            {"x--x---xx"};  // the tray at the end of the player's turn
inline constexpr RulesTypes ShouldCheckEndTurnTrigger {"x--x---xx"};
inline constexpr RulesTypes ShouldShowFirstTurnMessage{"---x--x--"};
inline constexpr RulesTypes ShouldInitOpponentRack    {"x-xxxx-xx"};
inline constexpr RulesTypes ShouldCheckRegularFtue    {"x--x----x"};
inline constexpr RulesTypes ShouldShowTileBag         {"x--x-xxxx"};
inline constexpr RulesTypes ShouldShowDailyPointChest {"x--x---x-"};

// clang-format on

}

}
