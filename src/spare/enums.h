// Enumerations of the platform and the game that no record contains.
#pragma once
#include "base/enum_names.h"
#include "platform/foundation/api/layers.h"

namespace Kindrel {

// There is no enumerator for 0, so a value-initialized variable matches none of the names.
enum class AchievementRewardType : int32_t { Star = 1, Commodity = 2 };
// ENUM_NAMES repeats the enumerators by hand, here and below. Whoever adds one to an enumeration
// has to add it to this list too.
ENUM_NAMES(AchievementRewardType, Star, Commodity)

enum class ClubMembershipRoles : int32_t { Member = 0, CoLeader = 1, Leader = 2, Assistant = 3 };
// The numbers are no ranking to compare with < or >: Assistant has a higher one than Leader.
ENUM_NAMES(ClubMembershipRoles, Member, CoLeader, Leader, Assistant)

enum class ClubMembershipUpdates : int32_t {
    None = 0,
    Promote = 1,
    Demote = 2,
    Remove = 3,
    Join = 4,
    Leave = 5,
};
ENUM_NAMES(ClubMembershipUpdates, None, Promote, Demote, Remove, Join, Leave)

enum class ClubPerkFlags : int32_t { None = 0, Persistent = 1, Commodity = 2 };
// The values are single bits, so both perks together are 3, a number without a name of its own. An
// enum class has no built-in | operator, so combining them takes casts to int32_t or an operator
// defined for the type.
ENUM_NAMES(ClubPerkFlags, None, Persistent, Commodity)

enum class ClubRequestStatuses : int32_t { PendingApproval = 0, Approved = 1, Denied = 2 };
// Zero is a real state here, not a placeholder: a value-initialized status is PendingApproval.
ENUM_NAMES(ClubRequestStatuses, PendingApproval, Approved, Denied)

enum class ClubTypes : int32_t { Public = 0, Private = 1 };
// A value-initialized type is Public, so code that wants a private club must say so.
ENUM_NAMES(ClubTypes, Public, Private)

enum class PhantomUserType : int32_t { Facebook = 1, SMS = 2, Email = 3 };
ENUM_NAMES(PhantomUserType, Facebook, SMS, Email)

enum class TutorialType : int32_t {
    None = 0,
    Type1 = 1,
    Type2 = 2,
    Type3 = 3,
    Type4 = 4,
};
ENUM_NAMES(TutorialType, None, Type1, Type2, Type3, Type4)

enum class LeaderboardLoadBehavior : int32_t { None = 0, Top = 1, TopAndAroundMe = 2 };
ENUM_NAMES(LeaderboardLoadBehavior, None, Top, TopAndAroundMe)

enum class MessageStatus : int32_t { Composing = 0, Sending = 1, Sent = 2, Failed = 3 };
ENUM_NAMES(MessageStatus, Composing, Sending, Sent, Failed)

enum class QuestState : int32_t {
    Inactive = 0,
    Active = 1,
    ReadyToClaim = 2,
    Complete = 3,
    // Comes after Complete in number although there is still something to claim. A check such as
    // `state >= QuestState::Complete` would therefore include it.
    MilestoneReadyToClaim = 4,
};
ENUM_NAMES(QuestState, Inactive, Active, ReadyToClaim, Complete, MilestoneReadyToClaim)

enum class LeaderboardRanksConfigs : int32_t { Default = 0, AllowDuplicateRanksSkipDuplicates = 1 };
ENUM_NAMES(LeaderboardRanksConfigs, Default, AllowDuplicateRanksSkipDuplicates)

}

namespace Lexaro {

enum class StartGamesPopupType : int32_t { FRIENDS = 0, REMATCH = 1, MATCH_SKILL = 2 };
ENUM_NAMES(StartGamesPopupType, FRIENDS, REMATCH, MATCH_SKILL)

enum class MetagameCollectionType : int32_t { UNDEFINED = 0, CORE = 1, LIMITED = 2 };
ENUM_NAMES(MetagameCollectionType, UNDEFINED, CORE, LIMITED)

enum class FastPlayStatus : int32_t { Playing = 0, WaitingForPlayers = 1, Completed = 2, Hidden = 3 };
ENUM_NAMES(FastPlayStatus, Playing, WaitingForPlayers, Completed, Hidden)

enum class TreeClimbType : int32_t { DUEL = 5, GAUNTLET = 7, ADVENTURE = 8 };
// The numbers start at 5 and leave out 6. They can't serve as indexes into an array of three, and
// a value-initialized variable matches no enumerator.
ENUM_NAMES(TreeClimbType, DUEL, GAUNTLET, ADVENTURE)

enum class SquareState : int32_t {
    // Apart from NONE, these are powers of two, so one number can hold several: START with
    // MULTIPLIER_WORD is 1 + 4 = 5. Such a sum equals no enumerator, so test single bits instead
    // of comparing the whole value.
    NONE = 0,
    START = 1,
    MULTIPLIER_TILE = 2,
    MULTIPLIER_WORD = 4,
    MULTIPLIER_START = 8,
    MULTIPLIER_END = 16,
};
ENUM_NAMES(SquareState, NONE, START, MULTIPLIER_TILE, MULTIPLIER_WORD, MULTIPLIER_START, MULTIPLIER_END)

enum class DataParcelType : int32_t {
    // These are plain numbers, not bits: PLAYER_STATE and TIME_LIMITS would add up to 6, which is
    // TOURNAMENT. 3 and 10 are not in use. A cast from int32_t accepts them all the same, so a
    // switch over a converted number has to cope with values that have no enumerator.
    UNKNOWN = 0,
    GAME_RULES = 1,
    PLAYER_STATE = 2,
    TIME_LIMITS = 4,
    TURN_LIMITS = 5,
    TOURNAMENT = 6,
    SIT_N_GO = 7,
    MINIGAME = 8,
    BOOSTS = 9,
    META_GAME = 11,
    WORD_POWER_METER = 12,
    GAME_HEADER = 13,
    THRESHOLD_REWARDS = 14,
    GAUNTLET = 15,
    TARGET_SCORE = 16,
    ADVENTURE = 17,
    DISABLED_SQUARES = 18,
    SHOWDOWN = 19,
    PREMIUM_SQUARE_GENERATOR = 20,
    GOLDEN_TILE = 21,
    SHOWDOWN_BOOSTS = 22,
    RANDOM_PREMIUM_SQUARE = 23,
    FINISH_LINE = 24,
    WINNING_CONDITIONS = 25,
    BLITZ = 26,
    OVERTIME = 27,
    TURN_CHALLENGE = 28,
    ELO = 29,
    BOOSTER = 30,
};
ENUM_NAMES(DataParcelType, UNKNOWN, GAME_RULES, PLAYER_STATE, TIME_LIMITS, TURN_LIMITS, TOURNAMENT, SIT_N_GO,
    MINIGAME, BOOSTS, META_GAME, WORD_POWER_METER, GAME_HEADER, THRESHOLD_REWARDS, GAUNTLET, TARGET_SCORE,
    ADVENTURE, DISABLED_SQUARES, SHOWDOWN, PREMIUM_SQUARE_GENERATOR, GOLDEN_TILE, SHOWDOWN_BOOSTS,
    RANDOM_PREMIUM_SQUARE, FINISH_LINE, WINNING_CONDITIONS, BLITZ, OVERTIME, TURN_CHALLENGE, ELO, BOOSTER)

enum class InstanceCountType : int32_t { FIRST = 0, EACH = 1, DISTINCT = 2 };
ENUM_NAMES(InstanceCountType, FIRST, EACH, DISTINCT)

// What a challenge can check about a turn or a game. CountMatchCondition tells how numbers are compared.
enum class TrackerParamType : int32_t {
    // The numbers have wide gaps, such as from 1 to 9 and from 81 to 120, so a loop that counts
    // from the first to the last would meet many without an enumerator. Unlike the enumerations
    // above, this one and CountMatchCondition have no ENUM_NAMES list.
    UNKNOWN = 0,
    LOCALE = 1,
    GAME_ACTION_TYPE = 9,
    TURN_TYPE = 10,
    TURN_SCORE = 11,
    BOOST_TYPE = 15,
    WORD_FORMED = 20,
    WORD_FORMED_LETTER = 21,
    WORD_FORMED_LENGTH = 22,
    WORD_FORMED_COUNT = 23,
    WORD_SUFFIX = 26,
    WORD_PREFIX = 27,
    WORD_PART = 28,
    WORD_FORMED_SCORE = 32,
    TILE_PLAYED = 40,
    PREMIUM_SQUARE = 49,
    BLANK_TILE = 50,
    TILE_SUFFIX = 51,
    TILE_PREFIX = 52,
    START_CONTEXT = 60,
    GAME_SCORE = 61,
    UNIQUE_ACTION = 62,
    THRESHOLD_REWARD_LEVEL = 80,
    GAME_SCORE_ADVANTAGE = 81,
    CHALLENGE_ID = 120,
    COMMODITY_KEY = 130,
    COMMODITY_CATEGORY_KEY = 131,
    FEATURE_UNLOCKED = 140,
    TOURNAMENT_PLACEMENT = 150,
    DUEL_STREAK = 151,
    STAT_KEY = 160,
    TARGET_USER_ID = 201,
    TARGET_USER_NAME = 202,
};

// A value-initialized condition is MORE_THAN_EQUAL, not EQUALS.
enum class CountMatchCondition : int32_t {
    MORE_THAN_EQUAL = 0,
    LESS_THAN_EQUAL = 1,
    EQUALS = 2,
    NOT_EQUAL = 3
};

}
