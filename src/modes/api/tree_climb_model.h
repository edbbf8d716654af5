// A ladder of the server, as duels, gauntlets and adventures show it: a timed event in which a position climbs towards a goal.
#pragma once
#include "framework/shell/timer_model.h"
#include "metagame/api/commodity_model.h"
#include "modes/api/records/cooldown_bypass.h"
#include "platform/foundation/api/records/response.h"
#include "platform/foundation/api/records/tree_climb.h"

namespace Lexaro {

struct GameDetailDto;

// All times are the server's.
class TreeClimbModel : public ModelBase {
public:
    int PreviousPosition = 0;  // what the player has seen: views move from there
    int Position = 0;
    int WinStreak = 0;
    int Goal = 0;
    ::Harbix::AssetConfig AssetConfig;  // its style
    Text TreeId, Name;
    Ref<::Harbix::TimerModel> CooldownModel;  // ends with the next entry that is free
    Ref<::Harbix::TimerModel> TimerModel = Make<::Harbix::TimerModel>();
    Ref<HarbixCostModel> EntryCost;  // none: every entry is free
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

    // ---- These tell nobody ----

    template <std::derived_from<TreeClimbDto> Dto>
    void Hydrate(const Dto& record) {
        Hydrate(record, {record.AssetName, record.StyleId}, record.CooldownStoreOverride);
    }
    void UpdateNextEntryDate(const TreeClimbDto& record);
    virtual void SetCurrentScore(int score) { Position = score; }
    virtual void SetPreviousScore(int score) { PreviousPosition = score; }

    // ---- These raise a change ----

    void Hydrate(int position, int winStreak, int previousPosition);
    void UpdateNextEntryTime(DateTime time);
    void ResetCooldown();
    void UpdateTreeClimbModel(const TreeClimbModel& other);  // but its goal, key, name, style and store

private:
    void Hydrate(const TreeClimbDto& record, ::Harbix::AssetConfig style, Text cooldownStoreOverride);
};

namespace TreeClimbHelper {
// a timed one that could not be synchronised
void ForfeitFailedMatch(const Ref<ResponseOf<GameDetailDto>>& response);
bool CheckTreeClimbRewardResponse(const Ref<ResponseOf<TreeClimbRewardResponse>>& response);  // logs why not
std::vector<Ref<HarbixRewardModel>> OnTreeClimbRewardResponse(
    const Ref<ResponseOf<TreeClimbRewardResponse>>& response);
}

}
