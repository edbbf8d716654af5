/*
 * Shows the lines of a chat as cells, and parts of it outside the chat: buttons for quick
 * reactions, a counter of unread messages and the speech bubble on the board. Cells based on
 * ItemVM measure and fill their text through the same TextOf and FitTextInBubble, so that the size
 * fits the content. When a model arrives, OnModelUpdate copies it into observable fields that the
 * screen is bound to. Clicks go up to the nearest parent that handles them. The counter and the
 * speech bubble have no model; they follow domain events and the id of a chat room.
 */
#include "social/chat/message_views.h"

#include "base/culture.h"
#include "base/strings.h"
#include "base/unicode.h"
#include "engine/parts.h"
#include "engine/sprite.h"
#include "framework/assets/api/asset_loading_state.h"
#include "framework/assets/api/asset_service.h"
#include "framework/assets/api/localizable_string.h"
#include "framework/mvvm/observable_list.h"
#include "framework/mvvm/observer.h"
#include "framework/mvvm/time_texts.h"
#include "framework/shell/api/popups_service.h"
#include "match/core/api/game_service.h"
#include "match/core/game_data.h"
#include "metagame/api/player_service.h"
#include "social/api/records/settings.h"
#include "social/chat/chat_room_service.h"
#include "social/chat/register.h"

namespace Lexaro {

// ---- The base of the cells ----

using ItemVM = ChatRoomMessageItemBaseVM;

// These values come from the screen file. A cell without `_text` is valid: it keeps its own size
// and isn't fitted to the message.
void ItemVM::Describe(PartFields& f) {
    PART_FIELDS(f, ItemVM, _text, _bubbleRectTransform, _padding, _minWidth, _maxWidth, _extraHeight);
}

void ItemVM::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _player, _userDisplayName, _formattedLocalTime, _message, _isUnsent, _tellsName,
        _canShowHideMessageButton, _avatarClick, _enableAvatarClickEvent, _hideMessageClick);
    ViewModel::Fields(binder);
}

// Writes the text into the label, measures it and returns the size of the bubble including its
// padding. With a preferred width of 57.3, a minimum of 40 and a maximum of 300, the text area is
// 58 + 2 = 60 wide; paddings of 10 on the left and right make the bubble 80 wide. `_minWidth` must
// not be greater than `_maxWidth`, as std::clamp requires.
Vec2 ItemVM::FitTextInBubble(const Text& text) {
    // Other players have written the text. So tags in it are never interpreted, whatever the screen file
    // says.
    _text->richText = false;
    _text->text = text;
    const Vec2 size = _text->PreferredSize(_maxWidth);
    const Vec2 textArea{std::clamp(std::ceil(size.x) + 2, _minWidth, _maxWidth), std::ceil(size.y)};
    // The label is stretched over the whole bubble and inset by the padding, so it follows when
    // the bubble is resized.
    _text->Rect()->SetEdges(
        {0, 0}, {1, 1}, {_padding.left, _padding.bottom}, {-_padding.right, -_padding.top});
    return textArea + Vec2{_padding.left + _padding.right, _padding.top + _padding.bottom};
}

// While it isn't known whether the previous line has the same sender, the name is shown.
static bool ShowsSenderName(const ChatRoomMessageModel& line) {
    return !line.HasSameSender.value_or(false);
}

// Measures a line that needn't be the model of this cell, and leaves its text in the label. The
// name above the bubble adds `_extraHeight` to the cell, but not to the bubble that OnModelUpdate
// sizes.
Vec2 ItemVM::GetCellSize(const Ref<Object>& model) {
    auto& line = *model.As<ChatRoomMessageModel>();
    if (!_text) return Rect()->Size();
    const float nameHeight = ShowsSenderName(line) ? _extraHeight : 0;
    return FitTextInBubble(TextOf(line)) + Vec2{0, nameHeight};
}

void ItemVM::OnModelUpdate() {
    ViewModel::OnModelUpdate();
    auto& line = *Model();
    // Skips the lookup and the new subscription if the sender is the same as before. Lines with
    // the sender 0 belong to no player and leave `_player` as it is.
    if (line.SenderId > 0 && (!_player.Value() || _player.Value()->UserId != line.SenderId)) {
        auto sender = Service<ILexaroPlayerService>()->GetPlayer(line.SenderId);
        const Text name = sender->DisplayName();
        _player.Set(sender);
        // The default name says nothing about the sender, so the field stays empty until the
        // player's data changes.
        _userDisplayName.Set(name == LexaroPlayerModel::DEFAULT_DISPLAY_NAME ? "" : name);
        _senderChanged = sender->OnChange([this] { _userDisplayName.Set(_player.Value()->DisplayName()); });
    }
    // DateTime::Min stands for a line without a time. It must not be formatted as if it were an
    // hour of the day.
    if (line.Timestamp != DateTime::Min()) _formattedLocalTime.Set(FormatHourTime(line.LocalTimestamp()));
    // Without a receiver among the parents, a click on the avatar would do nothing, so the screen
    // is told to disable it.
    _enableAvatarClickEvent.Set(node->GetInParents<IChatRoomMessageClickReceiver>() != nullptr);
    _isUnsent.Set(line.IsUnsent);
    _tellsName.Set(ShowsSenderName(line));
    _message.Set(TextOf(line));
    // Uses the text that was just set in `_message`, so the bubble is fitted to what TextOf
    // returned, which may be shorter than the message.
    if (_text) Bubble().SetSize(FitTextInBubble(_message));
}

void ItemVM::AvatarClicked() {
    if (auto* receiver = node->GetInParents<IChatRoomMessageClickReceiver>()) {
        receiver->AvatarClicked(_player);
    }
}

void ItemVM::AskHideMessageClicked() {
    if (auto* receiver = node->GetInParents<IChatRoomMessageClickReceiver>()) {
        receiver->AskHideMessageClicked(Model());
    }
}

namespace {

// ---- Emotes ----

struct EmoticonStyle final : Asset {
    Ref<Sprite> StaticImage;
    static void Describe(PartFields& f) { f.Field("_staticImage", &EmoticonStyle::StaticImage); }
};

// The fields with which a view model shows an emote.
class Emoticon {
public:
    void Fields(ObservableBinder& binder) { SCREEN_FIELDS(binder, _loading, _emoticonImage); }
    // Loads the image that belongs to a reaction. The name of the asset is the id without its
    // dots, so "a.b" becomes "ab".
    void LoadImage(const Text& reactionId, const Text& context) {
        // Must come before the request. If the callback ran at once, setting this state afterwards
        // would overwrite its result.
        _loading.Set(AssetLoadingState::LOADING);
        const AssetConfig config(Replace(reactionId, ".", ""), "quickreactions/emoticons.ab");
        _imageLoad = Service<IAssetService>()->LoadAsset<EmoticonStyle>(
            config,
            [this](const Ref<EmoticonStyle>& style) {
                // A null style means that loading has failed. The image is then cleared, so that
                // the one of an earlier emote doesn't remain.
                _emoticonImage.Set(style ? style->StaticImage : nullptr);
                _loading.Set(style ? AssetLoadingState::LOADED : AssetLoadingState::FAILED);
            },
            context);
    }

private:
    Observable<AssetLoadingState> _loading{AssetLoadingState::LOADING};
    Observable<Ref<Sprite>> _emoticonImage;
    Connection _imageLoad;
};

class ChatRoomMessageItemEmoteVM final : public ItemVM {
    void Fields(ObservableBinder& binder) override {
        _emoticon.Fields(binder);
        ItemVM::Fields(binder);
    }
    void OnModelUpdate() override {
        ItemVM::OnModelUpdate();
        // For an emote, the line's message is the key of the reaction, not a text to read.
        _emoticon.LoadImage(Model()->Message, AssetContextName());
    }
    Emoticon _emoticon;
};

// A button with an emote or a phrase. The nearest IQuickReactionKeyboard among its parents handles the click.
class ChatRoomQuickReactionVM final : public ViewModel<ChatRoomQuickReactionModel> {
    void Fields(ObservableBinder& binder) override {
        _emoticon.Fields(binder);
        SCREEN_FIELDS(binder, _text, _send);
        ViewModel::Fields(binder);
    }
    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        node->name = Model()->Key;
        // Only one of the two is filled. For a phrase no image is requested, so the emoticon's
        // fields keep their initial values.
        if (Model()->Type == ChatRoomQuickReactionType::EMOTE) {
            _emoticon.LoadImage(Model()->Key, AssetContextName());
        } else {
            _text.Set(Model()->Phrase());
        }
    }

    Emoticon _emoticon;
    Observable<Text> _text;
    // The keyboard is looked up at the time of the click. The button must lie below one, since the
    // result is used without a check for null.
    Observable<Action<>> _send{
        [this] { node->GetInParents<IQuickReactionKeyboard>()->QuickReactionPressed(Model()->Key); }};
};

// ---- Other cells ----

// A message in the speech bubble on the board, which has only room for the beginning of a long text.
class ChatRoomMessageItemTextBubbleVM final : public ItemVM {
    static constexpr int DEFAULT_MAX_CHARS = 90;

    // The limit counts UTF-16 units, and the dots are added after the cut. With a limit of 90, a
    // text of 90 units stays whole, while one of 91 is cut and gets the dots. A negative setting
    // selects the default; it has to be replaced before the conversion to size_t, which would make
    // it a huge number.
    Text TextOf(const ChatRoomMessageModel& line) const override {
        const int setting = Settings::MessageBubbleMaxChars();
        const auto maxLength = size_t(setting < 0 ? DEFAULT_MAX_CHARS : setting);
        if (Utf16Length(line.Message) <= maxLength) return line.Message;
        return Concat(Truncate(line.Message, maxLength), "...");
    }
};

class ChatRoomMessageItemWelcomeVM final : public ViewModel<ChatRoomMessageWelcomeModel> {
public:
    // Public, because ENUM_NAMES below names the type from outside the class.
    enum class UserChatCondition : int32_t {
        ENABLED = 0,
        USERS_MUTED = 1,
        USERS_BLOCKED = 2,
        ROOM_MUTED = 3
    };

private:
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _userChatCondition);
        ViewModel::Fields(binder);
    }
    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        using enum UserChatCondition;
        Service<ChatRoomService> chat;
        auto room = chat->TryGetChatRoomModel(Model()->RoomId);
        // Without a room the list is empty. std::ranges::all_of is true for an empty list, so both
        // checks below ask for at least one user; otherwise an unknown room would appear as
        // blocked.
        const auto ids = room ? room->UserIds() : std::vector<int>();
        // The order decides which state is shown if several apply: blocked users come first, then
        // a muted conversation, then a muted room. It isn't enough that some of the users are
        // blocked; all must be.
        if (!ids.empty() && std::ranges::all_of(ids, [&](int id) { return chat->IsUserBlocked(id); })) {
            _userChatCondition.Set(USERS_BLOCKED);
        } else if (!ids.empty() && chat->IsConversationMuted(ids)) {
            _userChatCondition.Set(USERS_MUTED);
        } else {
            _userChatCondition.Set(chat->IsRoomMuted(Model()->RoomId) ? ROOM_MUTED : ENABLED);
        }
    }
    Observable<UserChatCondition> _userChatCondition;
};
ENUM_NAMES(ChatRoomMessageItemWelcomeVM::UserChatCondition, ENABLED, USERS_MUTED, USERS_BLOCKED, ROOM_MUTED)

class GameRoomsWelcomeMessageVM final : public ItemVM {
    // Shows the name of the room instead of the line's own message. The line must be a
    // GameRoomMessageWelcomeModel, or the cast throws std::bad_cast.
    Text TextOf(const ChatRoomMessageModel& line) const override {
        return Format("CHAT_ROOM_JOINED"_text.Localize(),
            dynamic_cast<const GameRoomMessageWelcomeModel&>(line).RoomName);
    }
};

class ChatRoomMatchSummaryItemVM final : public ItemVM {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _players, _title);
        ItemVM::Fields(binder);
    }
    void OnModelUpdate() override {
        ItemVM::OnModelUpdate();
        auto summary = Model().As<ChatRoomMessageMatchSummaryModel>();
        const bool hasWinner =
            std::ranges::any_of(summary->PlayerSummaries, &ChatRoomMessageMatchSummaryPlayerModel::IsWinner);
        // A resigned match counts as cancelled only if nobody has won it. If one player is marked
        // as the winner, it gets the ordinary title, while a rejected match is always cancelled.
        const bool isCancelled = summary->GameStatus == GameStatus::Rejected ||
            (summary->GameStatus == GameStatus::Resigned && !hasWinner);
        _title.Set(
            isCancelled ? "CHAT_SUMMARY_CANCELLED"_text.Localize() : "CHAT_SUMMARY_TITLE"_text.Localize());
        // The cell may have shown another match before, so its rows are removed first. The new
        // ones keep the order of the summary, with the player's own row at the end.
        _players.Clear();
        _players.AddRange(summary->PlayerSummaries);
    }
    Observable<Text> _title;
    ObservableList<Ref<ChatRoomMessageMatchSummaryPlayerModel>> _players{true};
};

class ChatRoomMatchSummaryItemPlayerVM final : public ViewModel<ChatRoomMessageMatchSummaryPlayerModel> {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _player, _playerName, _playerScore, _playerLifetimeWins,
            _playerLifetimeWinsStatus, _isWinner);
        ViewModel::Fields(binder);
    }
    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        auto& row = *Model();
        _player.Set(row.Player);
        _playerName.Set(row.Player->DisplayNameOrYou());
        _playerScore.Set(row.Score);
        _playerLifetimeWins.Set(row.LifetimeWins);
        _playerLifetimeWinsStatus.Set(row.LifetimeWinsStatus);
        _isWinner.Set(row.IsWinner);
    }

    Observable<Ref<LexaroPlayerModel>> _player;
    Observable<Text> _playerName;
    Observable<int> _playerScore, _playerLifetimeWins;
    Observable<PlayerLifetimeWinsStatus> _playerLifetimeWinsStatus;
    Observable<bool> _isWinner;
};

// Isn't based on ItemVM, so it sets the player and the time itself and has no bubble to fit.
class TournamentSummaryMessageVM final : public ViewModel<TournamentSummaryMessageModel> {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _player, _facts, _formattedLocalTime, _onClick);
        ViewModel::Fields(binder);
    }
    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        _player.Set(Model()->Player);
        _formattedLocalTime.Set(FormatHourTime(Model()->LocalTimestamp()));
        // The name of the player is part of the facts, so they are built again whenever the player
        // changes. The direct call below shows them for the first time.
        _playerChanged = Model()->Player->OnChange([this] { ShowFacts(); });
        ShowFacts();
    }
    void ShowFacts() {
        // The text refers to these parameters by position, so their order must stay: player,
        // tournament, the player's score, the opponent's score.
        _facts.Set({Model()->Player->DisplayName(), Model()->TournamentName, Concat(Model()->PlayerScore),
            Concat(Model()->OpponentScore)});
    }

    Connection _playerChanged;
    Observable<Ref<LexaroPlayerModel>> _player;
    Observable<std::vector<Text>> _facts;  // the parameters of the text that reports the result
    Observable<Text> _formattedLocalTime;
    Observable<Action<>> _onClick{[this] {
        // Without a handler among the parents, the click has no effect.
        if (auto* handler = node->GetInParents<ITournamentSummaryMessageClickHandler>()) {
            handler->OnClick(*Model());
        }
    }};
};

// ---- Outside the chat ----

// The number of unread messages, on a button that opens the chat.
class ChatRoomInformationVM final : public ObservableBehaviour {
public:
    static void Describe(PartFields& f) { PART_FIELDS(f, ChatRoomInformationVM, _chatRoomId); }

private:
    enum class VisibilityStatus : int32_t { Hidden = 0, Visible = 1 };

    void Fields(ObservableBinder& binder) override { SCREEN_FIELDS(binder, _chatCount, _pipStatus); }
    void OnStarted() override {
        // Two things trigger a new count: another room id and an event about pending messages. The
        // event's content is ignored, since UpdateCount asks the service for the number in its own
        // room.
        _chatRoomId.Bind<Text>([this](const Text&) { UpdateCount(); });
        _unreadCountChanges = DomainEvents::RegisterDomainEventHandler<ChatRoomPendingMessageEvent>(
            [this](auto&) { UpdateCount(); });
    }
    // Sets the text and the visibility together. The kind of game is read here too, so a change of
    // game shows only with the next update.
    void UpdateCount() {
        static constexpr int MaxShownCount = 5;
        const int count =
            Service<IChatRoomLexaroService>()->PendingMessagesToRead(_chatRoomId.GetValue<Text>());
        auto game = Service<ILexaroGameService>()->Game();
        // In games against the clock, there is no chat in which the player could read the messages.
        const bool isTimed = game && game->LexaroRulesType == LexaroRulesType::TWO_PLAYER_TIMED;
        // Up to 5 the exact number is shown; 6 and more become "5+".
        _chatCount.Set(count > MaxShownCount ? Concat(MaxShownCount, '+') : Concat(count));
        _pipStatus.Set(count > 0 && !isTimed ? VisibilityStatus::Visible : VisibilityStatus::Hidden);
    }

    ObserverOf<Text> _chatRoomId;
    Connection _unreadCountChanges;
    Observable<Text> _chatCount;
    Observable<VisibilityStatus> _pipStatus;
};

// The speech bubble on the board. It shows the newest message in the match's chat.
class ChatRoomReactionContent final : public ObservableBehaviour {
public:
    static void Describe(PartFields& f) { PART_FIELDS(f, ChatRoomReactionContent, _chatRoomIdObserver); }

private:
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _lastChatMessage, _isShown, _animationFinished);
    }
    // Subscribes only while the part is enabled; OnDisabled drops the connections and hides the
    // bubble, so that it doesn't reappear with an old message.
    void OnEnabled() override {
        auto show = [this](auto& e) { ShowMessage(e.RoomId, e.Message); };
        _connections += DomainEvents::RegisterDomainEventHandler<ChatRoomNewMessageSentEvent>(show);
        _connections += DomainEvents::RegisterDomainEventHandler<EducationCoachPraiseMessageEvent>(show);
        _connections +=
            DomainEvents::RegisterDomainEventHandler<ChatRoomNewMessagesReceivedEvent>([this](auto& e) {
                // Of several messages that arrive together, only the last is shown. If it is the
                // player's own, nothing is shown here, because ChatRoomNewMessageSentEvent covers
                // the messages that the player sends.
                if (!e.Messages.empty() &&
                    !LexaroPlayerServiceHelper::GetIsSelf(e.Messages.back()->SenderId)) {
                    ShowMessage(e.RoomId, e.Messages.back());
                }
            });
    }
    void OnDisabled() override {
        _connections.Clear();
        _isShown.Set(false);
    }
    void ShowMessage(const Text& roomId, const Ref<ChatRoomMessageModel>& line) {
        // The events come from all rooms, so those of other chats are filtered out. A message that
        // arrives while a popup is open is dropped, not shown later.
        if (roomId != _chatRoomIdObserver.GetValue<Text>() || Service<IPopupsService>()->IsPopupOpen()) {
            return;
        }
        _lastChatMessage.Clear(false);
        _lastChatMessage.Add(line);
        // The flag may still be true from the previous message. Setting it by force makes the
        // screen react to the new one as well.
        _isShown.Set(true, /*forceSet=*/true);
        Start(PlaceBelowSeat(line->SenderId));
    }
    // With several opponents, the bubble lies below the seat of the one who speaks. A wide bubble can't go
    // far enough, so its pointer goes the rest of the way.
    Routine PlaceBelowSeat(int speakerId) {
        static constexpr float SeatsWidth = 724;  // the width of all seats together
        static constexpr float Margin = 24, PointerMargin = 48;
        co_await NextFrame();  // by then, the list has created the bubble
        const auto opponents = Service<ILexaroGameService>()->OpponentsIds();
        const auto seat = std::ranges::find(opponents, speakerId);
        auto* bubble = node->FindDeep("Bubble");
        // The bubble stays where the screen has put it if there is only one opponent, or if the
        // speaker isn't an opponent, such as the player himself.
        if (!bubble || opponents.size() < 2 || seat == opponents.end()) co_return;
        // Counts the seats from the right, so the last opponent has the offset 0. With three
        // opponents, a step is 724 / 4 = 181, which gives 362, 181 and 0.
        const float seatOffset = float(opponents.end() - seat - 1) * SeatsWidth / float(opponents.size() + 1);
        // The farthest that the bubble can move left and still keep the margin on both sides. If
        // the part is 724 wide and the bubble 400, this is 724 - 48 - 400 = 276.
        const float maxOffset = Rect()->Size().x - 2 * Margin - bubble->Rect()->Size().x;
        const float bubbleOffset = std::min(seatOffset, maxOffset);
        auto move = [](Node& part, float rightOffset) {
            part.Rect()->anchoredPosition = Vec2{-rightOffset, part.Rect()->anchoredPosition->y};
        };
        move(*bubble, Margin + bubbleOffset);
        // The pointer moves inside the bubble, so it only needs the rest of the distance. For a
        // seat at 362 and a bubble stopped at 276, that is 86 in addition to its margin, 134 in
        // all.
        move(*bubble->Find("Pointer"), PointerMargin + seatOffset - bubbleOffset);
    }

    ObserverOf<Text> _chatRoomIdObserver;
    Connections _connections;
    ObservableList<Ref<ChatRoomMessageModel>> _lastChatMessage;
    Observable<bool> _isShown;
    // Hides the bubble when the screen reports the end of the animation. The message itself stays
    // in the list until the next one replaces it.
    Observable<Action<>> _animationFinished{[this] { _isShown.Set(false); }};
};

}

// Most of these classes are visible only in this source file, so other code can reach them just by
// their registered names. These names must match those in the screen files.
void RegisterMessageViews() {
    Assets::RegisterData<EmoticonStyle>("EmoticonStyle");
    // The base class itself serves as the cell for plain text, under a name that differs from its
    // own.
    Parts::Register<ChatRoomMessageItemBaseVM>("ChatRoomMessageItemTextVM");
    REGISTER_PARTS(ChatRoomMessageItemTextBubbleVM, ChatRoomMessageItemEmoteVM, ChatRoomMessageItemWelcomeVM,
        GameRoomsWelcomeMessageVM, ChatRoomMatchSummaryItemVM, ChatRoomMatchSummaryItemPlayerVM,
        TournamentSummaryMessageVM, ChatRoomQuickReactionVM, ChatRoomInformationVM, ChatRoomReactionContent);
}

}
