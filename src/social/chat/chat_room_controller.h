// A chat on the screen. Its header, its messages and its input bar are all bound to this class. It loads
// older messages page by page, sends what the player writes, and knows what the input bar shows.
#pragma once
#include "social/chat/chat_room_lexaro_service.h"

namespace Lexaro {

enum class KeyboardStateEnum : int32_t { NONE = 0, SHOW_KEYBOARD = 1, SHOW_QR = 2, HIDE = 3 };

class ChatRoomController : public ModelBase, public Tracked {
public:
    // `kind`, such as "Versus", is part of the names of the chat's screens. Without it, there are no screens,
    // only quick reactions.
    static Ref<ChatRoomConfig> DefaultConfig(std::string_view kind = {});

    ChatRoomController(Ref<ChatRoomModel> room, Ref<ChatRoomConfig> config);
    const Ref<ChatRoomModel> Room;
    const Ref<ChatRoomConfig> Config;

    // Marks what the player has seen as read, and clears the messages. The next visit loads them again.
    void Leave();

    // ---- Muted and blocked players ----

    bool IsOpponentBlocked() const;
    bool IsConversationMuted() const { return _roomService->IsConversationMuted(Room->UserIds()); }
    void SetConversationMuted(bool muted) { _roomService->SetConversationMuted(Room->UserIds(), muted); }
    void OpenSettingsPopup();
    Signal<> UserConditionChangedState;  // a player was muted or blocked, or is no longer

    // ---- Messages ----

    void ReadFirstPage();
    void ReadNextPage();  // does nothing while a page is being loaded, or if there are no more
    int PageNumber() const { return _pageNumber; }  // how many pages have been loaded
    bool CanLoadMoreMessages() const;
    ChatLines ShownMessages() const;
    Signal<bool> ReadMessagesFinished;  // false if the page couldn't be loaded
    // The player has folded up the chat, which should show its newest message now.
    Signal<> FoldedUp;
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
    bool SendDraft();  // false if the draft wasn't sent
    void QuickReactionPressed(const Text& reactionId);
    bool IsOnSpamCooldown() const;
    Signal<> ShowCooldownMessage;

protected:
    virtual bool IsInView() const { return true; }  // whether the player can see the messages
    void MarkAsRead();

    Service<ChatRoomService> _roomService;
    Service<ChatRoomLexaroService> _chatService;

private:
    static constexpr float MIN_REACTIONS_INPUT_HEIGHT = 363;

    void ReadPage();
    // Loads the messages again if they were loaded, and only once if it is called several times in a frame.
    void Reload();
    bool CheckCooldown();  // shows the cooldown message if the player has to wait
    void OnSent(const ChatLines& lines);

    int _pageNumber = 0;
    // While a page is being loaded. If the player leaves in the meantime, it stays true until the next visit.
    bool _isLoadingPage = false;
    bool _isFirstPageLoaded = false;  // the first page has been loaded
    KeyboardStateEnum _keyboardState{};
    TickerTimeout _reloadTimeout;
    Connections _connections;
};

}
