// The chat of a room: a panel at the foot of its screen, which grows over it when the player takes part.
#pragma once
#include "social/chat/chat_room_controller.h"

namespace Lexaro {

class GroupChatRoomController final : public ChatRoomController {
public:
    GroupChatRoomController(Ref<ChatRoomModel> room, Ref<ChatRoomConfig> config, Text gameRoomId, Text popup)
        : ChatRoomController(std::move(room), std::move(config)), GameRoomId(std::move(gameRoomId)), _popup(std::move(popup)), _news(Room->PendingMessagesToRead) {}
    const Text GameRoomId;  // whose members take part

    bool IsOpen() const { return _isOpen; }
    void SetOpen(bool open);
    void SetPanel(bool foldsAway, bool standsBeside) { FoldsAway = foldsAway, StandsBeside = standsBeside, RaiseChange(); }
    bool FoldsAway = false;                             // its panel has no room for a line while it is folded
    bool StandsBeside = false;                          // or a column of its own, which is always open
    int News() const { return FoldsAway ? _news : 0; }  // lines that have come since then

    void OnContentClicked() override;
    void ChangeStateTo(KeyboardStateEnum state) override;

private:
    const Text _popup;  // at whose foot it is
    bool _isOpen = false;
    int _news;
    Connection _backKey;
    Connection _arrivals = NewMessagesReceived.Connect([this](const ChatLines& lines) {
        if (!_isOpen) _news += int(lines.size()), RaiseChange();
    });
};

}
