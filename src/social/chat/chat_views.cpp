/*
 * Supplies the screens of a chat with their data: the popup, its header and input bar, and the
 * panels with quick reactions. The popup publishes a controller, and part loaders wait for it,
 * load an asset and bind the loaded view to that same controller. Views copy the controller's
 * state into observables when they bind or when the model updates, and pass the player's actions
 * back to it. They therefore share the keyboard state and the room's draft through the controller,
 * not with each other. The functions at the end register the parts and services that a feature
 * record hands to the app.
 */
#include "social/chat/chat_views.h"

#include "app/lobby/api/global_popup_manager.h"
#include "base/strings.h"
#include "engine/input_field.h"
#include "engine/parts.h"
#include "framework/assets/api/asset_service.h"
#include "framework/mvvm/observer.h"
#include "framework/shell/api/popup_content.h"
#include "match/core/api/turn_service.h"
#include "platform/foundation/clock.h"
#include "rules/play/api/records/game.h"
#include "social/chat/register.h"

namespace Lexaro {

// ---- Quick reactions ----

void QuickReactionsVM::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _emotes, _phrases, _spamCooldown, _isOnCooldown, _hideCooldownAction);
    ViewModel::Fields(binder);
}

void QuickReactionsVM::OnModelBind() {
    ViewModel::OnModelBind();
    for (auto [list, type] : {std::pair{&_emotes, ChatRoomQuickReactionType::EMOTE},
             {&_phrases, ChatRoomQuickReactionType::PHRASE}}) {
        // AddRange adds to what is there, so a second bind without this would list the reactions
        // twice.
        list->Clear(false);
        list->AddRange(Service<ChatRoomService>()->GetAvailable(type));
    }
    _cooldownConnection = Model()->ShowCooldownMessage.Connect([this] {
        // The end of the cooldown is set before the flag, so whatever reacts to the flag finds the
        // new time. The flag then stays true until _hideCooldownAction resets it; the end of the
        // cooldown doesn't clear it here.
        _spamCooldown.Set(Model()->Room->SpamCooldownDateTime);
        _isOnCooldown.Set(true);
    });
}

void ChatReactionsKeyboardVM::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _state, _isChatMuted, _toggleChat, _toggleQuickChatMute);
    QuickReactionsVM::Fields(binder);
}

void ChatReactionsKeyboardVM::OnModelUpdate() {
    QuickReactionsVM::OnModelUpdate();
    _isChatMuted.Set(Model()->IsConversationMuted());
}

// The new state is set first, so CloseAction already sees CLOSED. Opening doesn't run it, and it
// may be empty.
void ChatReactionsKeyboardVM::ToggleVM() {
    _state.Set(State() == ChatState::OPENED ? ChatState::CLOSED : ChatState::OPENED);
    if (State() == ChatState::CLOSED && CloseAction) CloseAction();
}

void ChatReactionsKeyboardVM::QuickReactionPressed(const Text& reactionId) {
    // Without this check, a second click after the panel has closed would send another reaction,
    // and ToggleVM would open the panel again.
    if (State() == ChatState::CLOSED) return;
    QuickReactionsVM::QuickReactionPressed(reactionId);
    ToggleVM();
}

namespace {

// ---- The popup ----

class ChatRoomPopupContent final : public PopupContent {
public:
    void ProcessConfig() override {
        PopupContent::ProcessConfig();
        _chat.Set(ConfigAs<ChatRoomPopupConfig>().Controller);
        _chat.Value()->ChangeStateTo(KeyboardStateEnum::SHOW_KEYBOARD);
        // Settle() resets this flag, so the two have to stay paired.
        _chat.Value()->Room->IsOnScreen = true;
    }
    void Settle() override {
        auto chat = _chat.Value();
        // The controller is null if the popup settles before its config was processed. Then there
        // is nothing to leave.
        if (!chat) return;
        chat->Leave();
        chat->Room->IsOnScreen = false;
    }

private:
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _chat);
        PopupContent::Fields(binder);
    }
    Observable<Ref<ChatRoomController>> _chat;
};

// Loads the header, the messages or the input bar of a chat, and binds it to the controller. The chat's
// config names the assets.
class ChatPartLoader final : public Component {
public:
    static void Describe(PartFields& f) { PART_FIELDS(f, ChatPartLoader, _chat, _part); }

private:
    void OnStarted() override {
        _chat.BindModel([this](const Ref<Object>& model) {
            auto chat = model.As<ChatRoomController>();
            // The callback can come without a controller, and then the loader goes on waiting.
            // Once _load holds a load, another call doesn't start a second one, which would put
            // the part under the node twice.
            if (!chat || _load) return;
            auto asset = AssetFrom(*chat->Config);
            if (!asset) return;
            _load = Service<IAssetService>()->CreateGameObjectAsync(
                {asset->AssetName, asset->AssetBundle},
                [chat](Node* part) {
                    if (part) part->Get<ViewModel<>>()->Bind(chat);
                },
                node, AssetContext::GetParentContext(*this));
        });
    }
    // Any name other than the first two, even a misspelt one, gives the asset of the input bar.
    Ref<ChatAssetConfig> AssetFrom(const ChatRoomConfig& config) const {
        if (_part == "Header") return config.HeaderAssetConfig;
        if (_part == "Content") return config.ContentAssetConfig;
        return config.KeyboardAssetConfig;
    }

    ObserverOf<ObservableValue> _chat;
    Text _part;  // "Header", "Content" or "Keyboard"
    Connection _load;
};

// Lifts the edges of a node by `_distance` above their places in the screen file. They glide to each new
// distance, quickly at first and then ever more slowly.
class LiftBinder final : public Component {
public:
    static void Describe(PartFields& f) { PART_FIELDS(f, LiftBinder, _distance, _lower, _upper); }

private:
    // Each tick covers a share of the remaining way that depends on the frame time, so the speed
    // is the same at any frame rate. At 60 frames per second the share is 1 - exp(-0.3), about
    // 0.26: of a distance of 100, the first tick covers about 26 and the second about 19. Once
    // less than 1 is left, the rest is taken in one step, as the shares alone would go on
    // shrinking.
    void OnTick() override {
        static constexpr float Speed = 18;
        const float remaining = _distance.GetValue<float>() - _lifted;
        if (remaining == 0) return;
        const float step =
            std::abs(remaining) < 1 ? remaining : remaining * (1 - std::exp(-Speed * Frame::Delta()));
        _lifted += step;
        // Steps are added to the offsets, so the places from the screen file needn't be stored.
        // With both edges the node moves; with the lower one alone its top stays and it gets
        // shorter.
        if (_lower) Rect()->offsetMin += Vec2{0, step};
        if (_upper) Rect()->offsetMax += Vec2{0, step};
    }

    ObserverOf<float> _distance;
    bool _lower = true, _upper = false;  // the edges that move
    // The sum of the steps so far. It has to match what was added to the offsets, or the edges
    // would end in the wrong place.
    float _lifted = 0;
};

// ---- The header and the input bar ----

// The header of a chat. It shows the opponents, and whether it is the player's turn.
class ChatRoomHeaderVM final : public ViewModel<ChatRoomController> {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _opponents, _names, _isOnTurn, _isMutedConversation, _toggleMuteConversation,
            _openSettingsPopup);
        ViewModel::Fields(binder);
    }
    void OnModelBind() override {
        ViewModel::OnModelBind();
        _opponents.Clear(false);
        _opponents.AddRange(Model()->Room->Users);
        // Drops the connections to the users of an earlier chat before the new ones are added.
        _profileChanges.Clear();
        for (auto& user : Model()->Room->Users) _profileChanges += user->OnChange([this] { ShowNames(); });
        // A turn can change without any change to the chat's model, so it is checked every second.
        // The direct call below spares the header a first second with an old value.
        _secondTicker = Clock::Instance()->SecondTicker.Connect([this] { ShowTurn(); });
        ShowTurn();
    }
    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        ShowNames();
        _isMutedConversation.Set(Model()->IsConversationMuted());
    }
    void ShowNames() {
        std::vector<Text> names;
        for (auto& user : Model()->Room->Users) names.push_back(user->DisplayName());
        _names.Set(Join(names, ", "));
    }
    // The chat covers the match's own header, which tells whose turn it is. So this header does, too, unless
    // the names of several opponents fill it.
    void ShowTurn() {
        Service<ILexaroTurnService> turns;
        // The ticker stays connected when the header is unbound, so the model can be null here.
        const auto opponent = Model() ? Model()->Room->OnlyOpponent() : nullptr;
        // True if the single opponent of this chat also plays in the current game, it is the
        // player's turn and the game isn't over. A chat with somebody from outside the game thus
        // shows no turn. The game's details are read after IsMyTurn() has held.
        _isOnTurn.Set(opponent && turns->IsMyTurn() && turns->GameDetailDto()->Player(opponent->UserId) &&
            !turns->GetGameOverTurn());
    }

    Connections _profileChanges;
    Connection _secondTicker;
    ObservableList<Ref<LexaroPlayerModel>> _opponents{true};
    Observable<Text> _names;
    Observable<bool> _isOnTurn, _isMutedConversation;
    Observable<Action<>> _toggleMuteConversation{
        [this] { Model()->SetConversationMuted(!_isMutedConversation); }};
    Observable<Action<>> _openSettingsPopup{[this] { Model()->OpenSettingsPopup(); }};
};

// A player's picture in a list, such as the opponents in the header of a chat.
class ChatMemberVM final : public ViewModel<LexaroPlayerModel> {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _player);
        ViewModel::Fields(binder);
    }
    void OnModelBind() override {
        ViewModel::OnModelBind();
        _player.Set(Model());
    }
    Observable<Ref<LexaroPlayerModel>> _player;
};

// The input bar: a text field, and a panel with quick reactions that opens below it.
class ChatRoomKeyboardVersusVM final : public QuickReactionsVM {
public:
    static void Describe(PartFields& f) { PART_FIELDS(f, ChatRoomKeyboardVersusVM, _inputTextField); }

private:
    using enum KeyboardStateEnum;

    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _keyboardHeight, _quickReactionVisible, _inputFieldHasText, _opponentIsBlocked,
            _toggleQuickReactions, _openKeyboardOrSend, _unblockOpponent, _onChatSent);
        QuickReactionsVM::Fields(binder);
    }

    void OnModelBind() override {
        QuickReactionsVM::OnModelBind();
        auto& field = *_inputTextField;
        auto& config = *Model()->Config;
        field.characterLimit = config.CharacterLimit;
        field.actionBar = config.CopyPasteEnabled;
        field.emojis = config.EmojisEnabled && ChatRoomLexaroService::IsEmojiSupportEnabled();
        // Without this, a second bind would handle each event of the field twice.
        _connections.Clear();
        _connections +=
            field.selected.Connect([this](const Text&) { Model()->ChangeStateTo(SHOW_KEYBOARD); });
        _connections +=
            field.ended.Connect([this](const Text&, auto reason) { OnMessageInputEndEdit(reason); });
        _connections += field.changed.Connect([this](const Text& text) {
            // A cancelled field changes back to its old text. That change must not overwrite the
            // draft, from which OnMessageInputEndEdit() restores the text.
            if (!_inputTextField->cancelled) Model()->Room->DraftMessage = text;
            // Asked after the draft is stored, since the answer depends on the draft.
            _inputFieldHasText.Set(Model()->CanSendDraft());
        });
        _connections += Model()->NewMessagesSent.Connect([this](const auto&) { _onChatSent.Raise(); });
        ShowDraft();
    }
    void OnModelUnBind() override {
        // The handlers use Model() unchecked, so they are disconnected before the base class
        // unbinds.
        _connections.Clear();
        QuickReactionsVM::OnModelUnBind();
    }
    // Also called when a popup that covered the chat has closed.
    void OnEnabled() override {
        QuickReactionsVM::OnEnabled();
        // Selects directly, because OnModelUpdate() does so just when the state differs from the
        // last one shown. The model is null if the node is enabled before it is bound.
        if (Model()) SelectInputField(Model()->CurrentKeyboardState() == SHOW_KEYBOARD);
    }

    void OnModelUpdate() override {
        QuickReactionsVM::OnModelUpdate();
        const auto state = Model()->CurrentKeyboardState();
        // Set before the call of SelectInputField() below, which reads it.
        _opponentIsBlocked.Set(Model()->IsOpponentBlocked());
        _keyboardHeight.Set(Model()->KeyboardHeight());
        _quickReactionVisible.Set(state == SHOW_QR);
        // Model updates also come for other reasons. Comparing with the last state keeps them from
        // moving the focus: going from SHOW_KEYBOARD to SHOW_QR blurs the field once, and further
        // updates in SHOW_QR leave it alone.
        const auto before = std::exchange(_shownState, state);
        if (state != before) SelectInputField(state == SHOW_KEYBOARD);
    }
    // A blocked opponent outweighs the request: the field is then blurred even if `select` is
    // true.
    void SelectInputField(bool select) {
        if (!select || _opponentIsBlocked) {
            _inputTextField->Blur();
        } else if (!_inputTextField->IsFocused()) {
            _inputTextField->Focus();
        }
    }
    void ShowDraft() { _inputTextField->text = Text(Model()->Room->DraftMessage); }

    // An end for any other reason, such as a lost focus, keeps both the draft and the keyboard
    // state.
    void OnMessageInputEndEdit(InputField::EndReason reason) {
        if (reason == InputField::EndReason::Submitted) return Send();
        if (reason != InputField::EndReason::Cancelled) return;
        // The field shows its old text again, but what the player has written since should not be lost.
        ShowDraft();
        Model()->ChangeStateTo(HIDE);
    }
    // The text field stays selected, so that the player can go on writing.
    void Send() {
        // If nothing was sent, the field keeps its text.
        if (Model()->SendDraft()) ShowDraft();
        Model()->ChangeStateTo(SHOW_KEYBOARD);
        // If the state was SHOW_KEYBOARD already, OnModelUpdate() sees no change and wouldn't
        // focus the field again.
        SelectInputField(Model()->CurrentKeyboardState() == SHOW_KEYBOARD);
    }

    Weak<InputField> _inputTextField;
    KeyboardStateEnum _shownState{};
    Connections _connections;
    Observable<float> _keyboardHeight;
    Observable<bool> _quickReactionVisible, _inputFieldHasText, _opponentIsBlocked;
    ObservableEvent _onChatSent;
    // One button does both: with nothing to send, Send() just brings up the keyboard.
    Observable<Action<>> _openKeyboardOrSend{{this, &ChatRoomKeyboardVersusVM::Send}};
    Observable<Action<>> _toggleQuickReactions{
        [this] { Model()->ChangeStateTo(_quickReactionVisible ? SHOW_KEYBOARD : SHOW_QR); }};
    Observable<Action<>> _unblockOpponent{
        [this] { Service<ChatRoomService>()->SetUserBlocked(Model()->Room->OnlyOpponent()->UserId, false); }};
};

// Loads the game's own pictures of emojis, for all texts. Other emojis come from a font of the system.
class KeyboardEmojiService final : public BaseService {
    void Init() override {
        // Static, so the callback can still use it after Init() has returned, and without
        // capturing it.
        static const AssetConfig sheet("emojis", "dlc/emojis/android.ab");
        _load = Service<IAssetService>()->LoadAsset<SpriteSet>(sheet, [this](const Ref<SpriteSet>& emojis) {
            SpriteSet::emojis = emojis;
            if (emojis) return;
            Log()
                .WithDimension("asset_name", sheet.assetName)
                .WithDimension("asset_bundle", sheet.assetBundleName)
                .Error("Loading the emoji sprite sheet and its texture failed");
        });
    }
    Connection _load;

public:
    // The pointer is static and would otherwise outlive the service, along with the pictures it
    // refers to.
    ~KeyboardEmojiService() override { SpriteSet::emojis = nullptr; }
};

}

static void RegisterChat() {
    REGISTER_PARTS(ChatRoomPopupContent, ChatPartLoader, LiftBinder, ChatRoomHeaderVM, ChatMemberVM,
        ChatRoomKeyboardVersusVM, ChatReactionsKeyboardVM);
    RegisterConversationView();
    RegisterMessageViews();
    RegisterUserSettings();
}

static void RegisterChatServices() {
    // One instance is registered under both the class and its interface, so callers of either
    // share the same state.
    auto chat = Make<ChatRoomLexaroService>();
    CommonServiceFactory::Register<ChatRoomService, ChatRoomService>();
    CommonServiceFactory::Register<ChatRoomLexaroService>(chat);
    CommonServiceFactory::Register<IChatRoomLexaroService>(chat);
    CommonServiceFactory::Register<KeyboardEmojiService, KeyboardEmojiService>();
    // Answers true right after asking for the popup, without waiting for it to open or close.
    Service<GlobalPopupManager>()->Add(NavigationViews::POPUP_GAME_CHAT, [](auto&, Answer<bool> callback) {
        Service<IChatRoomLexaroService>()->OpenChatRoomPopup(GameMode::MODERN);
        callback(true);
    });
}

// The emoji service is started here because none of the views above asks for it.
const Feature ChatFeature{
    .parts = RegisterChat,
    .services = RegisterChatServices,
    .start = {{StartStage::LATE, Initialize<IChatRoomLexaroService>},
        {StartStage::LATE, Initialize<KeyboardEmojiService>}},
};

}
