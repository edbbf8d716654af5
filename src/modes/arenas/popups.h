// The popups of the arenas. IPopupsService::OpenPopup takes one of these configs.
#pragma once
#include "framework/assets/api/localizable_string.h"
#include "framework/shell/api/popup_content.h"
#include "modes/api/arena_models.h"
#include "modes/api/arena_service.h"

namespace Lexaro {

// The popup of an open room, with its standings and prizes and the button that starts a round.
struct ArenaRoomConfig : PopupConfig {
    Ref<LexaroArenaModel> Model;
    explicit ArenaRoomConfig(Ref<LexaroArenaModel> room)
        : PopupConfig("Arena_Popup", "lobby/arenas/prefabs.ab"), Model(std::move(room)) {}
};

// The popup after a round, with its score and prizes and the offer to play another one.
struct ArenaSummaryConfig : PopupConfig {
    ArenaSummary Summary;
    explicit ArenaSummaryConfig(ArenaSummary summary)
        : PopupConfig("Arena_SummaryPopup", "gamemodes/arena/shared.ab"), Summary(std::move(summary)) {}
};

// The popup after a room has ended, with the final standings and the prizes that the player has won.
struct ArenaRewardConfig : PopupConfig {
    Ref<LexaroArenaRewardsModel> Model;
    bool IsOnlyShown = false;  // the rewards are shown, but not granted
    explicit ArenaRewardConfig(Ref<LexaroArenaRewardsModel> results)
        : PopupConfig("Arena_RewardPopup", "lobby/arenas/prefabs.ab"), Model(std::move(results)) {}
};

// Says that the round couldn't be started.
Ref<PopupConfig> ArenaEntryErrorPopup();

// Base class of these popups. It shows the room's name and art. When it closes, the currency counters at the
// top of the screen are brought up to date.
class ArenaPopupContent : public PopupContent {
public:
    void OnDestroyed() override;

protected:
    void Fields(ObservableBinder& binder) override;
    void ShowRoom(const LexaroArenaModel& room);
    // Until the popup closes, the currency counters only change when rewards fly up to them.
    void HoldCounters();

private:
    Observable<LocalizableString> _name;
    Observable<Ref<AssetConfig>> _logo, _background;
    Observable<bool> _isThemed;  // the room has a background of its own
    Observable<int> _mode;
    Connection _counterHold;
};

}
