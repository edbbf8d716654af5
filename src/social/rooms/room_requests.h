// Requests about game rooms, and reports about their screens.
#pragma once
#include "framework/shell/api/loading_screen_service.h"
#include "platform/network/harbix_network_request_factory.h"
#include "social/api/enums/game_rooms.h"

namespace Lexaro {

struct GameRoomResponse;

// If `error` is null, the popup says that the server couldn't be reached.
void OpenRoomErrorPopup(const Ref<Error>& error);

// Sends a request, and calls `onAnswer` with the answer's data, or with null and the error. `onAnswer` isn't
// called if `sender` has been destroyed in the meantime.
template <class Data>
void RequestRoomData(Weak<Tracked> sender, TypedRequest<Data> request,
    std::type_identity_t<Function<void(Ref<Data>, Ref<Error>)>> onAnswer) {
    auto onResponse = [sender, onAnswer = std::move(onAnswer)](const Ref<ResponseOf<Data>>& response) {
        if (sender) onAnswer(response->IsSuccess ? response->Data : nullptr, response->Error);
    };
    Service<INetworkRequestService>()->SendNetworkRequest(std::move(request), std::move(onResponse));
}

// Sends a request while the player waits behind the loading screen. If the player cancels, `onAnswer` gets a
// failure, and the server's answer is ignored. If `sender` has been destroyed, `onAnswer` isn't called.
template <class Data>
void RequestBehindLoadingScreen(Weak<Tracked> sender, TypedRequest<Data> request,
    std::type_identity_t<Answer<Ref<ResponseOf<Data>>>> onAnswer) {
    struct PendingAnswer : Object {
        Answer<Ref<ResponseOf<Data>>> callback;  // empty once it was called
    };
    auto pending = Make<PendingAnswer>();
    pending->callback = std::move(onAnswer);
    auto complete = [sender, pending](const Ref<ResponseOf<Data>>& response) {
        Service<ILoadingScreenService>()->StopLoading(pending.Get());
        auto callback = std::exchange(pending->callback, nullptr);
        if (!sender) {
            callback.Forget();
        } else if (callback) {
            callback(response);
        }
    };
    auto giveUp = [complete] { complete(FailedAnswer<Ref<ResponseOf<Data>>>::Value()); };
    Service<ILoadingScreenService>()->StartLoading(pending.Get(), giveUp, LoadingScreenType::SERVER);
    Service<INetworkRequestService>()->SendNetworkRequest(std::move(request), complete);
}

// Sends a request that changes a room, while the player waits behind the loading screen. If the request
// fails, `onDone` is called first, and then the player sees the error.
void ChangeRoom(Weak<Tracked> sender, TypedRequest<GameRoomResponse> request,
    Function<void(Ref<GameRoomResponse>, bool success)> onDone);

// Tells in which list of the lobby the player has found a room: for reports, and for the request to join.
struct SectionRoomDetails {
    const char *FlowName, *InteractionObject;
    GameRoomRegistrationContext RegistrationContext;
};
inline constexpr SectionRoomDetails SearchSectionRoomDetails{
    "search_game_room_results", "result_game_room", GameRoomRegistrationContext::SEARCH};
inline constexpr SectionRoomDetails FeaturedSectionRoomDetails{
    "join_feature_game_room", "feature_game_room", GameRoomRegistrationContext::FEATURED};
inline constexpr SectionRoomDetails MoreRoomsSectionRoomDetails{
    "join_more_game_rooms", "game_room", GameRoomRegistrationContext::UNKNOWN};

// A screen about game rooms, as reports describe it.
struct RoomScreen {
    Text Id, Name, Subcategory;
    Text PreviousName, PreviousCategory = "game_rooms";

    // Reports what the player has tapped or, without `tapped`, that the screen was shown. `order` is the
    // number of the step in the flow.
    void Track(const Text& flow, int order, const Text& tapped = nullptr);
};

}
