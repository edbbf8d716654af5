// The options to mute, block or report a player, or to mute a conversation. Popups show them as rows. A
// switch takes effect when the popup closes.
#pragma once
#include "framework/mvvm/observable_list.h"
#include "framework/shell/api/popup_content.h"
#include "social/chat/chat_room_model.h"

namespace Lexaro {

enum class UserSettingsId : int32_t {
    MUTE_USER = 0,
    BLOCK_USER,
    REPORT_USER,
    MUTE_ROOM,
    MUTE_PUBLIC_CHAT,
    KICK_USER,
    PROMOTE_USER,
    MUTE_CONVERSATION,
};

struct UserSettingsModel : ModelBase, IViewTemplateModel {
    UserSettingsId Id{};
    bool IsSettingEnabled = false;
    Function<void()> OnClick;
    Function<void()> ApplyChanges;  // only for switches

    static Ref<UserSettingsModel> Button(UserSettingsId id, Function<void()> onClick);
    static Ref<UserSettingsModel> Switch(UserSettingsId id, Function<bool()> isOn, Function<void(bool)> set);
    int ViewTemplateValue() const override { return int(Id); }
};
using UserSettings = std::vector<Ref<UserSettingsModel>>;

struct UserSettingsPopupModel {
    Ref<LexaroPlayerModel> User{};  // null for a chat with several opponents
    std::vector<int> OpponentIDs{};
    bool FromProfile = false;

    UserSettings GetBasicSettings() const;
};

void OpenChatRoomSettingsPopup(UserSettingsPopupModel model);

// The base of popups that show these options.
class UserSettingsPopupContent : public PopupContent {
public:
    void Settle() override;

protected:
    void ShowSettings(const UserSettings& settings);
    void Fields(ObservableBinder& binder) override;

private:
    void ApplyChangesOnSettings() const;

    ObservableList<Ref<UserSettingsModel>> _basicSettings{true};
    Connection _pauseConnection;
};

}
