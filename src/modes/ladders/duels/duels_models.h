// A duels ladder: a row for each duel, the prizes between them and the top prize, in groups that each end in a prize.
#pragma once
#include "framework/assets/api/localizable_string.h"
#include "framework/shell/progress_model.h"
#include "modes/api/tree_climb_model.h"

namespace Lexaro {

struct DuelModuleConfig;
struct LexaroTreeClimbDto;

enum class DuelsLeaderboardRows : int32_t { PLAY = 0, DEFAULT = 1, REWARD = 2, HISTORY = 3, REWARD_GOAL = 4 };
enum class DuelsLeaderboardRowsSubtype : int32_t { NONE = 0, TIMED = 1, COLLECTED = 2 };
enum class DuelsWinStreakLevel : int32_t { NONE = 0, SMALL = 1, MEDIUM = 3, LARGE = 6 };

constexpr DuelsWinStreakLevel GetDuelsWinstreakLevel(int streak) {
    return streak > 2 ? DuelsWinStreakLevel::MEDIUM
        : streak > 0  ? DuelsWinStreakLevel::SMALL
                      : DuelsWinStreakLevel::NONE;
}

struct DuelsTierModel : ModelBase {
    int SortID = -1;  // the higher, the higher up
    int Number = -1;  // of a duel, from 1; of a prize, the wins that earn it
    int WinsAway = 0;
    int TotalOpponents = 0;  // among whom the rival of a duel to come is found
    DuelsLeaderboardRows Type = DuelsLeaderboardRows::DEFAULT;
    DuelsLeaderboardRowsSubtype SubType{};

    // A duel that is won
    int OpponentID = 0;
    std::vector<Text> GameDescription;  // the own score, and the opponent's

    // A prize
    Text Key;  // by which it is claimed
    std::vector<Ref<HarbixRewardModel>> Rewards;
    Ref<HarbixRewardModel> Chest;  // the last of them that is no plain currency

    bool IsReward() const { return Type == DuelsLeaderboardRows::REWARD || IsCompletionReward(); }
    bool IsCompletionReward() const { return Type == DuelsLeaderboardRows::REWARD_GOAL; }
    bool IsCollected() const { return SubType == DuelsLeaderboardRowsSubtype::COLLECTED; }
    LocalizableString WinsAwayLocalized() const;

    void ChangeType(DuelsLeaderboardRows type) { Type = type, RaiseChange(); }
    void MarkCollected() { SubType = DuelsLeaderboardRowsSubtype::COLLECTED, RaiseChange(); }
    int CompareTo(const DuelsTierModel& other) const { return other.SortID - SortID; }
};

struct DuelsCollectionModel : ModelBase {
    int TierID = 0;
    std::vector<Ref<DuelsTierModel>> TierItems;  // from below

    int CompareTo(const DuelsCollectionModel& other) const {
        return other.TierItems[0]->SortID - TierItems[0]->SortID;
    }
};

class DuelsLeaderboardModel final : public TreeClimbModel {
public:
    using Rows = std::vector<Ref<DuelsTierModel>>;

    explicit DuelsLeaderboardModel(const LexaroTreeClimbDto& tree);

    std::vector<Ref<DuelsCollectionModel>> DuelsTierItems;  // from below
    Ref<DuelsTierModel> CompletionTier;
    Rows HiddenTierRewards;  // of plain currencies: they have no row
    std::vector<int> MatchHistoryIds;
    Ref<DuelModuleConfig> ConfigOverride;
    Ref<::Harbix::ProgressModel> ProgressModel;

    Rows AllRows() const;  // in the order in which the player passes them
    bool HasUnclaimedRewards() const;
    bool IsDone() const { return Position >= Goal && CompletionTier->IsCollected(); }
    void UpdateLeaderboardModel(const DuelsLeaderboardModel& other);  // the rows stay the same objects

private:
    Ref<DuelsTierModel> DuelRow(const LexaroTreeClimbDto& tree, int winsBefore);
};

}
