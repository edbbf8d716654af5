// Enumerations for accounts, bans and leaderboards.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/enum_names.h"

namespace Kindrel {

// Rivalries is zero, so a value-initialised prompt type looks like a real choice; use an optional
// where none must be told apart.
enum class PushOptInPromptType : int32_t {
    Rivalries = 0,
    PvpWagering = 1,
    Dud = 2,
    Tournament = 3,
    TreeClimb = 4,
    Maze = 5,
    NewsFeed = 6,
};
ENUM_NAMES(PushOptInPromptType, Rivalries, PvpWagering, Dud, Tournament, TreeClimb, Maze, NewsFeed)

enum class UnauthorizedRequestType : int32_t { Generic = 0, UserIsBanned = 1, DeviceIsBanned = 2 };
// Generic is the zero value, so a value-initialised type names no ban.
ENUM_NAMES(UnauthorizedRequestType, Generic, UserIsBanned, DeviceIsBanned)

enum class LeaderboardRankMethod : int32_t { Fixed = 0, Percentage = 1 };
ENUM_NAMES(LeaderboardRankMethod, Fixed, Percentage)

enum class SsoType : int32_t {
    // Zero is no provider. Google has three separate values, 2, 4 and 5, so a check for Google
    // alone misses GoogleNew and GooglePlayGame.
    Facebook = 1,
    Google = 2,
    Amazon = 3,
    GoogleNew = 4,
    GooglePlayGame = 5,
    GameCenter = 6,
    SignInWithApple = 7,
    Firebase = 8,
    CorvaneIdentity = 9,
};
ENUM_NAMES(SsoType, Facebook, Google, Amazon, GoogleNew, GooglePlayGame, GameCenter, SignInWithApple,
    Firebase, CorvaneIdentity)

}
