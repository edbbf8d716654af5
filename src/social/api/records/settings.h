// The settings for friends, the inbox, game rooms and chats.
#pragma once
#include "platform/foundation/api/setting.h"

namespace Lexaro::Settings {

// Declares typed constants that tie a text key to a value type and, for many of them, to a value
// given in code. Code reads a setting by calling the constant, as DescribeLastSeen does with
// PlayerSocialCardMaxDaysInactive(). Because they are inline, all source files that include the
// header share one object per setting.
inline const Setting<float> AddressBookSecondsForEnableResendSms{
    "address-book-seconds-for-enable-resend-sms", 20};
inline const Setting<float> ChatRoomBatchedMessagesDelay{"chatroom-batched-messages-delay", 0.5f};
inline const Setting<bool> ChatRoomEmojiEnabled{"chatroom-emoji-enabled", true};
// There is no second argument here, unlike for the emoji setting above, so the value without one
// is up to Setting<bool>.
inline const Setting<bool> ChatRoomEnabled{"chatroom-enabled"};
inline const Setting<Text> ChatRoomHiddenMessagePlaceholder{"chatroom-hidden-message-placeholder"};
inline const Setting<int> ChatRoomMaxPagesToLoad{"chatroom-max-pages-to-load", 4};
inline const Setting<int> ChatRoomPageSize{"chatroom-page-size", 50};
// Keys can't be derived from the constants' names: "cardpacks" is one word here, but "game-room"
// has a hyphen.
inline const Setting<bool> ClaimInboxCardPacksButtonEnabled{"claim-inbox-cardpacks-button-enabled"};
inline const Setting<int> ClaimInboxCardPacksLimit{"claim-inbox-cardpacks-limit", 10};
inline const Setting<int> GameRoomMatchOfTheDayPoints{"game-room-match-of-the-day-points", 50};
inline const Setting<int> GameRoomMaxSpecialTournamentsCount{"game-room-max-special-tournaments-count", 3};
inline const Setting<int> GameRoomTournamentEndTimeFilterMin{"game-room-tournament-end-time-filter-min", 60};
inline const Setting<bool> GameRoomsChatEnabled{"game-rooms-chat-enabled", true};
inline const Setting<bool> GameRoomsChatGateEnabled{"game-rooms-chatgate-enabled", true};
inline const Setting<bool> GameRoomsEnabled{"game-rooms-enabled"};
inline const Setting<bool> GameRoomsLeaderboardEnabled{"game-rooms-leaderboard-enabled"};
inline const Setting<int> GameRoomsLeaderboardStaleTime{"game-rooms-leaderboard-stale-time", 14400};
inline const Setting<Text> GameRoomsSupportEmail{"game-rooms-support-email", "rooms@lexaro.example"};
inline const Setting<int> MasterListMaxFriendsAtTime{"master-list-max-friends-at-time", 20};
// Separate from GameRoomMatchOfTheDayPoints, which has its own key. Both are 50, but changing one
// leaves the other as it is.
inline const Setting<int> MatchOfTheDayPoints{"match-of-the-day-points", 50};
inline const Setting<int> MessageBubbleMaxChars{"message-bubble-max-chars", 90};
// DescribeLastSeen compares with "greater than", so at 30 a player seen exactly 30 days before
// still gets the elapsed time.
inline const Setting<int> PlayerSocialCardMaxDaysInactive{"player-social-card-max-days-inactive", 30};
inline const Setting<int> SearchPlayersResultsTake{"search-players-results-take", 100};
inline const Setting<bool> SocialLeaderboardsEnabled{"social-leaderboards-enabled"};
inline const Setting<int> SocialLeaderboardsTimeToRefresh{"social-leaderboards-time-to-refresh", 1800};
// In minutes, so 120 is two hours, against three minutes for the short expiration below.
inline const Setting<int> SocialPlayerServiceLongExpirationCacheTimeMinutes{
    "social-player-service-long-expiration-cache-time-minutes", 120};
inline const Setting<int> SocialPlayerServiceShortExpirationCacheTimeMinutes{
    "social-player-service-short-expiration-cache-time-minutes", 3};
inline const Setting<int> StandardTournamentMaxPlayers{"standard-tournament-max-players", 8};
inline const Setting<int> StandardTournamentPlayerTimeS{"standard-tournament-player-time-s", 259200};

}
