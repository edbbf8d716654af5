// The chat of a room: a panel at the foot of its screen, which grows over it when the player takes part.
#pragma once
#include "social/chat/chat_room_controller.h"

namespace Lexaro {

class GroupChatRoomController final : public ChatRoomController {
public:
    GroupChatRoomController(Ref<ChatRoomModel> room, Ref<ChatRoomConfig> config, Text gameRoomId)
        : ChatRoomController(std::move(room), std::move(config)), GameRoomId(std::move(gameRoomId)) {}
    const Text GameRoomId;

    bool IsOpen() const { return _isOpen; }
    void SetOpen(bool open);

    void OnContentClicked() override;
    void ChangeStateTo(KeyboardStateEnum state) override;

private:
    bool _isOpen = false;
    Connection _backKey;
};

}
