// The game server's routes, by feature. A method makes one request; whoever wants it sent queues it:
//
//   _network->QueueNetworkRequest(_requests->Challenges_Get([this](auto answer) { … }));
#pragma once
#include "platform/network/harbix_network_request_factory.h"

namespace Kindrel {
// These records belong to another namespace. Declared among those of Lexaro below, they would be
// new types that have nothing to do with the real ones.
struct BlockListIdsResponse;
struct ClaimRewardResponse;
struct CommodityCreditRequest;
struct TreeClimbRewardResponse;
}

namespace Lexaro {

// Declarations are enough, as the methods below just name the records as template arguments.
// Whoever fills a request or reads an answer has to include the header that defines the record.
struct AssetBundlesGetRequest;
struct AssetBundlesGetResponse;
struct ChallengeAcknowledgedResponse;
struct ChallengeDismissResponse;
struct ChallengesGetResponse;
struct ChatRoomCountRequest;
struct ChatRoomCountResponse;
struct ClaimMultipleRewardsResponse;
struct DailyPointsManifestResponse;
struct GiftingStatusResponse;
struct HideMessageRequest;
struct InitResponse;
struct LexaroExpressResponse;
struct LexaroRewardInboxSubscriberTicketRedeemResponse;
struct LexaroRewardInboxSubscriberTicketsResponse;
struct LexaroTreeClimbAcknowledgeResponse;
struct LexaroTreeClimbGauntletResponse;
struct LexaroTreeClimbResponse;
struct LexaroUnclaimedRewardsResponse;
struct MuteListResponse;
struct MutedRoomsResponse;
struct PayAheadRequest;
struct PurchaseChallengeProgressRequest;
struct ReadMessagesRequest;
struct ReadMessagesResponse;
struct SendGiftsRequest;
struct SendMessageRequest;
struct SendMessageResponse;
struct SendQuickReactionRequest;
struct SendQuickReactionResponse;
struct WhiteListResponse;
struct WordDefinitionResponse;

// Adds the game's own routes to those of the base class. It has no fields, so calls don't depend
// on one another and need no order. Methods that take a Priority leave that choice to the caller;
// for the others it is settled in the .cpp, by a fixed value or by the default of the
// configuration.
class LexaroNetworkRequestFactory : public HarbixNetworkRequestFactory {
public:
    using Request = Ref<NetworkRequest>;
    using Priority = NetworkRequestPriority;
    using Callback = ResponseCallback;
    // Ties a callback to the record it expects, so a handler for the wrong answer doesn't compile.
    template <class M>
    using CallbackOf = ResponseCallbackOf<M>;

    // ---- Configuration: the sender says what the answer is ----

    static NetworkRequestConfig GetConfigSettingsRequestConfig(Priority priority, int userId);  // 0: of nobody
    // Pass an empty version to ask without one.
    static NetworkRequestConfig CommodityManifestConfig(const Text& version);
    Request GetAssetBundleVersions(Ref<AssetBundlesGetRequest> request, CallbackOf<AssetBundlesGetResponse> callback, Priority priority);
    Request GetDailyPointChestManifest(CallbackOf<DailyPointsManifestResponse> callback);

    // ---- Other players ----

    Request GetBlockList(CallbackOf<BlockListIdsResponse> callback, Priority priority);
    // The callback gets no typed answer, so the changed list isn't handed over here; GetBlockList
    // reads it.
    Request BlockUser(int userId, Callback callback);
    Request UnblockUser(int userId, Callback callback);
    Request GetMuteList(CallbackOf<MuteListResponse> callback, Priority priority);
    // Mutes a player. A whole room is muted with ChatRoom_MuteRoom, which has a route and a list
    // of its own.
    Request MuteUser(int userId, Callback callback);
    Request UnmuteUser(int userId, Callback callback);
    Request GetWhiteListedUsers(CallbackOf<WhiteListResponse> callback, Priority priority);
    // The flag changes the route alone: it adds "/profile" after the user's id.
    Request Chat_Report(int userId, bool fromProfile, Callback callback);
    Request SendGifts(Ref<SendGiftsRequest> request, Callback callback);
    Request GetGiftingStatus(CallbackOf<GiftingStatusResponse> callback);
    Request UpdateUserDeviceToken(Callback callback);  // this device is the one the player uses

    // ---- Chat rooms ----

    Request ChatRoom_GetMessageFactories(CallbackOf<InitResponse> callback);
    Request ChatRoom_ReadMessages(Ref<ReadMessagesRequest> request, CallbackOf<ReadMessagesResponse> callback);
    Request ChatRoom_SendMessage(Ref<SendMessageRequest> request, CallbackOf<SendMessageResponse> callback);
    Request ChatRoom_GetCount(Ref<ChatRoomCountRequest> request, CallbackOf<ChatRoomCountResponse> callback);
    Request ChatRoom_MuteRoom(const Text& roomId, Callback callback);
    Request ChatRoom_UnMuteRoom(const Text& roomId, Callback callback);
    Request ChatRoom_GetMutedRoomList(CallbackOf<MutedRoomsResponse> callback, Priority priority);
    Request ChatRoom_SendQuickReaction(Ref<SendQuickReactionRequest> request, CallbackOf<SendQuickReactionResponse> callback);
    // The request must identify the message, since the route doesn't.
    Request ChatRoom_HideMessage(Ref<HideMessageRequest> request, Callback callback);

    // ---- Challenges ----

    Request Challenges_Get(CallbackOf<ChallengesGetResponse> callback);
    // Joins the id and the progress with a slash and calls the overload below.
    Request Challenges_Acknowledge(const Text& challengeId, int progress, CallbackOf<ChallengeAcknowledgedResponse> callback, Priority priority);
    // The id may already end in a progress, as in "abc/3".
    Request Challenges_Acknowledge(const Text& challengeId, CallbackOf<ChallengeAcknowledgedResponse> callback, Priority priority);
    // The text is used as the rest of the route, without escaping.
    Request Challenges_Dismiss(const Text& challengeId, CallbackOf<ChallengeDismissResponse> callback);
    // Pass the bare id here and to Challenges_Dismiss_Ads; they add their own suffix and then go
    // through Challenges_Dismiss.
    Request Challenges_DismissToInbox(const Text& challengeId, CallbackOf<ChallengeDismissResponse> callback);
    Request Challenges_Dismiss_Ads(const Text& challengeId, CallbackOf<ChallengeDismissResponse> callback);
    // Answers with the type that Challenges_Get uses, not with one for the single challenge.
    Request Challenges_Extend(const Text& challengeId, CallbackOf<ChallengesGetResponse> callback);
    Request Challenges_Progress(const Text& challengeId, Ref<PurchaseChallengeProgressRequest> request, CallbackOf<ChallengesGetResponse> callback);

    // ---- Ladders ----

    Request LexaroExpress_List(CallbackOf<LexaroExpressResponse> callback);
    Request Adventures_Acknowledge(const Text& treeId, Callback callback);
    Request Adventures_Claim(const Text& treeId, const Text& rewardKey, CallbackOf<TreeClimbRewardResponse> callback);
    // The level comes before the stage. Both are ints, so swapped arguments compile and claim from
    // the wrong place.
    Request Adventures_ClaimMultiple(const Text& treeId, std::vector<Text> rewardKeys, int treeLevel, int treeStage, CallbackOf<TreeClimbRewardResponse> callback);
    Request Adventures_Complete(const Text& treeId, Callback callback);
    Request Adventures_LivesReset(const Text& treeId, Callback callback);
    // The list is taken by value; a caller that is done with its own can move it in.
    Request Masters_AutoExchange(std::vector<int> collections, Callback callback);

    // ---- The inbox, possessions, words ----

    Request Inbox_UnclaimedRewards(const Text& version, CallbackOf<LexaroUnclaimedRewardsResponse> callback, Priority priority);
    Request Inbox_Claim(const Text& inboxId, CallbackOf<ClaimRewardResponse> callback);
    // The ids are moved on into the request's body, so their number doesn't lengthen the route.
    Request Inbox_ClaimMultiple(std::vector<Text> rewardInboxIds, CallbackOf<ClaimMultipleRewardsResponse> callback);
    Request Inbox_GetTickets(CallbackOf<LexaroRewardInboxSubscriberTicketsResponse> callback, Priority priority);
    Request Inbox_ClaimTickets(CallbackOf<LexaroRewardInboxSubscriberTicketRedeemResponse> callback);
    Request Inventory_Adjust(Ref<CommodityCreditRequest> request, Callback callback);
    // The words share one path segment with commas between them, so a word with a comma of its own
    // couldn't be told from two words.
    Request DefineGameWords(const Text& locale, const std::vector<Text>& words, CallbackOf<WordDefinitionResponse> callback);
};

}
