// The chat of a game room or a tournament. It is a panel at the bottom of the screen, which grows when the
// player opens it. In a wide window, it is a column of its own.
#pragma once
#include "social/chat/chat_room_controller.h"

namespace Lexaro {

class GroupChatRoomController final : public ChatRoomController {
public:
    GroupChatRoomController(Ref<ChatRoomModel> room, Ref<ChatRoomConfig> config, Text gameRoomId, Text popup)
        : ChatRoomController(std::move(room), std::move(config)),
          GameRoomId(std::move(gameRoomId)),
          _popup(std::move(popup)) {}
    const Text GameRoomId;  // the room to which the chat belongs, also if it is the chat of a tournament

    bool IsOpen() const { return _isOpen; }
    void SetOpen(bool open);
    void SetLayout(bool hidesContentWhenClosed, bool hasOwnColumn);
    bool HidesContentWhenClosed = false;
    bool HasOwnColumn = false;  // in a wide window; the panel is always open there
    // How many unread messages the panel should announce. 0 if the player can see the messages.
    int HiddenUnreadCount() const { return IsInView() ? 0 : Room->PendingMessagesToRead; }

    void OnContentClicked() override;
    void ChangeStateTo(KeyboardStateEnum state) override;

private:
    bool IsInView() const override { return _isOpen || HasOwnColumn || !HidesContentWhenClosed; }

    const Text _popup;  // the asset name of the popup that contains the panel
    bool _isOpen = false;
    Connection _backKeyConnection;
};

}
