// Pack mania: events during which some game modes give card packs on top of their prizes.
#pragma once
#include "framework/shell/timer_model.h"
#include "framework/shell/api/dynamic_game_popup.h"
#include "metagame/api/commodity_model.h"
#include "metagame/api/records/pack_mania.h"

namespace Lexaro {

struct LexaroArenaModel;

enum class VureduvidAmountModifier : int32_t { PLUS_ONE = 0, PER_TWO = 1 };
ENUM_NAMES(VureduvidAmountModifier, PLUS_ONE, PER_TWO)

// A timed event adds packs while its own time runs; a fixed one multiplies them, as long as its arena room is open.
struct VureDuvidEventModel : ModelBase {
    const Ref<VureDuvidBaseEventDto> Dto;
    Ref<::Harbix::TimerModel> TimerModel;  // of a fixed one, none until its room is known
    std::set<GameMode> GameModes;
    VureduvidAmountModifier AmountModifier;

    explicit VureDuvidEventModel(const Ref<VureDuvidTimedEventDto>& timed);
    explicit VureDuvidEventModel(const Ref<VureDuvidFixedEventDto>& fixed);
    bool IsActive() const { return TimerModel && TimerModel->IsActive(); }
    void CallCTA() const;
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
    void Take(const VureDuvidManifestResponse& manifest);  // those for which the player is eligible

    Ref<VureDuvidEventModel> CurrentModel() const;  // the first that is active; timed ones come first
    bool HasActiveEvent() const { return bool(CurrentModel()); }
    std::set<GameMode> GetGameModes() const;  // of all that are active
    Ref<VureDuvidEventModel> GetActiveTimedEvent(GameMode mode) const;
    std::vector<Ref<HarbixRewardModel>> GenerateRewardModels(GameMode mode) const;

    static Ref<VureDuvidInfoConfig> InfoPopup(Text eventId = nullptr);  // otherwise of the current one
    Ref<VureDuvidEventModel> GetEvent(const Text& id) const;

private:
    void FollowRooms();

    std::vector<Ref<VureDuvidEventModel>> _events;
    std::vector<Ref<LexaroArenaModel>> _rooms;
    Connection _arenaUpdates = ListenToArenas();
    Connection ListenToArenas();
};

void RegisterPackManiaViews();

}
