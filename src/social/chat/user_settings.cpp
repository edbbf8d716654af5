/*
 * Builds the rows with which a player mutes, blocks or reports somebody, and the popups that show
 * them. GetBasicSettings makes the rows, and each row carries closures for its own action.
 * ShowSettings puts them into the list that the screen file binds. A click on a switch changes
 * only the row; the services hear of it through ApplyChanges, when the popup settles or the app is
 * paused. The report row acts at once: it opens a second popup, which reports the user from
 * OnOutroAfterAcceptComplete.
 */
#include "social/chat/user_settings.h"

#include "engine/parts.h"
#include "framework/mvvm/client_events.h"
#include "framework/shell/api/popups_service.h"
#include "metagame/api/bot_service.h"
#include "metagame/api/player_service.h"
#include "social/chat/chat_room_service.h"
#include "social/chat/register.h"

namespace Lexaro {

namespace {

class ChatRoomConfirmationPopupContent final : public PopupContent {
public:
    struct Config : PopupConfig {
        Ref<LexaroPlayerModel> User;
        bool FromProfile;
        Config(Ref<LexaroPlayerModel> user, bool fromProfile)
            : PopupConfig("ChatRoomConfirmationPopupContent", "popups/chatroom.ab"),
              User(std::move(user)),
              FromProfile(fromProfile) {}
    };

    void ProcessConfig() override {
        PopupContent::ProcessConfig();
        _userName.Set(ConfigAs<Config>().User->DisplayName());
    }
    void OnOutroAfterAcceptComplete() override {
        Service<ChatRoomService>()->ReportUser(
            ConfigAs<Config>().User->UserId, ConfigAs<Config>().FromProfile);
    }

private:
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _userName);
        PopupContent::Fields(binder);
    }
    Observable<Text> _userName;
};

class ChatRoomSettingsPopupContent final : public UserSettingsPopupContent {
public:
    struct Config : PopupConfig {
        UserSettingsPopupModel Model;
        explicit Config(UserSettingsPopupModel model)
            : PopupConfig("ChatRoomSettingsPopupContent", "popups/chatroom.ab"), Model(std::move(model)) {}
    };

    void ProcessConfig() override {
        PopupContent::ProcessConfig();
        auto& model = ConfigAs<Config>().Model;
        // A chat with several opponents has no User, so the null check must come before the lookup
        // of the bot.
        if (model.User && Service<IBotService>()->IsPracticeBot(model.User->UserId)) {
            titleLocalizationKey = "POPUP_BOTCHATSETTINGS_TITLE";
        }
        auto settings = model.GetBasicSettings();
        // This row only tells the player where to mute everybody but friends.
        settings.push_back(UserSettingsModel::Button(UserSettingsId::MUTE_PUBLIC_CHAT, nullptr));
        ShowSettings(settings);
    }
};

class UserSettingVM final : public ViewModel<UserSettingsModel> {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _isSettingEnabled, _onClick);
        ViewModel::Fields(binder);
    }
    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        _isSettingEnabled.Set(Model()->IsSettingEnabled);
    }

    Observable<bool> _isSettingEnabled;
    Observable<Action<>> _onClick{[this] { Model()->OnClick(); }};
};

}

// ---- Rows ----

Ref<UserSettingsModel> UserSettingsModel::Button(UserSettingsId id, Function<void()> onClick) {
    auto row = Make<UserSettingsModel>();
    row->Id = id;
    row->OnClick = std::move(onClick);
    return row;
}

Ref<UserSettingsModel> UserSettingsModel::Switch(
    UserSettingsId id, Function<bool()> isOn, Function<void(bool)> set) {
    // The closures below hold a plain reference to the row. They are stored in the row itself, so
    // a Ref would form a cycle that keeps the row alive forever. Don't copy them to a place that
    // outlives the row.
    auto newRow = Button(id, nullptr);
    auto& row = *newRow;
    row.IsSettingEnabled = isOn();
    row.OnClick = [&row] {
        row.IsSettingEnabled = !row.IsSettingEnabled;
        row.RaiseChange();
    };
    row.ApplyChanges = [&row, isOn = std::move(isOn), set = std::move(set)] {
        // Compares with the state at this moment, so a switch that was clicked twice sets nothing.
        // A second call is harmless as well: after a change from false to true, the pause calls
        // set(true), and when the popup closes, true equals isOn() and nothing more happens.
        if (row.IsSettingEnabled != isOn()) set(row.IsSettingEnabled);
    };
    return newRow;
}

static void SetBlocked(int userId, bool blocked) {
    Service<ILexaroPlayerService> players;
    // A blocked player can't stay a favorite, so that mark is removed first. Unblocking doesn't
    // bring it back.
    if (auto player = players->GetPlayer(userId); blocked && player->IsFavorite()) {
        players->FavoritePlayer(player, false);
    }
    Service<ChatRoomService>()->SetUserBlocked(userId, blocked);
}

UserSettings UserSettingsPopupModel::GetBasicSettings() const {
    using enum UserSettingsId;
    const Service<ChatRoomService> chat{};
    // With a User, muting covers just that player, otherwise everybody in OpponentIDs. The lambda
    // uses `this`, but it is called right here, while the closures are built. Each closure thus
    // owns a copy of the ids and can outlive this model.
    auto userIds = [this] { return User ? std::vector{User->UserId} : OpponentIDs; };
    auto mute = UserSettingsModel::Switch(
        User ? MUTE_USER : MUTE_CONVERSATION,
        [chat, ids = userIds()] { return chat->IsConversationMuted(ids); },
        [chat, ids = userIds()](bool muted) { chat->SetConversationMuted(ids, muted); });
    // Blocking and reporting need one particular player, so a chat with several opponents gets
    // only the switch to mute it.
    if (!User) return {mute};
    const int id = User->UserId;
    return {mute,
        UserSettingsModel::Switch(
            BLOCK_USER, [chat, id] { return chat->IsUserBlocked(id); },
            [id](bool blocked) { SetBlocked(id, blocked); }),
        UserSettingsModel::Button(REPORT_USER, [user = User, fromProfile = FromProfile] {
            Service<IPopupsService>()->OpenPopup(
                Make<ChatRoomConfirmationPopupContent::Config>(user, fromProfile));
        })};
}

// ---- Popups ----

void OpenChatRoomSettingsPopup(UserSettingsPopupModel model) {
    Service<IPopupsService>()->OpenPopup(Make<ChatRoomSettingsPopupContent::Config>(std::move(model)));
}

void UserSettingsPopupContent::ShowSettings(const UserSettings& settings) {
    _basicSettings.Clear();
    _basicSettings.AddRange(settings);
    // The system can end a paused app without closing its popups, and the switches would then be
    // lost. Hence they are applied on pause too, while the popup stays open.
    _pauseConnection = DomainEvents::RegisterDomainEventHandler<ApplicationPauseEvent>([this](auto& e) {
        if (e.IsPaused) ApplyChangesOnSettings();
    });
}

void UserSettingsPopupContent::Settle() {
    ApplyChangesOnSettings();
}

void UserSettingsPopupContent::ApplyChangesOnSettings() const {
    for (auto setting : _basicSettings) {
        // Buttons have no ApplyChanges, because they act on the click.
        if (setting->ApplyChanges) setting->ApplyChanges();
    }
}

void UserSettingsPopupContent::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _basicSettings);
    PopupContent::Fields(binder);
}

void RegisterUserSettings() {
    REGISTER_PARTS(ChatRoomSettingsPopupContent, ChatRoomConfirmationPopupContent, UserSettingVM);
}

}
