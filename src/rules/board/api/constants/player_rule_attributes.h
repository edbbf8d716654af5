// The attributes of a player that rules ask for.
#pragma once
#include "platform/foundation/api/layers.h"

namespace Lexaro {

namespace PlayerRuleAttributes {
// The value repeats the identifier letter for letter, as in the rest of the list. Renaming only
// the constant leaves the requested string as it was, while editing the string changes what every
// user of the constant asks for. The view points to a literal, which lives as long as the program,
// so it can be stored without a copy.
inline constexpr std::string_view InboxUnclaimedRewardsCount = "InboxUnclaimedRewardsCount";
inline constexpr std::string_view InboxEntriesUnread = "InboxEntriesUnread";
inline constexpr std::string_view UiLocale = "UiLocale";
inline constexpr std::string_view ActiveGamesCount = "ActiveGamesCount";
inline constexpr std::string_view ActiveGamesCurrentTurnCount = "ActiveGamesCurrentTurnCount";
// Has no Count at its end, unlike ActiveGamesCount, so the string can't be built from a common
// pattern.
inline constexpr std::string_view GamesInPendingResultsState = "GamesInPendingResultsState";
inline constexpr std::string_view ArenaDebug = "ArenaDebug";
inline constexpr std::string_view LeagueTrophies = "LeagueTrophies";
inline constexpr std::string_view LeagueTier = "LeagueTier";
inline constexpr std::string_view SuggestedMatchesCount = "SuggestedMatchesCount";
inline constexpr std::string_view FacebookFriendsCount = "FacebookFriendsCount";
inline constexpr std::string_view DailyPointChestAvailable = "DailyPointChestAvailable";
inline constexpr std::string_view TournamentResultsReady = "TournamentResultsReady";
inline constexpr std::string_view FavoritesCount = "FavoritesCount";
inline constexpr std::string_view ClientVersion = "ClientVersion";
inline constexpr std::string_view UnclaimedTilesCount = "UnclaimedTilesCount";
inline constexpr std::string_view TilesCompleted = "TilesCompleted";
inline constexpr std::string_view FramesCollected = "FramesCollected";
inline constexpr std::string_view HighestLeagueRank = "HighestLeagueRank";
inline constexpr std::string_view DuelsCooldown = "DuelsCooldown";
inline constexpr std::string_view LexaroTurnCount = "LexaroTurnCount";
// Spelled with "our", while FavoritesCount has "or". String views compare byte by byte, so the
// other spelling doesn't match.
inline constexpr std::string_view FavouritableOpponentsCount = "FavouritableOpponentsCount";
inline constexpr std::string_view DaysSinceInstall = "DaysSinceInstall";
inline constexpr std::string_view Brand = "Brand";
inline constexpr std::string_view CountryCode = "CountryCode";
inline constexpr std::string_view GooglePreReg = "GooglePreReg";
inline constexpr std::string_view InactiveCharms = "InactiveCharms";
// Shares the prefix DaysSince with DaysSinceInstall, so only a comparison of the whole string
// tells them apart.
inline constexpr std::string_view DaysSinceReactivation = "DaysSinceReactivation";
}

}
