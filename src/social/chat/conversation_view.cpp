// The list of a chat's messages. It stays at the newest one, unless the player has scrolled up to older ones.
#include "engine/canvas.h"
#include "engine/parts.h"
#include "engine/template.h"
#include "framework/assets/api/asset_loading_state.h"
#include "framework/mvvm/time_texts.h"
#include "framework/shell/api/popup_content.h"
#include "framework/shell/api/popups_service.h"
#include "social/chat/chat_views.h"
#include "social/chat/register.h"

namespace Lexaro {

namespace {

// Asks whether to hide a message. A copy of the message lies in front of the original, and the question
// beside it.
class ChatRoomHideMessagePopup final : public PopupContent {
public:
    struct Config : PopupConfig {
        Weak<ChatRoomMessageItemBaseVM> CellView;
        bool ShouldShowPopupBelowTheChatMessage = false;
        Action<> OnAcceptHideButtonPressed;
        Config() : PopupConfig("ChatRoomHideMessagePopupContent", "popups/chatroom.ab") {}
    };

    static void Describe(PartFields& f) {
        PopupContent::Describe(f);
        PART_FIELDS(f, ChatRoomHideMessagePopup, _popupRectTransform);
    }

    void OnIntroComplete() override {
        static constexpr float Gap = 16;  // between the message and the question
        auto& config = ConfigAs<Config>();
        if (!config.CellView) return Cancel();
        auto& original = *config.CellView->Rect();
        Node& copy = Engine::Instantiate(original.node, node);
        copy.SetSiblingIndex(0);
        copy.Rect()->SetEdges({0.5f, 0.5f}, {0.5f, 0.5f}, original.Size() * -0.5f, original.Size() * 0.5f);
        copy.Place().SetWorldPosition(original.WorldPosition());
        copy.GetOrAdd<CanvasGroup>().blocksRaycasts = false;
        auto& view = *copy.Get<ChatRoomMessageItemBaseVM>();
        view.Bind(config.CellView->Model());
        view.ShowHideMessageButton(false);

        auto& panel = *_popupRectTransform;
        const float distance = (original.Size().y + panel.Size().y) / 2 + Gap;
        const float offset = config.ShouldShowPopupBelowTheChatMessage ? -distance : distance;
        panel.position = *copy.Place().position + Vec3(0, offset, 0);
        _showHideMessagePopup.Set(true);
    }
    void OnOutroAfterAcceptComplete() override { ConfigAs<Config>().OnAcceptHideButtonPressed(); }

private:
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _showHideMessagePopup);
        PopupContent::Fields(binder);
    }
    Weak<RectTransform> _popupRectTransform;
    Observable<bool> _showHideMessagePopup;
};

// The list with the messages, the buttons that scroll to the newest and to the first unread message, and the
// date of the message at the top.
class ChatRoomContentVersusVM final : public ViewModel<ChatRoomController> {
public:
    static void Describe(PartFields& f) { PART_FIELDS(f, ChatRoomContentVersusVM, _list); }

private:
    using Ease = CellScroller::Ease;
    using enum ObservableActionType;
    static constexpr float JumpSeconds = 0.4f;
    static constexpr float DateSeconds = 2;  // how long the date stays after scrolling
    // When the player has scrolled into this part of the list, measured from its top, the next page is
    // loaded.
    static constexpr float NextPagePosition = 0.25f;
    static constexpr float BottomHeight = 8;  // this close to its end, the list counts as scrolled down

    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _loadingState, _keyboardHeight, _formattedTimestamp, _isTimestampShown,
            _showScrollDownButton, _showDownArrowPip, _showScrollUpButton, _showNoMoreMessagesToLoad,
            _onChatReceived, _contentClicked, _scrollDown, _scrollUp, _retry);
        ViewModel::Fields(binder);
    }

    void OnModelBind() override {
        ViewModel::OnModelBind();
        auto& chat = *Model();
        _connections +=
            chat.ReadMessagesFinished.Connect([this](bool success) { OnReadMessagesFinished(success); });
        _connections +=
            chat.NewMessagesReceived.Connect([this](const auto& lines) { OnNewMessagesReceived(lines); });
        _connections += chat.NewMessagesSent.Connect([this](const auto&) { ShowNewest(); });
        _connections += chat.UserConditionChangedState.Connect([this] { Model()->ReadFirstPage(); });
        _connections += chat.FoldedUp.Connect([this] {
            _list->OnData(Model()->ShownMessages(), CLEAR_AND_ADD_RANGE);
            _list->ScrollToEndImmediately();
            UpdateButtons();
        });
        _connections += chat.AskHideMessage.Connect([this](const auto& line) { OnAskHideMessage(line); });
        _connections += chat.Room->MessageHidden.Connect([this] { OnMessageHidden(); });
        _connections += _list->scrolled.Connect([this](Vec2, float) { OnScrolling(); });
        RequestFirstMessagesInChat();
    }
    void OnModelUnBind() override {
        _connections.Clear();
        ViewModel::OnModelUnBind();
    }
    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        _keyboardHeight.Set(Model()->KeyboardHeight());
    }

    // ---- Messages ----

    void RequestFirstMessagesInChat() {
        _loadingState.Set(AssetLoadingState::LOADING);
        Model()->ReadFirstPage();
    }

    void OnReadMessagesFinished(bool success) {
        // If a later page can't be loaded, it is requested again when the player scrolls.
        if (!success && Model()->PageNumber() > 0) return;
        const bool isFirstPage = Model()->PageNumber() <= 1;
        if (isFirstPage) _hasSeenUnread = false;
        _loadingState.Set(success ? AssetLoadingState::LOADED : AssetLoadingState::FAILED);
        _list->OnData(Model()->ShownMessages(), isFirstPage ? CLEAR_AND_ADD_RANGE : INSERT_RANGE);
        UpdateButtons();
    }

    void OnNewMessagesReceived(const ChatLines& lines) {
        _onChatReceived.Raise();
        if (IsAtBottom()) return ShowNewest();
        _list->OnData(lines, ADD_RANGE);
        _showDownArrowPip.Set(true);
        UpdateButtons();
    }

    void ShowNewest() {
        const bool isLimited = Model()->Config->MessageLimit == MessageLimitType::USE_LIMIT;
        _list->OnData(Model()->ShownMessages(), isLimited ? CLEAR_AND_ADD_RANGE : INSERT_RANGE);
        _list->ScrollToEndImmediately();
        UpdateButtons();
    }

    // ---- Scrolling ----

    bool IsAtBottom() const { return _list->Position() >= _list->ScrollSize() - BottomHeight; }

    void UpdateButtons() {
        auto& chat = *Model();
        _showScrollDownButton.Set(!IsAtBottom());
        if (IsAtBottom()) _showDownArrowPip.Set(false);
        _showScrollUpButton.Set(!_hasSeenUnread && _list->IsAboveView(chat.Room->PendingMessageModel));
        const bool hasLoadedAll = chat.PageNumber() >= 2 && !chat.CanLoadMoreMessages();
        _showNoMoreMessagesToLoad.Set(hasLoadedAll && _list->Position() <= 1);
    }

    void OnScrolling() {
        if (Model()->PageNumber() == 0) return;
        _hasSeenUnread |= _showScrollUpButton && !_list->IsAboveView(Model()->Room->PendingMessageModel);
        UpdateButtons();
        if (_list->Position() < NextPagePosition * _list->ScrollSize()) Model()->ReadNextPage();

        auto top = _list->MostTopVisibleModel().As<ChatRoomMessageModel>();
        _isTimestampShown.Set(!IsAtBottom() && top && top->Timestamp != DateTime::Min());
        if (!_isTimestampShown) return;
        _formattedTimestamp.Set(ReadableChatRoomFormatDatetime(top->LocalTimestamp()));
        _timestampTimeout = TickerTimeout(DateSeconds, [this] { _isTimestampShown.Set(false); });
    }

    void ScrollToBottom() {
        _list->JumpToCell(
            _list->FirstModel(), /*viewOffset=*/0, /*cellOffset=*/0, Ease::EaseInOut, JumpSeconds);
    }
    void ScrollToUnread() {
        _list->JumpToCell(Model()->Room->PendingMessageModel, /*viewOffset=*/0.15f, /*cellOffset=*/0,
            Ease::EaseInOut, JumpSeconds);
    }

    // ---- Hiding a message ----

    void OnAskHideMessage(const Ref<ChatRoomMessageModel>& line) {
        _list->JumpToCell(line, /*viewOffset=*/0.5f, /*cellOffset=*/0.5f, Ease::EaseIn, /*seconds=*/0.1f,
            [self = Weak(this), line] {
                if (self && self->Model()) self->ShowHideConfirmationPopup(line);
            });
    }

    void ShowHideConfirmationPopup(const Ref<ChatRoomMessageModel>& line) {
        const auto cells = _list->VisibleCells();
        auto cell = std::ranges::find(cells, _list->GetDataIndex(line), &ScrollerCell::dataIndex);
        if (cell == cells.end()) return;
        auto config = Make<ChatRoomHideMessagePopup::Config>();
        config->CellView = (*cell)->node->Get<ChatRoomMessageItemBaseVM>();
        config->ShouldShowPopupBelowTheChatMessage =
            (*cell)->Rect()->WorldRect().Center().y > _list->Rect()->WorldRect().Center().y;
        config->OnAcceptHideButtonPressed = [self = Weak(this), line, roomId = Model()->Room->RoomId] {
            Service<ChatRoomLexaroService>()->HideMessage(roomId, line, [self, line] {
                if (self && self->Model()) self->OnAcceptHideMessage(line);
            });
        };
        Service<IPopupsService>()->OpenPopup(config);
    }

    void OnAcceptHideMessage(const Ref<ChatRoomMessageModel>& line) {
        // The hidden message has another size, so the list has to measure it again.
        _list->OnData(Model()->ShownMessages(), CLEAR_AND_ADD_RANGE);
        _list->JumpToCell(line, /*viewOffset=*/0.5f, /*cellOffset=*/0.5f);
    }

    // Called for everybody who has the chat open, also for the player who has hidden the message. What the
    // player is reading stays in view.
    void OnMessageHidden() {
        const auto topLine = IsAtBottom() ? nullptr : _list->MostTopVisibleModel();
        _list->OnData(Model()->ShownMessages(), CLEAR_AND_ADD_RANGE);
        _list->JumpToCell(topLine);
    }

    Weak<InverseDirectionEnhancedScrollerBinder> _list;
    // Whether the player has seen the first unread message. After that, no button scrolls up to it.
    bool _hasSeenUnread = false;
    TickerTimeout _timestampTimeout;
    Connections _connections;

    Observable<AssetLoadingState> _loadingState{AssetLoadingState::LOADING};
    Observable<float> _keyboardHeight;
    Observable<Text> _formattedTimestamp;  // the date of the topmost message in view
    Observable<bool> _isTimestampShown, _showScrollDownButton, _showDownArrowPip, _showScrollUpButton,
        _showNoMoreMessagesToLoad;
    ObservableEvent _onChatReceived;
    Observable<Action<>> _contentClicked{[this] { Model()->OnContentClicked(); }};
    Observable<Action<>> _scrollDown{{this, &ChatRoomContentVersusVM::ScrollToBottom}};
    Observable<Action<>> _scrollUp{{this, &ChatRoomContentVersusVM::ScrollToUnread}};
    Observable<Action<>> _retry{{this, &ChatRoomContentVersusVM::RequestFirstMessagesInChat}};
};

}

void RegisterConversationView() {
    REGISTER_PARTS(ChatRoomContentVersusVM, ChatRoomHideMessagePopup);
}

}
