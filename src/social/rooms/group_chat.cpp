/*
 * Runs a chat panel that folds and unfolds, and decides whether the player may write in it. The
 * panel's view measures the window and passes the layout to the controller, while taps, the
 * header's button and requests for the keyboard lead to SetOpen. Both raise a change, after which
 * the views copy the controller's state into their observables in OnModelUpdate. A request to
 * write is checked first and may end in an offer to connect instead. Message items find their room
 * through the panel above them in the node tree.
 */
#include "social/rooms/group_chat.h"

#include "app/popups/api/error_popups.h"
#include "engine/parts.h"
#include "framework/binders/screen_follower.h"
#include "framework/mvvm/game_console.h"
#include "framework/mvvm/priority_events.h"
#include "framework/shell/api/popups_service.h"
#include "social/api/contacts.h"
#include "social/api/records/chat_room_ids.h"
#include "social/api/records/settings.h"
#include "social/chat/message_views.h"
#include "social/rooms/game_rooms_service.h"
#include "social/rooms/register.h"
#include "social/rooms/room_popup.h"

namespace Lexaro {

using enum KeyboardStateEnum;

void GroupChatRoomController::SetLayout(bool hidesContentWhenClosed, bool hasOwnColumn) {
    // A column is in view even while _isOpen is false, so its messages count as seen. MarkAsRead
    // has to run before the assignments below, because afterwards IsInView can be false, as for a
    // closed panel that hides its content.
    if (HasOwnColumn && !hasOwnColumn) MarkAsRead();
    HidesContentWhenClosed = hidesContentWhenClosed;
    HasOwnColumn = hasOwnColumn;
    RaiseChange();
}

void GroupChatRoomController::SetOpen(bool open) {
    if (_isOpen == open) return;
    if (!open) MarkAsRead();
    _isOpen = open;
    if (open) {
        _backKeyConnection =
            PriorityEvents<BackButtonEvent>::RegisterHighestPriority([this](BackButtonEvent& e) {
                // The key press is left to other listeners if the chat is a column, which doesn't
                // fold, or if the popup on top isn't the one that contains the panel.
                if (HasOwnColumn || Service<IPopupsService>()->CurrentPopupName() != _popup) return;
                e.stopPropagation = true;
                SetOpen(false);
            });
    } else {
        _backKeyConnection = Connection();
        ChangeStateTo(HIDE);
        // The player has seen the new messages, so the line above them isn't needed any more.
        std::erase(Room->Messages, std::exchange(Room->PendingMessageModel, nullptr));
        FoldedUp.Raise();
    }
    RaiseChange();
}

void GroupChatRoomController::OnContentClicked() {
    ChatRoomController::OnContentClicked();
    SetOpen(true);
}

// Whether the player can't write yet. The members don't know each other, so the server's settings can demand
// that players first connect their address book or a social network. On a device that supports neither,
// everybody may write.
static bool MustConnectToWrite() {
    Service<IFacebookService> network;
    Service<IAddressBookService> contacts;
    // One connection of either kind is enough. With an address book that is enabled but not
    // connected, and a network that is connected, canConnect and isConnected are both true, so the
    // player may write.
    const bool canConnect = contacts->IsEnabled() || network->IsAvailable();
    const bool isConnected = contacts->IsConnected() || network->IsConnected();
    return Settings::GameRoomsChatGateEnabled() && canConnect && !isConnected;
}

// Asks the player to connect the address book or, if the device has none, a social network.
static void OfferToConnect() {
    // ChangeStateTo comes here only after MustConnectToWrite has found one of the two usable, so
    // without an address book the network is available. If both are usable, the address book is
    // offered.
    if (!Service<IAddressBookService>()->IsEnabled()) return Service<IFacebookService>()->Login(nullptr);
    auto offer = Make<ErrorPopupContent::Config>();
    offer->localizedTitle = "CHAT_CONNECT_TITLE"_text;
    offer->localizedMessage = "CHAT_CONNECT_DESCRIPTION"_text;
    offer->mainButtonLocalizationKey = "CONTACTS_GO_ON";
    offer->isCloseButtonVisible = true;
    offer->mainButtonCallback = [] {
        Service<IAddressBookService>()->StartAddressBookUIFlow(
            AddressBookIntegrationPoint::SEARCH_FOR_FRIENDS);
    };
    Service<IPopupsService>()->OpenPopup(offer);
}

void GroupChatRoomController::ChangeStateTo(KeyboardStateEnum state) {
    const bool willWrite = state == SHOW_KEYBOARD || state == SHOW_QR;
    // The attempt ends here, with the keyboard and the panel unchanged. Connecting doesn't resume
    // it, so the player has to ask for the keyboard again.
    if (willWrite && MustConnectToWrite()) return OfferToConnect();
    ChatRoomController::ChangeStateTo(state);
    if (willWrite) SetOpen(true);
}

namespace {

class GroupChatRoomVM final : public ViewModel<GroupChatRoomController>,
                              public IChatRoomMessageClickReceiver {
public:
    static void Describe(PartFields& f) { PART_FIELDS(f, GroupChatRoomVM, _growth, _foldsAway); }
    Ref<GameRoomController> GameRoom() const {
        return Service<GameRoomsService>()->GetOrCreateController(Model()->GameRoomId);
    }

private:
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _chat, _lift, _isContentShown);
        ViewModel::Fields(binder);
    }
    void OnModelBind() override {
        ViewModel::OnModelBind();
        _chat.Set(Model());
        _resizeConnection = _display->Resized.Connect([this] { PlacePanel(); });
        PlacePanel();
        _commandConnection = GameConsole::AddCallback(
            "add-spammer-bot",
            [this](Text name, int milliseconds, int count) {
                // A repeated name replaces its earlier routine, while different names run side by
                // side. Dividing by 1000.0 keeps fractions: 250 milliseconds become 0.25 seconds,
                // not 0.
                _spammers[name].Stop();
                _spammers[name] = Start(AddTestMessages(name, milliseconds / 1000.0, count));
            },
            "Fills the open chat on this device alone: a name, milliseconds between its ticks, "
            "messages in each");
    }
    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        // With a _growth of 300, the lift is 300 for an open panel in a narrow window and 0 for a
        // closed one. In a column it is 0 even if the panel was left open.
        _lift.Set(Model()->IsOpen() && !Model()->HasOwnColumn ? _growth : 0);
        _isContentShown.Set(Model()->IsOpen() || !Model()->HidesContentWhenClosed);
    }
    void PlacePanel() {
        const bool isWide = IsWide(*_display.Get());
        // A wide window overrides _foldsAway, so the content of a column stays shown while the
        // panel is closed.
        Model()->SetLayout(_foldsAway && !isWide, isWide);
    }

    void AvatarClicked(const Ref<LexaroPlayerModel>& user) override {
        const bool isRoom = ChatRoomIdGenerator::GetDomainFromId(Model()->Room->RoomId).Domain ==
            ChatRoomIdGenerator::GameRoom;
        OpenMemberInfoPopup(GameRoom(), user, isRoom ? "PlayerInfo_ChatRoom" : "PlayerInfo_ChatTournament");
    }
    void AskHideMessageClicked(const Ref<ChatRoomMessageModel>& message) override {
        Model()->AskHideMessage.Raise(message);
    }

    Routine AddTestMessages(Text name, double seconds, int count) {
        constexpr int senders[] = {11, 12};
        constexpr auto lorem =
            "Lorem ipsum dolor sit amet, consectetur adipiscing elit, "
            "sed do eiusmod tempor incididunt ut labore et dolore magna aliqua.";
        using enum MessageViewTemplate;
        constexpr MessageViewTemplate views[] = {
            TEXT_OPPONENT, TEXT_SELF, EMOTE_SELF, EMOTE_OPPONENT, PHRASE_SELF, PHRASE_OPPONENT};
        size_t number = 0;
        while (true) {
            for (int i = 1; i <= count; ++i) {
                // The number runs on from tick to tick, so the views take turns whatever the count
                // is. With a count of 4, the second tick begins at number 4, with PHRASE_SELF and
                // sender 11, and number 6 starts the list again.
                const auto view = views[number % std::size(views)];
                const bool isEmote = view == EMOTE_SELF || view == EMOTE_OPPONENT;
                const Text text = isEmote ? "QuickEmote.002" : Concat('[', number, "] (", i, ") - ", lorem);
                auto line = Make<ChatRoomMessageModel>(
                    Concat(name, number), view, senders[number % 2], text, Clock::Instance()->ServerTime());
                Service<ChatRoomLexaroService>()->AddReceivedMessageToBatch(Model()->Room, line);
                ++number;
            }
            co_await Seconds(seconds);
        }
    }

    float _growth = 0;  // how much taller the panel gets when it opens
    bool _foldsAway = false;
    std::map<Text, RoutineHandle> _spammers;
    Connection _commandConnection, _resizeConnection;
    Service<IDisplayService> _display;
    Observable<Ref<GroupChatRoomController>> _chat;
    Observable<float> _lift;
    Observable<bool> _isContentShown;
};

class ChatRoomHeaderGroupVM final : public ViewModel<GroupChatRoomController> {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _canFold, _expanded, _isMuted, _news, _toggle, _toggleMute);
        ViewModel::Fields(binder);
    }
    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        _canFold.Set(!Model()->HasOwnColumn);
        _expanded.Set(Model()->IsOpen());
        _isMuted.Set(Service<ChatRoomService>()->IsRoomMuted(Model()->Room->RoomId));
        // With 5 pending messages, a closed panel that hides its content announces 5. One that
        // shows its content while closed announces 0, although the messages are still pending.
        _news.Set(Model()->HiddenUnreadCount());
    }

    Observable<bool> _canFold, _expanded, _isMuted;
    Observable<int> _news;
    Observable<Action<>> _toggle{[this] { Model()->SetOpen(!_expanded); }};
    Observable<Action<>> _toggleMute{
        [this] { Service<ChatRoomService>()->SetRoomMuted(Model()->Room->RoomId, !_isMuted); }};
};

// A text message. It shows whether the sender is the leader or an admin of the room. The leader and admins
// can hide messages.
class ChatRoomMessageItemGameRoomsTextVM final : public ChatRoomMessageItemBaseVM {
    // Apart from HIDDEN, the numbers are those of GameRoomMemberRole.
    enum class VisualMessageType : int32_t { HIDDEN = 0, LEADER = 1, ADMIN = 2, REGULAR = 3 };

    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _visualMessageType);
        ChatRoomMessageItemBaseVM::Fields(binder);
    }
    void OnModelUpdate() override {
        ChatRoomMessageItemBaseVM::OnModelUpdate();
        auto* panel = node->GetInParents<GroupChatRoomVM>();
        if (!panel || !panel->Model()) return;  // this is a copy of the message in a popup
        const auto room = panel->GameRoom()->Model;
        // A hidden message shows no role, whoever sent it. Otherwise the role is cast by its
        // number, so the values of the two enums must stay in step.
        _visualMessageType.Set(Model()->IsHidden ? VisualMessageType::HIDDEN
                                                 : VisualMessageType(room->GetMemberRole(Model()->SenderId)));
        ShowHideMessageButton(!Model()->IsHidden && room->SelfRole() != GameRoomMemberRole::MEMBER);
    }
    // A copy in a popup leaves OnModelUpdate early, so it keeps this value and looks like the
    // message of an ordinary member.
    Observable<VisualMessageType> _visualMessageType{VisualMessageType::REGULAR};
};

}

void RegisterGroupChatViews() {
    REGISTER_PARTS(GroupChatRoomVM, ChatRoomHeaderGroupVM, ChatRoomMessageItemGameRoomsTextVM);
}

}
