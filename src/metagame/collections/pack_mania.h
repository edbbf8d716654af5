// Pack mania, or VureDuvid: events during which some game modes give card packs in addition to their prizes.
#pragma once
#include "framework/shell/timer_model.h"
#include "framework/shell/api/dynamic_game_popup.h"
#include "metagame/api/commodity_model.h"
#include "metagame/api/records/pack_mania.h"

namespace Lexaro {

struct LexaroArenaModel;

enum class VureduvidAmountModifier : int32_t { PLUS_ONE = 0, PER_TWO = 1 };
ENUM_NAMES(VureduvidAmountModifier, PLUS_ONE, PER_TWO)

// A timed event adds packs to the prizes of some game modes while its own time runs. A fixed event multiplies
// the packs of an arena room for as long as the room is open.
struct VureDuvidEventModel : ModelBase {
    const Ref<VureDuvidBaseEventDto> Dto;
    Ref<::Harbix::TimerModel> TimerModel;  // null for a fixed event whose room isn't known yet
    std::set<GameMode> GameModes;
    VureduvidAmountModifier AmountModifier;

    explicit VureDuvidEventModel(const Ref<VureDuvidTimedEventDto>& timed);
    explicit VureDuvidEventModel(const Ref<VureDuvidFixedEventDto>& fixed);
    bool IsActive() const { return TimerModel && TimerModel->IsActive(); }
    void CallCTA();  // follows the link of the event's button
};

struct VureDuvidInfoConfig final : DynamicGamePopupConfig {
    Text EventId;

    explicit VureDuvidInfoConfig(Text eventId)
        : DynamicGamePopupConfig("VureDuvid_Info_Popup", "lobby/collections2.ab"),
          EventId(std::move(eventId)) {}
};

class VureDuvidController {
public:
    Routine Load();
    void SetEvents(
        const VureDuvidManifestResponse& manifest);  // leaves out events that aren't for this player

    Ref<VureDuvidEventModel> CurrentModel() const;  // the first active event; timed events come first
    bool HasActiveEvent() const { return bool(CurrentModel()); }
    std::set<GameMode> GetGameModes() const;  // of all active events
    Ref<VureDuvidEventModel> GetActiveTimedEvent(GameMode mode) const;
    std::vector<Ref<HarbixRewardModel>> GenerateRewardModels(GameMode mode) const;

    static Ref<VureDuvidInfoConfig> MakeInfoPopup(
        Text eventId = nullptr);  // null stands for the current event
    Ref<VureDuvidEventModel> GetEvent(const Text& id) const;

private:
    void UpdateRoomTimes();  // gives each fixed event the opening times of its room

    std::vector<Ref<VureDuvidEventModel>> _events;
    std::vector<Ref<LexaroArenaModel>> _rooms;
    Connection _arenaUpdates = SubscribeToArenas();
    Connection SubscribeToArenas();
};

void RegisterPackManiaViews();

}
