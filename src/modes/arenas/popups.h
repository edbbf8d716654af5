#pragma once
#include "framework/assets/api/localizable_string.h"
#include "framework/shell/api/popup_content.h"
#include "modes/api/arena_models.h"
#include "modes/api/arena_service.h"

namespace Lexaro {

// One open room: its standings and prizes, and the way in.
struct ArenaRoomConfig : PopupConfig {
    Ref<LexaroArenaModel> Model;
    explicit ArenaRoomConfig(Ref<LexaroArenaModel> room)
        : PopupConfig("Arena_Popup", "lobby/arenas/prefabs.ab"), Model(std::move(room)) {}
};

// After a round.
struct ArenaSummaryConfig : PopupConfig {
    ArenaSummary Summary;
    explicit ArenaSummaryConfig(ArenaSummary summary)
        : PopupConfig("Arena_SummaryPopup", "gamemodes/arena/shared.ab"), Summary(std::move(summary)) {}
};

// After a room has ended.
struct ArenaRewardConfig : PopupConfig {
    Ref<LexaroArenaRewardsModel> Model;
    bool IsOnlyShown = false;  // the rewards stay where they are
    explicit ArenaRewardConfig(Ref<LexaroArenaRewardsModel> results)
        : PopupConfig("Arena_RewardPopup", "lobby/arenas/prefabs.ab"), Model(std::move(results)) {}
};

Ref<PopupConfig> ArenaEntryErrorPopup();

// It has the player's currencies above it.
class ArenaPopupContent : public PopupContent {
public:
    void OnDestroyed() override;

protected:
    void Fields(ObservableBinder& binder) override;
    void ShowRoom(const LexaroArenaModel& room);
    void HoldCounters();  // until it closes, they count only what flies to them

private:
    Observable<LocalizableString> _name;
    Observable<Ref<AssetConfig>> _logo, _background;
    Observable<bool> _isThemed;  // the room has a backdrop of its own
    Observable<int> _mode;
    bool _holdsCounters = false;
};

}
