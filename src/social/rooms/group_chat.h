// The chat of a room: a panel at the foot of its screen, which grows over it when the player takes part.
#pragma once
#include "social/chat/chat_room_controller.h"

namespace Lexaro {

class GroupChatRoomController final : public ChatRoomController {
public:
    GroupChatRoomController(Ref<ChatRoomModel> room, Ref<ChatRoomConfig> config, Text gameRoomId, Text popup)
        : ChatRoomController(std::move(room), std::move(config)),
          GameRoomId(std::move(gameRoomId)),
          _popup(std::move(popup)) {}
    const Text GameRoomId;  // whose members take part

    bool IsOpen() const { return _isOpen; }
    void SetOpen(bool open);
    void SetPanel(bool foldsAway, bool standsBeside);
    bool FoldsAway = false;     // its panel has no room for a line while it is folded
    bool StandsBeside = false;  // or a column of its own, which is always open
    int News() const { return IsInView() ? 0 : Room->PendingMessagesToRead; }

    void OnContentClicked() override;
    void ChangeStateTo(KeyboardStateEnum state) override;

private:
    bool IsInView() const override { return _isOpen || StandsBeside || !FoldsAway; }

    const Text _popup;  // at whose foot it is
    bool _isOpen = false;
    Connection _backKey;
};

}
