// The base of the cells that show a chat's messages, and the handlers of clicks in such cells.
#pragma once
#include "engine/label.h"
#include "framework/binders/enhanced_scroller_binder.h"
#include "framework/mvvm/view_model.h"
#include "social/chat/chat_room_model.h"

namespace Lexaro {

// A cell or button looks for the nearest parent that implements one of these interfaces, and passes clicks on
// to it.
class IChatRoomMessageClickReceiver {
public:
    virtual ~IChatRoomMessageClickReceiver() = default;
    virtual void AvatarClicked(const Ref<LexaroPlayerModel>& user) = 0;
    virtual void AskHideMessageClicked(const Ref<ChatRoomMessageModel>& message) = 0;
};

class ITournamentSummaryMessageClickHandler {
public:
    virtual ~ITournamentSummaryMessageClickHandler() = default;
    virtual void OnClick(const TournamentSummaryMessageModel& message) = 0;
};

class IQuickReactionKeyboard {
public:
    virtual ~IQuickReactionKeyboard() = default;
    virtual void QuickReactionPressed(const Text& reactionId) = 0;
};

// Shows a message with its sender and time. If the screen file sets _text, the bubble gets the size that the
// text needs. Without _bubbleRectTransform, the whole cell is the bubble.
class ChatRoomMessageItemBaseVM : public ViewModel<ChatRoomMessageModel>, public IMeasuredCell {
public:
    static void Describe(PartFields& f);
    Vec2 GetCellSize(const Ref<Object>& model) override;
    RectTransform& Bubble() const { return _bubbleRectTransform ? *_bubbleRectTransform : *Rect(); }
    void ShowHideMessageButton(bool show) { _canShowHideMessageButton.Set(show); }

protected:
    void Fields(ObservableBinder& binder) override;
    void OnModelUpdate() override;
    virtual Text TextOf(const ChatRoomMessageModel& message) const { return message.Message; }

private:
    void AvatarClicked();
    void AskHideMessageClicked();
    // Puts the text into the label, and returns the size that the bubble needs for it.
    Vec2 FitTextInBubble(const Text& text);

    Weak<Label> _text;
    Weak<RectTransform> _bubbleRectTransform;
    Edges _padding;  // between the text and the edges of the bubble
    float _minWidth = 0, _maxWidth = 0;  // of the text
    float _extraHeight = 0;  // added to the cell's height if it shows the sender's name

    Connection _senderChanged;
    Observable<Ref<LexaroPlayerModel>> _player;
    Observable<Text> _userDisplayName, _formattedLocalTime, _message;
    Observable<bool> _isUnsent, _tellsName, _canShowHideMessageButton, _enableAvatarClickEvent;
    Observable<Action<>> _avatarClick{{this, &ChatRoomMessageItemBaseVM::AvatarClicked}};
    Observable<Action<>> _hideMessageClick{{this, &ChatRoomMessageItemBaseVM::AskHideMessageClicked}};
};

}
