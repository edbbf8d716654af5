#include "platform/foundation/api/records/account_routes.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/domain_events.h"
#include "platform/foundation/errors.h"
#include "platform/network/network_service.h"
#include "platform/services/user_service.h"

namespace Kindrel {

static bool Replace(Text& known, const Text& sent) {
    if (sent.Empty() || sent == known) return false;
    known = sent;
    return true;
}

Ref<NetworkRequest> UserService::Update(Ref<UserUpdateRequest> request, Done callback) {
    RequiresUserLoggedIn();
    auto take = [self = Weak(this), request, callback = std::move(callback)](
                    const Ref<ResponseOf<UserUpdateResponse>>& answer) {
        if (answer->IsSuccess && self->User) {
            auto& user = *self->User;
            const bool named = Replace(user.Name, request->Name),
                       shown = Replace(user.DisplayName, request->DisplayName),
                       reachable = Replace(user.Email, request->Email),
                       isLinked = !request->FacebookAccessToken.Empty();
            if (reachable || isLinked) user.IsGuest = false;
            if (named || shown || reachable || isLinked) self->UserInfoUpdated();
            auto awards = answer->Data ? answer->Data->FacebookConnectInventives : nullptr;
            if (awards && !awards->Adjustments.empty()) {
                DomainEvents::Raise(UserReceivedFacebookConnectAwardsEvent{awards->Adjustments});
            }
        }
        callback(answer->Error);
    };
    auto sent = NetworkRequestFactory::CreateNetworkRequest(
        Api::UpdateUser(request).At(NetworkRequestPriority::Alone), std::move(take));
    _network->QueueNetworkRequest(sent);
    return sent;
}

}
