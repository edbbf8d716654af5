// Requests to the platform's servers that this client doesn't send and this game's own server doesn't answer.
#pragma once
#include "modes/api/records/challenges.h"
#include "platform/foundation/api/endpoint.h"
#include "platform/foundation/api/records/content.h"
#include "platform/foundation/api/records/errors_and_events.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/api/records/messages.h"
#include "platform/foundation/api/records/sign_in.h"
#include "platform/foundation/api/records/store.h"
#include "social/api/records/direct_chat.h"
#include "social/api/records/invites.h"
#include "social/api/records/reactions.h"
#include "spare/records/modes.h"
#include "spare/records/platform.h"
#include "spare/records/purchases.h"
#include "spare/records/social.h"
#include "spare/records/users.h"

namespace Lexaro::Api {

// ---- Players ----

inline constexpr Endpoint<void, UserLoginResponse> GetTestUser{Get, "heartbeat/test"};
// Names neither a request record nor a response record, so the parameter alone tells which buddy
// is meant.
inline constexpr Endpoint<> DeleteBuddy{Delete, "me/buddies"};  // parameter: "buddiesUserId"
// Both endpoints have the same path and response type, and differ only in the method: Get reads,
// Post refreshes.
inline constexpr Endpoint<void, SuggestedUsersResponse> GetSuggestedUsers{Get, "suggestedusers"},
    RefreshSuggestedUsers{Post, "suggestedusers"};
// Paired in the same way as the suggested users above.
inline constexpr Endpoint<void, PlayAFriendResponse> GetPlayAFriend{Get, "suggestedplayers/playafriend"},
    RefreshPlayAFriend{Post, "suggestedplayers/playafriend"};
// There is no request record, so the call can't name single challenges.
inline constexpr Endpoint<void, MultiChallengeDismissResponse> DismissCompletedChallenges{
    Put, "challenges/dismisscompleted"};

// ---- Chats between two players ----

inline constexpr Endpoint<ChatsListRequest, ChatsListResponse> CountChats{Post, "chat/count"},
    ListChats{Post, "chat/list"};
// The argument of the call takes the place of "{}". GetChat("list") would have the path of
// ListChats, and only the method would tell them apart. The response of both is the list of
// messages itself, not a record around it.
inline constexpr Endpoint<void, std::vector<Ref<Message>>> ReadChat{Get, "chat/read/{}"},
    GetChat{Get, "chat/{}"};  // parameter: "beforeMessageId" or "afterMessageId"
// The response is a single message, not a list as in GetChat.
inline constexpr Endpoint<MessageCreateRequest, Message> CreateChatMessage{Post, "chat/create"};
inline constexpr Endpoint<QuickReactionSendRequest> SendQuickReaction{Post, "quickreactions/send"};
inline constexpr Endpoint<QuickReactionMarkSeenRequest> MarkQuickReactionSeen{
    Post, "quickreactions/markseen"};
// Uses Post although it reads, and sends its question as a record. Unlike the two endpoints above,
// it has a response type.
inline constexpr Endpoint<QuickReactionRequest, QuickReactionResponse> GetQuickReactions{
    Post, "quickreactions/get"};

// ---- The store, and requests for developers ----

// Parameter: "version".
inline constexpr Endpoint<void, ProductIdsResponseDto> GetProductIds{Get, "store/productids"};
// The new time travels as a parameter, and the request has no record.
inline constexpr Endpoint<> SetServerTime{Post, "debug-menu/set-time"};  // parameter: "newDateTicks"
inline constexpr Endpoint<void, UserQaInfoDto> GetUserQaInfo{Get, "debug-menu/qa-info"};
// Both have the parameter "fileName".
inline constexpr Endpoint<void, StringResponse> GetLogUploadUrl{Post, "debug-menu/upload-log-presigned-url"},
    GetNetworkDataUploadUrl{Post, "debug-menu/generate-cnd-data-presigned-url"};
// Its path pairs with that of GetLogUploadUrl. That one takes a file name and answers with a
// string, while this one sends a record and names no response type.
inline constexpr Endpoint<DebugClientLogRequest> ConfirmLogUpload{Post, "debug-menu/confirm-upload-log"};
// The same counterpart for GetNetworkDataUploadUrl, with a request record of its own.
inline constexpr Endpoint<ClientNetworkDiagnosticsDataRequest> ConfirmNetworkDataUpload{
    Post, "debug-menu/confirm-upload-cnd-data"};
// Has no response type, so it gives the caller no details of the branch, as the refresh below
// does.
inline constexpr Endpoint<> VerifyAutoConfigBranch{Get, "debug-menu/ac-branch/verify/{}"};
// For example, RefreshAutoConfigBranch("beta") puts to "debug-menu/ac-branch/refresh/beta".
inline constexpr Endpoint<void, AutoConfigBranchInfo> RefreshAutoConfigBranch{
    Put, "debug-menu/ac-branch/refresh/{}"};

}
