// The popup with the weekly rankings of a game room.
#include "engine/parts.h"
#include "framework/shell/api/navigation_service.h"
#include "social/api/records/game_room_routes.h"
#include "social/api/records/settings.h"
#include "social/leaderboards/weekly_boards.h"
#include "social/rooms/register.h"
#include "social/rooms/room_popup.h"

namespace Lexaro {

namespace {

class GameRoomLeaderboardPopup final : public RoomPopup {
    // Accepting the popup leads to the lobby of the same room.
    void OnOutroAfterAcceptComplete() override {
        Service<INavigationService>()->Navigate(NavigationViews::POPUP_GAME_ROOM_LOBBY, Room().Id);
    }

    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _boards);
        RoomPopup::Fields(binder);
    }
    void ProcessConfig() override {
        RoomPopup::ProcessConfig();
        auto boards = Make<WeeklyBoardsModel>();
        // The id keeps the boards of different rooms apart: room 12 gets
        // "game-room-12-leaderboards".
        boards->CacheName = Concat("game-room-", Room().Id, "-leaderboards");
        boards->StaleSeconds = Settings::GameRoomsLeaderboardStaleTime();
        // The boards model calls this to load a period. Only "current" asks for the running week,
        // and any other value gets the last one.
        boards->SendRequest = [this](const Text& period, WeeklyBoardsModel::Callback onAnswer) {
            auto& route = period == "current" ? Api::GetRoomStandings : Api::GetLastRoomStandings;
            RequestRoomData(this, route(Room().Id), std::move(onAnswer));
        };
        // Closes this popup before the error is shown, since it has no rankings to offer.
        boards->OnUnavailable = [this](const Ref<Error>& error) {
            Cancel();
            OpenRoomErrorPopup(error);
        };
        _boards.Set(boards);
    }

    Observable<Ref<WeeklyBoardsModel>> _boards;
};

}

void RegisterRoomLeaderboard() {
    REGISTER_PARTS(GameRoomLeaderboardPopup);
}

}
