/*
 * Sends changes of the signed-in player's profile and picture to the server. Each of the three
 * public functions first throws if nobody is signed in, and the callback isn't called then. Errors
 * in the server's answer reach the callback, where null means success.
 */
#include "spare/profile_changes.h"

#include "platform/foundation/api/records/users.h"
#include "platform/foundation/domain_events.h"
#include "platform/network/network_service.h"
#include "social/api/records/player_routes.h"

namespace Kindrel {

static void RequiresUserLoggedIn() {
    if (!Service<UserService>()->IsLoggedIn()) throw InvalidOperation("Nobody is signed in");
}

void UpdateProfile(const ProfileChange& change, UserService::ErrorCallback callback) {
    RequiresUserLoggedIn();
    auto request = Make<UserUpdateRequest>();
    request->PromotedBuddiesEnabled = change.PromotedBuddiesEnabled;
    request->PresenceEnabled = change.PresenceEnabled;
    // The test is whether a value is present, so switching a flag off counts as a change.
    bool isEmpty = !change.PromotedBuddiesEnabled && !change.PresenceEnabled;
    for (auto [wish, field] : {std::pair(&change.Name, &request->Name),
             {&change.DisplayName, &request->DisplayName}, {&change.Password, &request->Password}}) {
        // An empty wish leaves the request's field unset, which stands for no change.
        if (wish->Empty()) continue;
        *field = *wish;
        isEmpty = false;
    }
    if (isEmpty) return callback(nullptr);
    Service<UserService>()->Update(request, std::move(callback));
}

void UpdatePicture(Bytes image, UserService::ErrorCallback callback) {
    RequiresUserLoggedIn();
    auto upload = Make<ImageUpload>();
    upload->ImageStream = std::move(image);
    Service<NetworkService>()->QueueNetworkRequest(
        NetworkRequestFactory::CreateNetworkRequest(Api::SetPicture(upload),
            [callback = std::move(callback)](const auto& answer) { callback(answer->Error); }));
}

void RemovePicture(UserService::ErrorCallback callback) {
    RequiresUserLoggedIn();
    Service<NetworkService>()->QueueNetworkRequest(NetworkRequestFactory::CreateNetworkRequest(
        Api::DeletePicture(), [callback = std::move(callback)](const auto& answer) {
            // The event is raised before the callback is called, and only after a successful
            // deletion. A failure goes to the callback alone.
            if (answer->IsSuccess) DomainEvents::Raise(UserPictureUpdatedEvent());
            callback(answer->Error);
        }));
}

}
