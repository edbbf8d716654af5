// Knows all game rooms that have been loaded, joins and leaves them, and opens their screens. A game room is
// a group of players with its own chat and tournaments.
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
    // Replaced when the client restarts. After that, answers to older requests are ignored.
    Ref<GameRoomsLobby> _lobby;
    std::unique_ptr<FeatureEnabledHelper> _featureGate;
};

class GameRoomsService final : public BaseService,
                               OfPlayer<RoomsOfPlayer>,
                               public IGameRoomsService,
                               public IHomeLobbyPipCounter,
                               public Tracked {
public:
    bool IsConfigEnabled() const override;
    bool IsInFooter() const override;
    // Counts the player's rooms with new messages, and the new special tournaments in all of them.
    int GetLobbyPipCount() const override;
    void UpdatePipCount();
    void MarkTournamentsSeen();

    // A room that isn't known yet is created. With an id, its data is requested from the server.
    Ref<GameRoomController> GetOrCreateController(const Text& id);
    Ref<GameRoomController> GetOrCreateController(const GameRoomDto& dto);
    Ref<GameRoomModel> GetOrCreateGameRoom(const Text& id) override {
        return GetOrCreateController(id)->Model;
    }
    const Ref<GameRoomsLobby>& Lobby() const { return _lobby; }

    // Joins the room and opens its screen.
    void Join(const Text& id, GameRoomRegistrationContext context, Answer<bool> onJoined = nullptr);
    void Leave(const Text& id);
    void AcceptInvitation(const Text& id, Answer<bool> onJoined) override {
        Join(id, GameRoomRegistrationContext::INVITE, std::move(onJoined));
    }
    void DeclineInvitation(const Text& id) override;

    void OpenGameRoom(
        const Text& id, const Text& previousScreen, const Text& previousCategory = "game_rooms");
    void OpenTournament(const Text& id) override;
    // Looks in the loaded rooms and the player's games. Returns an absent text if it finds nothing.
    Text FindRoomOfTournament(const Text& id) const;
    void NavigateToGameRoomsLobby();
    // Returns `popup`, or one about the lock if game rooms are still locked. Null if they are switched off.
    Ref<PopupConfig> ReplaceIfLocked(Ref<PopupConfig> popup) const;

private:
    void Init() override;
    void AddConsoleCommands();
    void OnUserBanned(const Text& id);
    void UpdateTurnCounters();
    std::set<Text> NewTournamentIds() const;
};

}
