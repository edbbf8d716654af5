#include "platform/foundation/api/records/account_routes.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/domain_events.h"
#include "platform/network/network_service.h"
#include "platform/services/user_service.h"

namespace Kindrel {

// An empty `sent` changes nothing. Returns whether there is a new value.
static bool ReplaceIfSent(Text& value, const Text& sent) {
    if (sent.Empty() || sent == value) return false;
    value = sent;
    return true;
}

Ref<NetworkRequest> UserService::Update(Ref<UserUpdateRequest> request, ErrorCallback callback) {
    RequiresUserLoggedIn();
    auto onAnswer = [self = Weak(this), request, callback = std::move(callback)](
                        const Ref<ResponseOf<UserUpdateResponse>>& answer) {
        if (answer->IsSuccess && self->User) {
            auto& user = *self->User;
            const bool hasNewName = ReplaceIfSent(user.Name, request->Name);
            const bool hasNewDisplayName = ReplaceIfSent(user.DisplayName, request->DisplayName);
            const bool hasNewEmail = ReplaceIfSent(user.Email, request->Email);
            const bool isLinked = !request->FacebookAccessToken.Empty();
            if (hasNewEmail || isLinked) user.IsGuest = false;
            if (hasNewName || hasNewDisplayName || hasNewEmail || isLinked) self->UserInfoUpdated();
            auto awards = answer->Data ? answer->Data->FacebookConnectInventives : nullptr;
            if (awards && !awards->Adjustments.empty()) {
                DomainEvents::Raise(UserReceivedFacebookConnectAwardsEvent{awards->Adjustments});
            }
        }
        callback(answer->Error);
    };
    auto networkRequest = NetworkRequestFactory::CreateNetworkRequest(
        Api::UpdateUser(request).At(NetworkRequestPriority::Alone), std::move(onAnswer));
    _network->QueueNetworkRequest(networkRequest);
    return networkRequest;
}

}
