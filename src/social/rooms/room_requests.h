// How game rooms speak to the server, and to analytics.
#pragma once
#include "framework/shell/api/loading_screen_service.h"
#include "platform/network/harbix_network_request_factory.h"
#include "social/api/enums/game_rooms.h"

namespace Lexaro {

struct GameRoomResponse;

void OpenRoomErrorPopup(const Ref<Error>& error);

// The answer's data, unless the asker is gone. Null, and why, for a failure.
template <class Data>
void AskAboutRoom(Weak<Tracked> asker, TypedRequest<Data> request,
    std::type_identity_t<Function<void(Ref<Data>, Ref<Error>)>> take) {
    auto answered = [asker, take = std::move(take)](const Ref<ResponseOf<Data>>& answer) {
        if (asker) take(answer->IsSuccess ? answer->Data : nullptr, answer->Error);
    };
    Service<INetworkRequestService>()->SendNetworkRequest(std::move(request), std::move(answered));
}

// The player waits for it behind the loading screen. When he gives up, that is a failure, whatever the server says later.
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

// The same, for what changes a room. The player is told of a failure after `done` has heard of it.
void ChangeRoom(Weak<Tracked> asker, TypedRequest<GameRoomResponse> request,
    Function<void(Ref<GameRoomResponse>, bool success)> done);

// The list of the lobby in which a room was found.
struct SectionRoomDetails {
    const char *FlowName, *InteractionObject;
    GameRoomRegistrationContext RegistrationContext;
};
inline constexpr SectionRoomDetails SearchSectionRoomDetails{
    "search_game_room_results", "result_game_room", GameRoomRegistrationContext::SEARCH},
    FeaturedSectionRoomDetails{
        "join_feature_game_room", "feature_game_room", GameRoomRegistrationContext::FEATURED},
    MoreRoomsSectionRoomDetails{"join_more_game_rooms", "game_room", GameRoomRegistrationContext::UNKNOWN};

struct RoomScreen {
    Text Id, Name, Subcategory;
    Text PreviousName, PreviousCategory = "game_rooms";

    // without a tap: it is shown
    void Track(const Text& flow, int order, const Text& tapped = nullptr) const;
};

}
