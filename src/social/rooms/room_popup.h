// The base class of the popups about a game room. They are updated when the room's model changes.
#pragma once
#include "framework/shell/api/popup_config.h"
#include "framework/shell/api/popup_content.h"
#include "social/rooms/game_room_controller.h"

namespace Lexaro {

class RoomPopup : public PopupContent {
public:
    // The archives with the files of the popups.
    static constexpr const char* ScreensArchive = "globals/gamerooms/prefabs/gameroomslobby.ab";
    static constexpr const char* PopupsArchive = "popups/gamerooms.ab";

    struct Config : PopupConfig {
        Ref<GameRoomController> Controller;
        Config(Text asset, Text archive, Ref<GameRoomController> controller)
            : PopupConfig(std::move(asset), std::move(archive)), Controller(std::move(controller)) {}
        Text GetId() const override { return Concat(PopupConfig::GetId(), '_', Controller->Model->Id); }
    };

    void ProcessConfig() override;

protected:
    GameRoomController& Controller() const { return *ConfigAs<Config>().Controller; }
    GameRoomModel& Room() const { return *Controller().Model; }
    void OpenRoomPopup(Text asset, Text archive);  // opens another popup about the same room
    virtual void OnRoomChanged() { _name.Set(Room().Name); }  // also called by ProcessConfig
    void Fields(ObservableBinder& binder) override;

    Connections _connections;

private:
    Observable<Ref<GameRoomModel>> _room;
    Observable<Text> _name;
};

// Asks whether the player wants to join a room. The section tells where the player has found it.
struct JoinRoomConfig : RoomPopup::Config {
    const SectionRoomDetails Section;
    JoinRoomConfig(Ref<GameRoomController> controller, SectionRoomDetails section)
        : Config("JoinRoomConfirmationPopup", RoomPopup::PopupsArchive, std::move(controller)),
          Section(section) {}
};

// Opens a popup with which the player can mute, block or report a member. The leader and the admins can also
// remove members from the room, and the leader can choose the admins.
void OpenMemberInfoPopup(
    const Ref<GameRoomController>& room, const Ref<LexaroPlayerModel>& member, const Text& funnel);

}
