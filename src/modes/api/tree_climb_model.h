// The base model of duels, gauntlets and adventures. In these timed events, the player climbs a ladder
// towards a goal. The server's records call a ladder TreeClimb.
#pragma once
#include "framework/shell/timer_model.h"
#include "metagame/api/commodity_model.h"
#include "modes/api/records/cooldown_bypass.h"
#include "platform/foundation/api/records/response.h"
#include "platform/foundation/api/records/tree_climb.h"

namespace Lexaro {

struct GameDetailDto;

// All times are server times.
class TreeClimbModel : public ModelBase {
public:
    int PreviousPosition = 0;  // the position that the player has last seen; views animate the difference
    int Position = 0;
    int WinStreak = 0;
    int Goal = 0;
    ::Harbix::AssetConfig AssetConfig;  // the logo and pictures of this event
    Text TreeId, Name;
    Ref<::Harbix::TimerModel> CooldownModel;  // ends when the next entry is free
    Ref<::Harbix::TimerModel> TimerModel = Make<::Harbix::TimerModel>();
    Ref<HarbixCostModel> EntryCost;  // null if every entry is free
    Text CooldownStoreOverride;

    TreeClimbModel() = default;
    template <std::derived_from<TreeClimbDto> Dto>
    TreeClimbModel(const Dto& record, Ref<HarbixCostModel> entryCost) : EntryCost(std::move(entryCost)) {
        Hydrate(record);
    }
    TreeClimbModel(int position, int previousPosition, int goal, int winStreak, DateTime endDate,
        DateTime nextEntryDate, Ref<HarbixCostModel> entryCost);

    const Text& StyleID() const { return AssetConfig.assetBundleName; }
    DateTime InitTime() const { return TimerModel->InitTime.value_or(DateTime()); }
    DateTime ExpireTime() const { return TimerModel->ExpireTime().value_or(DateTime()); }
    DateTime CooldownExpireTime() const {
        return CooldownModel ? CooldownModel->ExpireTime().value_or(DateTime()) : DateTime();
    }
    bool HasExpirationDate() const { return TimerModel->HasExpirationDate(); }
    bool Active() const;
    bool HasExpired() const;
    bool IsFree() const;

    // ---- These don't call RaiseChange ----

    template <std::derived_from<TreeClimbDto> Dto>
    void Hydrate(const Dto& record) {
        Hydrate(record, {record.AssetName, record.StyleId}, record.CooldownStoreOverride);
    }
    void UpdateNextEntryDate(const TreeClimbDto& record);
    virtual void SetCurrentScore(int score) { Position = score; }
    virtual void SetPreviousScore(int score) { PreviousPosition = score; }

    // ---- These call RaiseChange ----

    void Hydrate(int position, int winStreak, int previousPosition);
    void UpdateNextEntryTime(DateTime time);
    void ResetCooldown();
    // Takes over the position, the win streak, the timers and the entry cost.
    void UpdateTreeClimbModel(const TreeClimbModel& other);

private:
    void Hydrate(const TreeClimbDto& record, ::Harbix::AssetConfig style, Text cooldownStoreOverride);
};

namespace TreeClimbHelper {
// Ends a timed match that has been created, but can't be played. Does nothing without a connection.
void ForfeitFailedMatch(const Ref<ResponseOf<GameDetailDto>>& response);
// Logs an error if the response has no rewards.
bool CheckTreeClimbRewardResponse(const Ref<ResponseOf<TreeClimbRewardResponse>>& response);
std::vector<Ref<HarbixRewardModel>> OnTreeClimbRewardResponse(
    const Ref<ResponseOf<TreeClimbRewardResponse>>& response);
}

}
