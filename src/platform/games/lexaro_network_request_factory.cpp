/*
 * Turns calls about the game's features into requests to the server. A method puts its ids into
 * the route or into a request record, picks Get, Post, Put or Delete, and hands the resulting
 * configuration to CreateNetworkRequest with the caller's callback. The type argument there names
 * the record that the callback expects; calls without one take a plain callback. Creating a
 * request doesn't send it, so the caller has to queue what it gets back. The two methods at the
 * top stop a step earlier and return just the configuration.
 */
#include "platform/games/lexaro_network_request_factory.h"

#include "base/encoding.h"
#include "base/strings.h"
#include "engine/display.h"
#include "framework/assets/api/records/asset_bundles.h"
#include "metagame/api/records/metagame_objects.h"
#include "metagame/api/records/reward_inbox.h"
#include "modes/api/records/adventures.h"
#include "modes/api/records/challenges.h"
#include "modes/api/records/tree_climb.h"
#include "platform/foundation/api/common_constants.h"
#include "platform/foundation/api/records/community_events.h"
#include "platform/foundation/api/records/friends.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/api/records/tree_climb.h"
#include "rules/play/api/records/game_requests.h"
#include "social/api/records/chat_rooms.h"
#include "social/api/records/direct_chat.h"
#include "social/api/records/invites.h"

namespace Lexaro {

using Factory = LexaroNetworkRequestFactory;
using Config = NetworkRequestConfig;

// ---- Configuration ----

Config Factory::GetConfigSettingsRequestConfig(Priority priority, int userId) {
    // The screen is measured at every call, so a new configuration request carries the current
    // size. The casts drop fractions: a width of 1170.5 goes out as "1170".
    auto screen = Screen::Size();
    auto config = Config::Get("config", priority)
                      .AddParameter("screen_width", Concat(int(screen.x)))
                      .AddParameter("screen_height", Concat(int(screen.y)))
                      .AddParameter("screen_dpi", Concat(Screen::Dpi()));
    // An id of 0 leaves the parameter out altogether, so the server isn't asked about a user 0.
    if (userId) config.AddParameter(CommonConstants::Api::SessionTokenUserIdKey, Concat(userId));
    return config;
}
Config Factory::CommodityManifestConfig(const Text& version) {
    auto config = Config::Get("config/commodity/manifest", Priority::Background);
    // Without a version the parameter is missing, not empty.
    if (!version.Empty()) config.AddParameter("version", version);
    return config;
}
Factory::Request Factory::GetAssetBundleVersions(Ref<AssetBundlesGetRequest> request, CallbackOf<AssetBundlesGetResponse> callback, Priority priority) {
    return CreateNetworkRequest<AssetBundlesGetResponse>(Config::Post("assetbundles", request, priority), std::move(callback));
}
Factory::Request Factory::GetDailyPointChestManifest(CallbackOf<DailyPointsManifestResponse> callback) {
    return CreateNetworkRequest<DailyPointsManifestResponse>(Config::Get("config/dailypoints/manifest"), std::move(callback));
}

// ---- Other players ----

Factory::Request Factory::GetBlockList(CallbackOf<BlockListIdsResponse> callback, Priority priority) {
    return CreateNetworkRequest<BlockListIdsResponse>(Config::Get("me/blocklist-ids", priority), std::move(callback));
}
Factory::Request Factory::BlockUser(int userId, Callback callback) {
    // Blocking sends the id in the body, while UnblockUser puts it at the end of the same route
    // and uses Delete. Muting below works in the same two ways.
    auto request = Make<BlockListRequest>();
    request->BuddyId = userId;
    return CreateNetworkRequest(Config::Post("me/blocklist", request), std::move(callback));
}
Factory::Request Factory::UnblockUser(int userId, Callback callback) {
    return CreateNetworkRequest(Config::Delete(Concat("me/blocklist/", userId)), std::move(callback));
}
Factory::Request Factory::GetMuteList(CallbackOf<MuteListResponse> callback, Priority priority) {
    return CreateNetworkRequest<MuteListResponse>(Config::Get("chat/mutelist", priority), std::move(callback));
}
Factory::Request Factory::MuteUser(int userId, Callback callback) {
    auto request = Make<MuteUserRequest>();
    request->MutedUserId = userId;
    return CreateNetworkRequest(Config::Post("chat/mutelist", request), std::move(callback));
}
Factory::Request Factory::UnmuteUser(int userId, Callback callback) {
    return CreateNetworkRequest(Config::Delete(Concat("chat/mutelist/", userId)), std::move(callback));
}
Factory::Request Factory::GetWhiteListedUsers(CallbackOf<WhiteListResponse> callback, Priority priority) {
    return CreateNetworkRequest<WhiteListResponse>(Config::Get("chat/whitelist", priority), std::move(callback));
}
Factory::Request Factory::Chat_Report(int userId, bool fromProfile, Callback callback) {
    // The report has no body; the route says it all. User 42 gives "chat/report/42", or
    // "chat/report/42/profile" if the report comes from the profile.
    return CreateNetworkRequest(Config::Post(Concat("chat/report/", userId, fromProfile ? "/profile" : "")), std::move(callback));
}
Factory::Request Factory::SendGifts(Ref<SendGiftsRequest> request, Callback callback) {
    return CreateNetworkRequest(Config::Post("/gift/send", request), std::move(callback));
}
Factory::Request Factory::GetGiftingStatus(CallbackOf<GiftingStatusResponse> callback) {
    return CreateNetworkRequest<GiftingStatusResponse>(Config::Get("/gifting/status"), std::move(callback));
}
Factory::Request Factory::UpdateUserDeviceToken(Callback callback) {
    // The null stands for the missing body, and is there because the priority comes after it in
    // the argument list.
    return CreateNetworkRequest(Config::Post("users/setDevice", nullptr, Priority::Alone), std::move(callback));
}

// ---- Chat rooms ----

Factory::Request Factory::ChatRoom_GetMessageFactories(CallbackOf<InitResponse> callback) {
    return CreateNetworkRequest<InitResponse>(Config::Post("chatroom/init"), std::move(callback));
}
Factory::Request Factory::ChatRoom_ReadMessages(Ref<ReadMessagesRequest> request, CallbackOf<ReadMessagesResponse> callback) {
    return CreateNetworkRequest<ReadMessagesResponse>(Config::Post("chatroom/readMessages", request), std::move(callback));
}
Factory::Request Factory::ChatRoom_SendMessage(Ref<SendMessageRequest> request, CallbackOf<SendMessageResponse> callback) {
    return CreateNetworkRequest<SendMessageResponse>(Config::Post("chatroom/sendMessage", request), std::move(callback));
}
Factory::Request Factory::ChatRoom_GetCount(Ref<ChatRoomCountRequest> request, CallbackOf<ChatRoomCountResponse> callback) {
    return CreateNetworkRequest<ChatRoomCountResponse>(Config::Post("chatroom/count", request), std::move(callback));
}
Factory::Request Factory::ChatRoom_MuteRoom(const Text& roomId, Callback callback) {
    // Rooms are muted and unmuted by two Post routes with the room's id at the end, unlike
    // players, where the verb makes the difference.
    return CreateNetworkRequest(Config::Post("chatroom/muteRoom/" + roomId), std::move(callback));
}
Factory::Request Factory::ChatRoom_UnMuteRoom(const Text& roomId, Callback callback) {
    return CreateNetworkRequest(Config::Post("chatroom/unmuteRoom/" + roomId), std::move(callback));
}
Factory::Request Factory::ChatRoom_GetMutedRoomList(CallbackOf<MutedRoomsResponse> callback, Priority priority) {
    return CreateNetworkRequest<MutedRoomsResponse>(Config::Get("chatroom/mutedRooms", priority), std::move(callback));
}
Factory::Request Factory::ChatRoom_SendQuickReaction(Ref<SendQuickReactionRequest> request, CallbackOf<SendQuickReactionResponse> callback) {
    return CreateNetworkRequest<SendQuickReactionResponse>(Config::Post("chatroom/sendQuickReaction", request), std::move(callback));
}
Factory::Request Factory::ChatRoom_HideMessage(Ref<HideMessageRequest> request, Callback callback) {
    // This Delete has a body: the route is fixed, so the request record has to say which message
    // is meant.
    return CreateNetworkRequest(Config::Delete("chatroom/delete", request), std::move(callback));
}

// ---- Challenges ----

Factory::Request Factory::Challenges_Get(CallbackOf<ChallengesGetResponse> callback) {
    return CreateNetworkRequest<ChallengesGetResponse>(Config::Get("challenges"), std::move(callback));
}
Factory::Request Factory::Challenges_Acknowledge(const Text& challengeId, int progress, CallbackOf<ChallengeAcknowledgedResponse> callback, Priority priority) {
    // The progress becomes part of the id text, and the other overload does the rest: "abc" with
    // progress 3 is passed on as "abc/3" and ends up as "challenges/acknowledge/abc/3".
    return Challenges_Acknowledge(Concat(challengeId, '/', progress), std::move(callback), priority);
}
Factory::Request Factory::Challenges_Acknowledge(const Text& challengeId, CallbackOf<ChallengeAcknowledgedResponse> callback, Priority priority) {
    // The text goes into the route unchanged. The overload with a progress relies on this, since
    // its text already contains a slash.
    return CreateNetworkRequest<ChallengeAcknowledgedResponse>(Config::Post("challenges/acknowledge/" + challengeId, nullptr, priority), std::move(callback));
}
Factory::Request Factory::Challenges_Dismiss(const Text& challengeId, CallbackOf<ChallengeDismissResponse> callback) {
    // Whatever follows the id in this text becomes part of the route. The two variants below use
    // that to add their suffix, so escaping the text here would break them.
    return CreateNetworkRequest<ChallengeDismissResponse>(Config::Put("challenges/" + challengeId), std::move(callback));
}
Factory::Request Factory::Challenges_DismissToInbox(const Text& challengeId, CallbackOf<ChallengeDismissResponse> callback) {
    // For "abc" this puts to "challenges/abc/claim-to-inbox".
    return Challenges_Dismiss(challengeId + "/claim-to-inbox", std::move(callback));
}
Factory::Request Factory::Challenges_Dismiss_Ads(const Text& challengeId, CallbackOf<ChallengeDismissResponse> callback) {
    return Challenges_Dismiss(challengeId + "/claim-videoad", std::move(callback));
}
Factory::Request Factory::Challenges_Extend(const Text& challengeId, CallbackOf<ChallengesGetResponse> callback) {
    // The answer has the type of Challenges_Get, so one handler can take the list from either
    // call. The same goes for Challenges_Progress.
    return CreateNetworkRequest<ChallengesGetResponse>(Config::Post(Concat("challenges/", challengeId, "/extend")), std::move(callback));
}
Factory::Request Factory::Challenges_Progress(const Text& challengeId, Ref<PurchaseChallengeProgressRequest> request, CallbackOf<ChallengesGetResponse> callback) {
    return CreateNetworkRequest<ChallengesGetResponse>(Config::Post(Concat("challenges/", challengeId, "/purchaseprogress"), request), std::move(callback));
}

// ---- Ladders ----


static Ref<TreeClimbClaimMultipleRequest> ClaimOf(const Text& treeId, int stage, int level, std::vector<Text> rewardKeys = {}) {
    // Both numbers are plain ints, the stage before the level, so the compiler doesn't notice when
    // a caller swaps them. Without reward keys the list in the request stays empty.
    auto request = Make<TreeClimbClaimMultipleRequest>();
    request->TreeId = treeId;
    request->TreeStage = stage;
    request->TreeLevel = level;
    request->RewardKeys = std::move(rewardKeys);
    return request;
}

Factory::Request Factory::LexaroExpress_List(CallbackOf<LexaroExpressResponse> callback) {
    return CreateNetworkRequest<LexaroExpressResponse>(Config::Get("express"), std::move(callback));
}
Factory::Request Factory::Adventures_Acknowledge(const Text& treeId, Callback callback) {
    return CreateNetworkRequest(Config::Post(Concat("adventure/", treeId, "/acknowledge")), std::move(callback));
}
Factory::Request Factory::Adventures_Claim(const Text& treeId, const Text& rewardKey, CallbackOf<TreeClimbRewardResponse> callback) {
    // A single reward needs no body: the tree and the reward's key are both in the route, as in
    // "adventure/t1/claim/r2".
    return CreateNetworkRequest<TreeClimbRewardResponse>(Config::Post(Concat("adventure/", treeId, "/claim/", rewardKey)), std::move(callback));
}
Factory::Request Factory::Adventures_ClaimMultiple(const Text& treeId, std::vector<Text> rewardKeys, int treeLevel, int treeStage,
                                                   CallbackOf<TreeClimbRewardResponse> callback) {
    // ClaimOf wants the stage first, while this method gets the level first; the arguments change
    // places here on purpose. The tree's id goes out twice, in the route and in the body.
    return CreateNetworkRequest<TreeClimbRewardResponse>(
        Config::Post(Concat("adventure/", treeId, "/claim-multiple"), ClaimOf(treeId, treeStage, treeLevel, std::move(rewardKeys))), std::move(callback));
}
Factory::Request Factory::Adventures_Complete(const Text& treeId, Callback callback) {
    return CreateNetworkRequest(Config::Post(Concat("adventure/", treeId, "/complete")), std::move(callback));
}
Factory::Request Factory::Adventures_LivesReset(const Text& treeId, Callback callback) {
    // The tree's id travels in the body, as TreeKey, because this route has no place for it,
    // unlike the other adventure routes here.
    auto request = Make<AdventuresLivesResetRequest>();
    request->TreeKey = treeId;
    return CreateNetworkRequest(Config::Post("adventure/lives/reset", request), std::move(callback));
}
Factory::Request Factory::Masters_AutoExchange(std::vector<int> collections, Callback callback) {
    auto request = Make<AutoExchangeRequest>();
    // The method has its own copy of the list and can move it into the request; the caller's list
    // isn't touched unless the caller moved it in.
    request->UpgradeableCollectionIds = std::move(collections);
    return CreateNetworkRequest(Config::Post("masters/auto-exchange", request), std::move(callback));
}

// ---- The inbox, possessions, words ----

Factory::Request Factory::Inbox_UnclaimedRewards(const Text& version, CallbackOf<LexaroUnclaimedRewardsResponse> callback, Priority priority) {
    // The version is a part of the path here, not a parameter as in CommodityManifestConfig, so it
    // can't simply be left out.
    return CreateNetworkRequest<LexaroUnclaimedRewardsResponse>(Config::Get("inbox/unclaimed/" + version, priority), std::move(callback));
}
Factory::Request Factory::Inbox_Claim(const Text& inboxId, CallbackOf<ClaimRewardResponse> callback) {
    // A single claim names its reward in the route and has no body. Inbox_ClaimMultiple sends its
    // ids in a record, and its answer is a different type, so the two callbacks can't be
    // exchanged.
    return CreateNetworkRequest<ClaimRewardResponse>(Config::Post("inbox/claim/" + inboxId), std::move(callback));
}
Factory::Request Factory::Inbox_ClaimMultiple(std::vector<Text> rewardInboxIds, CallbackOf<ClaimMultipleRewardsResponse> callback) {
    auto request = Make<ClaimMultipleRewardsRequest>();
    request->InboxIds = std::move(rewardInboxIds);
    return CreateNetworkRequest<ClaimMultipleRewardsResponse>(Config::Post("inbox/claim-multiple", request), std::move(callback));
}
Factory::Request Factory::Inbox_GetTickets(CallbackOf<LexaroRewardInboxSubscriberTicketsResponse> callback, Priority priority) {
    return CreateNetworkRequest<LexaroRewardInboxSubscriberTicketsResponse>(Config::Get("inbox/subscriber/tickets", priority), std::move(callback));
}
Factory::Request Factory::Inbox_ClaimTickets(CallbackOf<LexaroRewardInboxSubscriberTicketRedeemResponse> callback) {
    // The route has no id and the call no body, so the caller can't choose among the tickets.
    return CreateNetworkRequest<LexaroRewardInboxSubscriberTicketRedeemResponse>(Config::Post("inbox/subscriber/claim/tickets"), std::move(callback));
}
Factory::Request Factory::Inventory_Adjust(Ref<CommodityCreditRequest> request, Callback callback) {
    return CreateNetworkRequest(Config::Post("inventory/adjust", request), std::move(callback));
}
Factory::Request Factory::DefineGameWords(const Text& locale, const std::vector<Text>& words, CallbackOf<WordDefinitionResponse> callback) {
    // The words are joined before they are escaped, so CAT and DOG become "CAT,DOG" and then one
    // escaped piece at the end of the path. The locale goes in as it is and must already fit into
    // a path. Api::DefineWords describes the same route and has to change along with this one.
    return CreateNetworkRequest<WordDefinitionResponse>(Config::Get(Concat("definitions/", locale, '/', UrlEscape(Join(words, ",")))), std::move(callback));
}

}
