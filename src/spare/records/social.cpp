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

const RecordType LexarogramItemDefinition::record = RecordType::Of<LexarogramItemDefinition>("LexarogramItemDefinition", nullptr, {
    {1, "Column", &LexarogramItemDefinition::Column},
    {2, "Row", &LexarogramItemDefinition::Row},
    {3, "Answer", &LexarogramItemDefinition::Answer},
    {4, "Messy", &LexarogramItemDefinition::Messy},
});

const RecordType LexarogramWordResponse::record = RecordType::Of<LexarogramWordResponse>("LexarogramWordResponse", nullptr, {
    {1, "Down", &LexarogramWordResponse::Down},
    {2, "Across", &LexarogramWordResponse::Across},
});

const RecordType LexarogramResponse::record = RecordType::Of<LexarogramResponse>("LexarogramResponse", nullptr, {
    {1, "Name", &LexarogramResponse::Name},
    {2, "Words", &LexarogramResponse::Words},
    {3, "TimeLeftInSeconds", &LexarogramResponse::TimeLeftInSeconds},
    {4, "MinimumSwaps", &LexarogramResponse::MinimumSwaps},
    {5, "Key", &LexarogramResponse::Key},
    {6, "Date", &LexarogramResponse::Date},
});

const RecordType ChatRoomServerEvent::record = RecordType::Of<ChatRoomServerEvent>("ChatRoomServerEvent", nullptr, {
    {1, "RoomId", &ChatRoomServerEvent::RoomId},
    {2, "Type", &ChatRoomServerEvent::Type},
    {3, "Base64Data", &ChatRoomServerEvent::Base64Data},
});

const RecordType ChatGetRequest::record = RecordType::Of<ChatGetRequest>("ChatGetRequest", nullptr, {
    {1, "RecipientUserId", &ChatGetRequest::RecipientUserId},
    {2, "BeforeMessageId", &ChatGetRequest::BeforeMessageId},
    {3, "AfterMessageId", &ChatGetRequest::AfterMessageId},
});

const RecordType ChatsListRequest::record = RecordType::Of<ChatsListRequest>("ChatsListRequest", nullptr, {
    {1, "Requests", &ChatsListRequest::Requests},
});

const RecordType ChatsListResponse::record = RecordType::Of<ChatsListResponse>("ChatsListResponse", &Response::record, {
    {101, "Chats", &ChatsListResponse::Chats},
    {102, "UnreadCounts", &ChatsListResponse::UnreadCounts},
});

const RecordType FavoriteListRequest::record = RecordType::Of<FavoriteListRequest>("FavoriteListRequest", nullptr, {
    {1, "UserIds", &FavoriteListRequest::UserIds},
});

const RecordType RecentlyJoinedFriendsRequest::record = RecordType::Of<RecentlyJoinedFriendsRequest>("RecentlyJoinedFriendsRequest", nullptr, {
    {1, "PrefferedNumberOfFriends", &RecentlyJoinedFriendsRequest::PrefferedNumberOfFriends},
});

const RecordType RecentlyJoinedFriendsResponse::record = RecordType::Of<RecentlyJoinedFriendsResponse>("RecentlyJoinedFriendsResponse", &Response::record, {
    {101, "Friends", &RecentlyJoinedFriendsResponse::Friends},
});

const RecordType FriendsV2ModuleRequest::record = RecordType::Of<FriendsV2ModuleRequest>("FriendsV2ModuleRequest", nullptr, {
    {1, "Reasons", &FriendsV2ModuleRequest::Reasons},
    {2, "SortOrder", &FriendsV2ModuleRequest::SortOrder},
    {3, "From", &FriendsV2ModuleRequest::From},
});

const RecordType FriendsV2ModuleUser::record = RecordType::Of<FriendsV2ModuleUser>("FriendsV2ModuleUser", nullptr, {
    {1, "User", &FriendsV2ModuleUser::User},
    {2, "Reason", &FriendsV2ModuleUser::Reason},
});

const RecordType FriendsV2ModuleResponse::record = RecordType::Of<FriendsV2ModuleResponse>("FriendsV2ModuleResponse", nullptr, {
    {1, "Friends", &FriendsV2ModuleResponse::Friends},
    {2, "LastRefresh", &FriendsV2ModuleResponse::LastRefresh},
    {3, "From", &FriendsV2ModuleResponse::From},
    {4, "TotalCount", &FriendsV2ModuleResponse::TotalCount},
});

const RecordType GameRoomServerEvent::record = RecordType::Of<GameRoomServerEvent>("GameRoomServerEvent", nullptr, {
    {1, "GameRoomId", &GameRoomServerEvent::GameRoomId},
    {2, "Type", &GameRoomServerEvent::Type},
    {3, "Base64Data", &GameRoomServerEvent::Base64Data},
});

const RecordType GameRoomKickRequest::record = RecordType::Of<GameRoomKickRequest>("GameRoomKickRequest", nullptr, {
    {1, "UserId", &GameRoomKickRequest::UserId},
});

const RecordType BragEntryDTO::record = RecordType::Of<BragEntryDTO>("BragEntryDTO", nullptr, {
    {1, "Name", &BragEntryDTO::Name},
    {2, "Description", &BragEntryDTO::Description},
    {3, "ImageURL", &BragEntryDTO::ImageURL},
    {4, "GameBrand", &BragEntryDTO::GameBrand},
});

const RecordType BragCreatedResponse::record = RecordType::Of<BragCreatedResponse>("BragCreatedResponse", nullptr, {
    {1, "Entry", &BragCreatedResponse::Entry},
    {2, "URI", &BragCreatedResponse::URI},
});

const RecordType BragCreateRequest::record = RecordType::Of<BragCreateRequest>("BragCreateRequest", nullptr, {
    {1, "BragOpportunity", &BragCreateRequest::BragOpportunity},
    {2, "Brand", &BragCreateRequest::Brand},
    {3, "Tokens", &BragCreateRequest::Tokens},
});

const RecordType GiftReceivedEvent::record = RecordType::Of<GiftReceivedEvent>("GiftReceivedEvent", nullptr, {
    {1, "SenderId", &GiftReceivedEvent::SenderId},
});

const RecordType MatchOfTheDayResponse::record = RecordType::Of<MatchOfTheDayResponse>("MatchOfTheDayResponse", nullptr, {
    {1, "MatchOfTheDay", &MatchOfTheDayResponse::MatchOfTheDay},
    {2, "Rewards", &MatchOfTheDayResponse::Rewards},
});

const RecordType PlayAFriendResponse::record = RecordType::Of<PlayAFriendResponse>("PlayAFriendResponse", nullptr, {
    {1, "ProposedOpponents", &PlayAFriendResponse::ProposedOpponents},
});

const RecordType FriendsListRequest::record = RecordType::Of<FriendsListRequest>("FriendsListRequest", nullptr, {
    {1, "FacebookAccessToken", &FriendsListRequest::FacebookAccessToken},
    {2, "IncludeInvitableFriends", &FriendsListRequest::IncludeInvitableFriends},
});

const RecordType FriendsListResponse::record = RecordType::Of<FriendsListResponse>("FriendsListResponse", nullptr, {
    {1, "Friends", &FriendsListResponse::Friends},
});

const RecordType FtueTutorialStateRequest::record = RecordType::Of<FtueTutorialStateRequest>("FtueTutorialStateRequest", nullptr, {
    {1, "CurrentFtueTutorial", &FtueTutorialStateRequest::CurrentFtueTutorial, SkipAbsent},
});

const RecordType ListFacebookConnectedPlayersRequest::record = RecordType::Of<ListFacebookConnectedPlayersRequest>("ListFacebookConnectedPlayersRequest", nullptr, {
    {1, "Take", &ListFacebookConnectedPlayersRequest::Take},
});

const RecordType ListFacebookConnectedPlayersResponse::record = RecordType::Of<ListFacebookConnectedPlayersResponse>("ListFacebookConnectedPlayersResponse", nullptr, {
    {1, "Profiles", &ListFacebookConnectedPlayersResponse::Profiles},
});

const RecordType PlayerSettingsResponse::record = RecordType::Of<PlayerSettingsResponse>("PlayerSettingsResponse", nullptr, {
    {1, "TileTrailEnabled", &PlayerSettingsResponse::TileTrailEnabled},
    {2, "AudioEnabled", &PlayerSettingsResponse::AudioEnabled},
});

const RecordType PrivacyResponse::record = RecordType::Of<PrivacyResponse>("PrivacyResponse", nullptr, {
    {1, "OnlineStatus", &PrivacyResponse::OnlineStatus},
    {2, "HideFromSurfacedMatchs", &PrivacyResponse::HideFromSurfacedMatchs},
    {3, "HideFromSocial", &PrivacyResponse::HideFromSocial},
    {4, "HideSensitiveWords", &PrivacyResponse::HideSensitiveWords},
    {5, "GlobalMuteChat", &PrivacyResponse::GlobalMuteChat},
    {6, "RestrictLivePvpGames", &PrivacyResponse::RestrictLivePvpGames},
});

const RecordType AddInterstitialAdsCounterResponse::record = RecordType::Of<AddInterstitialAdsCounterResponse>("AddInterstitialAdsCounterResponse", nullptr, {
    {1, "Counter", &AddInterstitialAdsCounterResponse::Counter},
});

const RecordType EloResponse::record = RecordType::Of<EloResponse>("EloResponse", nullptr, {
    {1, "Rank", &EloResponse::Rank},
});

const RecordType PlayerAdsDataRequest::record = RecordType::Of<PlayerAdsDataRequest>("PlayerAdsDataRequest", nullptr, {
    {1, "UserId", &PlayerAdsDataRequest::UserId},
});

const RecordType PlayerAdsDataResponse::record = RecordType::Of<PlayerAdsDataResponse>("PlayerAdsDataResponse", nullptr, {
    {1, "TurnsWithoutAdsCounter", &PlayerAdsDataResponse::TurnsWithoutAdsCounter},
    {2, "InterstitialAdsCounter", &PlayerAdsDataResponse::InterstitialAdsCounter},
    {3, "InterstitialAdsFreeEndDate", &PlayerAdsDataResponse::InterstitialAdsFreeEndDate},
});

const RecordType CountryRestrictionResponse::record = RecordType::Of<CountryRestrictionResponse>("CountryRestrictionResponse", nullptr, {
    {1, "IsRestricted", &CountryRestrictionResponse::IsRestricted},
    {2, "CountryCode", &CountryRestrictionResponse::CountryCode},
});

const RecordType ProfileRequest::record = RecordType::Of<ProfileRequest>("ProfileRequest", nullptr, {
    {1, "UserId", &ProfileRequest::UserId},
});

const RecordType WebUsernameDTO::record = RecordType::Of<WebUsernameDTO>("WebUsernameDTO", nullptr, {
    {1, "WebUsername", &WebUsernameDTO::WebUsername},
    {2, "ChangeLimitPast", &WebUsernameDTO::ChangeLimitPast},
});

const RecordType WebProfileResponse::record = RecordType::Of<WebProfileResponse>("WebProfileResponse", nullptr, {
    {1, "Profile", &WebProfileResponse::Profile},
    {2, "WebUsername", &WebProfileResponse::WebUsername},
    {3, "LastRefresh", &WebProfileResponse::LastRefresh},
});

const RecordType WebUsernameResponse::record = RecordType::Of<WebUsernameResponse>("WebUsernameResponse", nullptr, {
    {1, "UserId", &WebUsernameResponse::UserId},
    {2, "WebUsername", &WebUsernameResponse::WebUsername},
    {3, "ChangeLimitPast", &WebUsernameResponse::ChangeLimitPast},
});

const RecordType WebUsernameUpdateRequest::record = RecordType::Of<WebUsernameUpdateRequest>("WebUsernameUpdateRequest", nullptr, {
    {1, "UserId", &WebUsernameUpdateRequest::UserId},
    {2, "WebUsername", &WebUsernameUpdateRequest::WebUsername},
});

const RecordType LexaroScoreRequest::record = RecordType::Of<LexaroScoreRequest>("LexaroScoreRequest", nullptr, {});

const RecordType QuickReactionMarkSeenRequest::record = RecordType::Of<QuickReactionMarkSeenRequest>("QuickReactionMarkSeenRequest", nullptr, {
    {1, "GameId", &QuickReactionMarkSeenRequest::GameId},
    {2, "SenderId", &QuickReactionMarkSeenRequest::SenderId},
});

const RecordType QuickReactionModel::record = RecordType::Of<QuickReactionModel>("QuickReactionModel", nullptr, {
    {1, "SenderId", &QuickReactionModel::SenderId},
    {3, "QuickReaction", &QuickReactionModel::QuickReaction},
});

const RecordType QuickReactionRequest::record = RecordType::Of<QuickReactionRequest>("QuickReactionRequest", nullptr, {
    {1, "GameId", &QuickReactionRequest::GameId},
    {2, "OpponentId", &QuickReactionRequest::OpponentId},
});

const RecordType QuickReactionResponse::record = RecordType::Of<QuickReactionResponse>("QuickReactionResponse", &Response::record, {
    {101, "GameId", &QuickReactionResponse::GameId},
    {102, "QuickReactions", &QuickReactionResponse::QuickReactions},
});

const RecordType QuickReactionSendRequest::record = RecordType::Of<QuickReactionSendRequest>("QuickReactionSendRequest", nullptr, {
    {1, "GameId", &QuickReactionSendRequest::GameId},
    {2, "RecipientId", &QuickReactionSendRequest::RecipientId},
    {3, "QuickReaction", &QuickReactionSendRequest::QuickReaction},
});

const RecordType LexaroUserStats::record = RecordType::Of<LexaroUserStats>("LexaroUserStats", nullptr, {
    {1, "Stats", &LexaroUserStats::Stats},
});

void LexaroUserStats::UpdateStats(const OrderedMap<Text, int>& updates) {
    for (auto& [key, more] : updates) Stats[key] += more;
    if (updates.Contains("Wins")) Stats["Game.DailyWinStreak"] += updates.Get("Wins");
    else if (updates.Contains("GamesCompleted")) Stats.Set("Game.DailyWinStreak", 0);
}

const RecordType LexaroUserDailyStats::record = RecordType::Of<LexaroUserDailyStats>("LexaroUserDailyStats", &LexaroUserStats::record, {
    {101, "Date", &LexaroUserDailyStats::Date},
});

}
