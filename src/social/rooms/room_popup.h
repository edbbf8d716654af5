// What the screens and popups of a room have in common.
#pragma once
#include "framework/shell/api/popup_config.h"
#include "framework/shell/api/popup_content.h"
#include "social/rooms/game_room_controller.h"

namespace Lexaro {

class RoomPopup : public PopupContent {
public:
    static constexpr const char* Screens = "globals/gamerooms/prefabs/gameroomslobby.ab";
    static constexpr const char* Popups = "popups/gamerooms.ab";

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
    void Open(Text asset, Text archive) const;  // another of this room
    virtual void OnRoomChanged() { _name.Set(Room().Name); }  // at the start, too
    void Fields(ObservableBinder& binder) override;

    Connections _connections;

private:
    Observable<Ref<GameRoomModel>> _room;
    Observable<Text> _name;
};

struct JoinRoomConfig : RoomPopup::Config {
    const SectionRoomDetails Section;
    JoinRoomConfig(Ref<GameRoomController> controller, SectionRoomDetails section)
        : Config("JoinRoomConfirmationPopup", RoomPopup::Popups, std::move(controller)), Section(section) {}
};

// Mute, block and report; and for who has the right, promote and kick.
void OpenMemberInfoPopup(
    const Ref<GameRoomController>& room, const Ref<LexaroPlayerModel>& member, const Text& funnel);

}
