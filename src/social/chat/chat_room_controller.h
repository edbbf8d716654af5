// One conversation on the screen. Its three views (header, messages, input bar) are all bound to this: it pages through the
// history, sends what the player writes, and knows what the input bar shows.
#pragma once
#include "social/chat/chat_room_lexaro_service.h"

namespace Lexaro {

enum class KeyboardStateEnum : int32_t { NONE = 0, SHOW_KEYBOARD = 1, SHOW_QR = 2, HIDE = 3 };

class ChatRoomController : public ModelBase, public Tracked {
public:
    // With a kind ("Versus") for a chat that has screens, which are named after it; without for quick reactions alone.
    static Ref<ChatRoomConfig> DefaultConfig(std::string_view kind = {});

    ChatRoomController(Ref<ChatRoomModel> room, Ref<ChatRoomConfig> config);
    const Ref<ChatRoomModel> Room;
    const Ref<ChatRoomConfig> Config;

    void Leave();  // what he has seen counts as read, and the next visit begins anew

    // ---- Who is heard ----

    bool IsOpponentBlocked() const;
    bool IsConversationMuted() const { return _core->IsConversationMuted(Room->UserIds()); }
    void SetConversationMuted(bool muted) { _core->SetConversationMuted(Room->UserIds(), muted); }
    void OpenSettingsPopup();
    Signal<> UserConditionChangedState;  // somebody was muted or blocked, or is no longer

    // ---- Messages ----

    void ReadFirstPage();
    void ReadNextPage();  // unless one is on its way, or there is none
    int PageNumber() const { return _pageNumber; }  // so many have been read
    bool CanLoadMoreMessages() const;
    ChatLines ShownMessages() const;
    Signal<bool> ReadMessagesFinished;  // with success
    Signal<> Rested;  // it was read, and is to be seen at its newest line
    Signal<ChatLines> NewMessagesReceived, NewMessagesSent;
    Signal<Ref<ChatRoomMessageModel>> AskHideMessage;

    virtual void OnContentClicked() { ChangeStateTo(KeyboardStateEnum::HIDE); }

    // ---- Writing ----

    KeyboardStateEnum CurrentKeyboardState() const { return _keyboardState; }
    virtual void ChangeStateTo(KeyboardStateEnum state);
    float KeyboardHeight() const {
        return _keyboardState == KeyboardStateEnum::SHOW_QR ? MIN_REACTIONS_INPUT_HEIGHT : 0;
    }

    static Text RemoveRichText(std::string_view text);
    bool CanSendDraft() const;
    bool SendDraft();  // false when it stays
    void QuickReactionPressed(const Text& reactionId);
    bool IsOnSpamCooldown() const;
    Signal<> ShowCooldownMessage;

protected:
    virtual bool IsInView() const { return true; }
    void MarkAsRead();

    Service<ChatRoomService> _core;
    Service<ChatRoomLexaroService> _chat;

private:
    static constexpr float MIN_REACTIONS_INPUT_HEIGHT = 363;

    void ReadPage();
    bool MaySend();
    void OnSent(const ChatLines& lines);

    int _pageNumber = 0;
    bool _busyRequesting = false, _wasRead = false;
    KeyboardStateEnum _keyboardState{};
    TickerTimeout _missedNews;
    Connections _connections;
};

}
