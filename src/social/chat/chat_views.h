// The popup that shows a chat, and the panels that offer quick reactions.
#pragma once
#include "framework/mvvm/observable_list.h"
#include "framework/shell/api/popup_config.h"
#include "social/chat/chat_room_controller.h"
#include "social/chat/message_views.h"

namespace Lexaro {

struct ChatRoomPopupConfig : PopupConfig {
    Ref<ChatRoomController> Controller;
    explicit ChatRoomPopupConfig(Ref<ChatRoomController> controller)
        : PopupConfig("ChatRoomPopupContent", "popups/chatroom.ab"), Controller(std::move(controller)) {}
    Text GetId() const override { return Concat(PopupConfig::GetId(), '_', Controller->Room->RoomId); }
};

// Shows the emotes and phrases that the player can use. A click on one sends it.
class QuickReactionsVM : public ViewModel<ChatRoomController>, public IQuickReactionKeyboard {
public:
    void QuickReactionPressed(const Text& reactionId) override { Model()->QuickReactionPressed(reactionId); }

protected:
    void Fields(ObservableBinder& binder) override;
    void OnModelBind() override;

private:
    ObservableList<Ref<ChatRoomQuickReactionModel>> _emotes{true}, _phrases{true};
    Observable<DateTime> _spamCooldown;
    Observable<bool> _isOnCooldown;  // true once the player has tried to send something during the cooldown
    Observable<Action<>> _hideCooldownAction{[this] { _isOnCooldown.Set(false); }};
    Connection _cooldownConnection;
};

// The panel with quick reactions on the board. It closes when the player has chosen one.
class ChatReactionsKeyboardVM final : public QuickReactionsVM {
public:
    enum class ChatState : int32_t { CLOSED = 0, OPENED = 1 };

    Action<> CloseAction;
    ChatState State() const { return _state; }
    void ToggleVM();
    void QuickReactionPressed(const Text& reactionId) override;

private:
    void Fields(ObservableBinder& binder) override;
    void OnModelUpdate() override;

    Observable<ChatState> _state{ChatState::OPENED};
    Observable<bool> _isChatMuted;
    Observable<Action<>> _toggleChat{{this, &ChatReactionsKeyboardVM::ToggleVM}};
    Observable<Action<>> _toggleQuickChatMute{[this] { Model()->SetConversationMuted(!_isChatMuted); }};
};

}
