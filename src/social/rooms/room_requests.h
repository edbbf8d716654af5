// Requests about game rooms, and reports about their screens.
#pragma once
#include "framework/shell/api/loading_screen_service.h"
#include "platform/network/harbix_network_request_factory.h"
#include "social/api/enums/game_rooms.h"

namespace Lexaro {

struct GameRoomResponse;

// If `error` is null, the popup says that the server couldn't be reached.
void OpenRoomErrorPopup(const Ref<Error>& error);

// Sends a request, and calls `take` with the answer's data, or with null and the error. `take` isn't called
// if `asker` has been destroyed in the meantime.
template <class Data>
void AskAboutRoom(Weak<Tracked> asker, TypedRequest<Data> request,
    std::type_identity_t<Function<void(Ref<Data>, Ref<Error>)>> take) {
    auto answered = [asker, take = std::move(take)](const Ref<ResponseOf<Data>>& answer) {
        if (asker) take(answer->IsSuccess ? answer->Data : nullptr, answer->Error);
    };
    Service<INetworkRequestService>()->SendNetworkRequest(std::move(request), std::move(answered));
}

// Sends a request while the player waits behind the loading screen. If the player cancels, `take` gets a
// failure, and the server's answer is ignored.
template <class Data>
void AwaitFromRoom(Weak<Tracked> asker, TypedRequest<Data> request,
    std::type_identity_t<Answer<Ref<ResponseOf<Data>>>> take) {
    struct Wait : Object {
        Answer<Ref<ResponseOf<Data>>> take;
    };
    auto wait = Make<Wait>();
    wait->take = std::move(take);
    auto end = [asker, wait](const Ref<ResponseOf<Data>>& response) {
        Service<ILoadingScreenService>()->StopLoading(wait.Get());
        auto take = std::exchange(wait->take, nullptr);
        if (!asker) {
            take.Forget();
        } else if (take) {
            take(response);
        }
    };
    auto giveUp = [end] { end(FailedAnswer<Ref<ResponseOf<Data>>>::Value()); };
    Service<ILoadingScreenService>()->StartLoading(wait.Get(), giveUp, LoadingScreenType::SERVER);
    Service<INetworkRequestService>()->SendNetworkRequest(std::move(request), end);
}

// Like AwaitFromRoom, for a request that changes a room. If the request fails, `done` is called first, and
// then the player sees the error.
void ChangeRoom(Weak<Tracked> asker, TypedRequest<GameRoomResponse> request,
    Function<void(Ref<GameRoomResponse>, bool success)> done);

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

    // Reports what the player has tapped or, without `tapped`, that the screen was shown.
    void Track(const Text& flow, int order, const Text& tapped = nullptr) const;
};

}
