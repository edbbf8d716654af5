// "Game rooms" are groups of players with a chat and tournaments of their own; "clubs" in the rating and in locks.
// Knows every room that has been heard of, joins and leaves them, and leads to their screens.
#pragma once
#include "app/lobby/api/home_lobby_service.h"
#include "framework/mvvm/of_player.h"
#include "framework/shell/api/popup_config.h"
#include "metagame/api/feature_enabled_helper.h"
#include "social/rooms/game_room_controller.h"
#include "social/rooms/rooms_lobby.h"

namespace Lexaro {

struct RoomsOfPlayer {
    OrderedMap<Text, Ref<GameRoomController>> _gameRooms;
    Ref<GameRoomsLobby> _lobby;  // answers that are still to come end with it
    std::unique_ptr<FeatureEnabledHelper> _gate;
    Connections _connections;
};

class GameRoomsService final : public BaseService,
                               OfPlayer<RoomsOfPlayer>,
                               public IGameRoomsService,
                               public IHomeLobbyPipCounter,
                               public Tracked {
public:
    bool IsConfigEnabled() const override;
    bool IsInFooter() const override;
    int GetLobbyPipCount() const override;  // his rooms with something new, and their new tournaments
    void TellPipCount() const;
    void MarkTournamentsSeen();

    Ref<GameRoomController> GetOrCreateController(const Text& id);  // one that is new asks the server
    Ref<GameRoomController> GetOrCreateController(const GameRoomDto& dto);
    Ref<GameRoomModel> GetOrCreateGameRoom(const Text& id) override {
        return GetOrCreateController(id)->Model;
    }
    const Ref<GameRoomsLobby>& Lobby() const { return _lobby; }

    // and opens it
    void Join(const Text& id, GameRoomRegistrationContext context, Answer<bool> joined = nullptr);
    void Leave(const Text& id);
    void AcceptInvitation(const Text& id, Answer<bool> joined) override {
        Join(id, GameRoomRegistrationContext::INVITE, std::move(joined));
    }
    void DeclineInvitation(const Text& id) override;

    void OpenGameRoom(
        const Text& id, const Text& previousScreen, const Text& previousCategory = "game_rooms");
    void OpenTournament(const Text& id) override;
    Text FindRoomOfTournament(const Text& id) const;  // none while nothing has told of it
    void NavigateToGameRoomsLobby();
    Ref<PopupConfig> UnlessLocked(Ref<PopupConfig> popup) const;  // null while there are no rooms at all

private:
    void Init() override;
    void AddConsoleCommands();
    void OnUserBanned(const Text& id);
    void UpdateTurnCounters();
    std::set<Text> NewTournaments() const;
};

}
