/*
 * Wraps two calls to the server, one that sends gifts and one that asks for the gifting status,
 * behind plain callbacks. Both go out with high priority through the network service, log the
 * error message if the request fails, and then hand the result to the caller. The class adds no
 * fields, so the answers need no pointer back to it.
 */
#include "social/friends/gifting_service.h"

#include "platform/network/harbix_network_request_factory.h"
#include "social/api/records/gift_routes.h"

namespace Lexaro {

void GiftingService::SendGifts(const std::vector<int>& recipients, Answer<bool> callback) {
    // The set drops duplicates and sorts the ids, so {7, 3, 7} is sent as {3, 7}.
    const std::set<int> recipientIds(recipients.begin(), recipients.end());
    if (recipientIds.empty()) return LogInfo().Message("SendGifts failed - No recipients");
    auto request = Make<SendGiftsRequest>();
    request->RecipientIds.assign(recipientIds.begin(), recipientIds.end());
    auto onAnswer = [callback = std::move(callback)](const Ref<Response>& answer) mutable {
        if (!answer->IsSuccess) {
            Log::Info("SendGifts failed", {{"error", answer->Error ? answer->Error->Message : Text()}});
        }
        if (callback) callback(answer->IsSuccess);
    };
    Service<INetworkRequestService>()->SendNetworkRequest(
        Api::SendGifts(request).At(NetworkRequestPriority::High), std::move(onAnswer));
}

void GiftingService::GetStatus(Function<void(const Ref<GiftingStatusResponse>&)> callback) {
    auto onAnswer = [callback = std::move(callback)](const Ref<ResponseOf<GiftingStatusResponse>>& answer) {
        if (!answer->IsSuccess) {
            Log::Info(
                "GetGiftingStatus failed", {{"error", answer->Error ? answer->Error->Message : Text()}});
        }
        callback(answer->Data);
    };
    Service<INetworkRequestService>()->SendNetworkRequest(
        Api::GetGiftingStatus().At(NetworkRequestPriority::High), std::move(onAnswer));
}

}
