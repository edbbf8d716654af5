/*
 * Supplies the record descriptions of the social structs and adds up player statistics. Field
 * numbers start at 1 in structs that derive directly from Record, and at 101 in those that derive
 * from another record type. UpdateStats changes the Stats map, which GetStat reads and which
 * LexaroUserDailyStats inherits, so the same counting serves both kinds of statistics.
 */
#include "spare/records/social.h"

#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/api/records/messages.h"
#include "rules/play/api/enums/game.h"
#include "rules/play/api/records/game.h"
#include "social/api/enums/friends.h"
#include "social/api/enums/invites.h"
#include "social/api/enums/players.h"
#include "social/api/records/celebrations.h"
#include "social/api/records/chat_rooms.h"
#include "social/api/records/direct_chat.h"
#include "social/api/records/friends.h"
#include "social/api/records/game_rooms.h"
#include "social/api/records/invites.h"
#include "social/api/records/players.h"
#include "social/api/records/profile.h"
#include "social/api/records/rating.h"
#include "social/api/records/reactions.h"
#include "social/api/records/statistics.h"

namespace Lexaro {

RECORD(LexarogramItemDefinition, Column = 1, Row = 2, Answer = 3, Messy = 4);
RECORD(LexarogramWordResponse, Down = 1, Across = 2);
RECORD(LexarogramResponse, Name = 1, Words = 2, TimeLeftInSeconds = 3, MinimumSwaps = 4, Key = 5, Date = 6);
RECORD(ChatRoomServerEvent, RoomId = 1, Type = 2, Base64Data = 3);
RECORD(ChatGetRequest, RecipientUserId = 1, BeforeMessageId = 2, AfterMessageId = 3);
RECORD(ChatsListRequest, Requests = 1);
RECORD(ChatsListResponse, Chats = 101, UnreadCounts = 102);
RECORD(FavoriteListRequest, UserIds = 1);
// The spelling follows the member in the header, so a change has to be made in both places.
RECORD(RecentlyJoinedFriendsRequest, PrefferedNumberOfFriends = 1);
RECORD(RecentlyJoinedFriendsResponse, Friends = 101);
RECORD(FriendsV2ModuleRequest, Reasons = 1, SortOrder = 2, From = 3);
RECORD(FriendsV2ModuleUser, User = 1, Reason = 2);
RECORD(FriendsV2ModuleResponse, Friends = 1, LastRefresh = 2, From = 3, TotalCount = 4);
RECORD(GameRoomServerEvent, GameRoomId = 1, Type = 2, Base64Data = 3);
RECORD(GameRoomKickRequest, UserId = 1);
RECORD(BragEntryDTO, Name = 1, Description = 2, ImageURL = 3, GameBrand = 4);
RECORD(BragCreatedResponse, Entry = 1, URI = 2);
RECORD(BragCreateRequest, BragOpportunity = 1, Brand = 2, Tokens = 3);
RECORD(GiftReceivedEvent, SenderId = 1);
RECORD(MatchOfTheDayResponse, MatchOfTheDay = 1, Rewards = 2);
RECORD(PlayAFriendResponse, ProposedOpponents = 1);
RECORD(FriendsListRequest, FacebookAccessToken = 1, IncludeInvitableFriends = 2);
RECORD(FriendsListResponse, Friends = 1);
RECORD(FtueTutorialStateRequest, CurrentFtueTutorial = 1 | SkipAbsent);
RECORD(ListFacebookConnectedPlayersRequest, Take = 1);
RECORD(ListFacebookConnectedPlayersResponse, Profiles = 1);
RECORD(PlayerSettingsResponse, TileTrailEnabled = 1, AudioEnabled = 2);
RECORD(PrivacyResponse, OnlineStatus = 1, HideFromSurfacedMatchs = 2, HideFromSocial = 3,
    HideSensitiveWords = 4, GlobalMuteChat = 5, RestrictLivePvpGames = 6);
RECORD(AddInterstitialAdsCounterResponse, Counter = 1);
RECORD(EloResponse, Rank = 1);
RECORD(PlayerAdsDataRequest, UserId = 1);
RECORD(PlayerAdsDataResponse, TurnsWithoutAdsCounter = 1, InterstitialAdsCounter = 2,
    InterstitialAdsFreeEndDate = 3);
RECORD(CountryRestrictionResponse, IsRestricted = 1, CountryCode = 2);
RECORD(ProfileRequest, UserId = 1);
RECORD(WebUsernameDTO, WebUsername = 1, ChangeLimitPast = 2);
RECORD(WebProfileResponse, Profile = 1, WebUsername = 2, LastRefresh = 3);
RECORD(WebUsernameResponse, UserId = 1, WebUsername = 2, ChangeLimitPast = 3);
RECORD(WebUsernameUpdateRequest, UserId = 1, WebUsername = 2);
RECORD(LexaroScoreRequest);
RECORD(QuickReactionMarkSeenRequest, GameId = 1, SenderId = 2);
// The number 2 is left out on purpose of matching nothing here: QuickReaction has the number 3, as
// it does in QuickReactionSendRequest. Closing the gap would change the number of an existing
// field.
RECORD(QuickReactionModel, SenderId = 1, QuickReaction = 3);
RECORD(QuickReactionRequest, GameId = 1, OpponentId = 2);
RECORD(QuickReactionResponse, GameId = 101, QuickReactions = 102);
RECORD(QuickReactionSendRequest, GameId = 1, RecipientId = 2, QuickReaction = 3);
RECORD(LexaroUserStats, Stats = 1);

// Works in two steps: each update is added under its own key, then the win streak follows from
// which keys are present. With a streak of 3, GamesCompleted 1 and Wins 1 make it 4, while
// GamesCompleted 1 alone makes it 0. Updates with neither key skip the second step.
void LexaroUserStats::UpdateStats(const OrderedMap<Text, int>& updates) {
    // Updates are increases, not new totals, so applying the same map twice counts it twice.
    for (auto& [key, increase] : updates) Stats[key] += increase;
    // Looks for the key, not its value: Wins with 0 adds nothing, but also keeps the reset below
    // from running. Wins has to be tested first, because updates for a won game can hold both keys
    // and would otherwise end the streak.
    if (updates.Contains("Wins")) {
        // Adds the number of wins and not just 1, so a batch with 3 wins turns a streak of 2 into
        // 5.
        Stats["Game.DailyWinStreak"] += updates.Get("Wins");
    } else if (updates.Contains("GamesCompleted")) {
        Stats.Set("Game.DailyWinStreak", 0);
    }
}

// Lists only the added member. Stats is listed in the line for LexaroUserStats, with the number 1.
RECORD(LexaroUserDailyStats, Date = 101);

}
