// The model of a duels ladder. It has a row for each duel and for each prize, in groups that end with a
// prize. The row at the top is the top prize.
#pragma once
#include "framework/assets/api/localizable_string.h"
#include "framework/shell/progress_model.h"
#include "modes/api/tree_climb_model.h"

namespace Lexaro {

struct DuelModuleConfig;
struct LexaroTreeClimbDto;

enum class DuelsLeaderboardRows : int32_t { PLAY = 0, DEFAULT = 1, REWARD = 2, HISTORY = 3, REWARD_GOAL = 4 };
ENUM_NAMES(DuelsLeaderboardRows, PLAY, DEFAULT, REWARD, HISTORY, REWARD_GOAL)
enum class DuelsLeaderboardRowsSubtype : int32_t { NONE = 0, TIMED = 1, COLLECTED = 2 };
ENUM_NAMES(DuelsLeaderboardRowsSubtype, NONE, TIMED, COLLECTED)

// Each value is the length of the shortest winning streak of this level.
enum class DuelsWinStreakLevel : int32_t { NONE = 0, SMALL = 1, MEDIUM = 3, LARGE = 6 };
ENUM_NAMES(DuelsWinStreakLevel, NONE, SMALL, MEDIUM, LARGE)

// Never returns LARGE, because no screen distinguishes it from MEDIUM.
constexpr DuelsWinStreakLevel GetDuelsWinstreakLevel(int streak) {
    using enum DuelsWinStreakLevel;
    if (streak >= int(MEDIUM)) return MEDIUM;
    return streak >= int(SMALL) ? SMALL : NONE;
}

// A row of the ladder.
struct DuelsTierModel : ModelBase {
    int SortID = -1;  // identifies the row when the ladder is updated
    int Number = -1;  // the number of the duel, from 1; for a prize, how many wins earn it
    int WinsAway = 0;
    int TotalOpponents = 0;  // shown for a duel to come: the number of possible opponents
    DuelsLeaderboardRows Type = DuelsLeaderboardRows::DEFAULT;
    DuelsLeaderboardRowsSubtype SubType{};

    // ---- Only for a duel that the player has won ----
    int OpponentID = 0;
    std::vector<Text> GameDescription;  // the player's score, and the opponent's

    // ---- Only for a prize ----
    Text Key;  // identifies the prize when it is claimed
    std::vector<Ref<HarbixRewardModel>> Rewards;
    Ref<HarbixRewardModel> Chest;  // the last reward that isn't a plain currency

    bool IsReward() const { return Type == DuelsLeaderboardRows::REWARD || IsCompletionReward(); }
    bool IsCompletionReward() const { return Type == DuelsLeaderboardRows::REWARD_GOAL; }
    bool IsCollected() const { return SubType == DuelsLeaderboardRowsSubtype::COLLECTED; }
    LocalizableString WinsAwayLocalized() const;

    void ChangeType(DuelsLeaderboardRows type) {
        Type = type;
        RaiseChange();
    }
    void MarkCollected() {
        SubType = DuelsLeaderboardRowsSubtype::COLLECTED;
        RaiseChange();
    }
    int CompareTo(const DuelsTierModel& other) const { return other.SortID - SortID; }
};

// A group of rows.
struct DuelsCollectionModel : ModelBase {
    int TierID = 0;
    std::vector<Ref<DuelsTierModel>> TierItems;  // from the bottom to the top

    int CompareTo(const DuelsCollectionModel& other) const {
        return other.TierItems[0]->SortID - TierItems[0]->SortID;
    }
};

class DuelsLeaderboardModel final : public TreeClimbModel {
public:
    using Rows = std::vector<Ref<DuelsTierModel>>;

    explicit DuelsLeaderboardModel(const LexaroTreeClimbDto& tree);

    std::vector<Ref<DuelsCollectionModel>> DuelsTierItems;  // from the bottom to the top
    Ref<DuelsTierModel> CompletionTier;
    Rows HiddenTierRewards;  // prizes that are plain currencies, and have no row
    std::vector<int> MatchHistoryIds;
    Ref<DuelModuleConfig> ConfigOverride;
    Ref<::Harbix::ProgressModel> ProgressModel;

    Rows AllRows() const;  // in the order in which the player passes them
    bool HasUnclaimedRewards() const;
    bool IsDone() const { return Position >= Goal && CompletionTier->IsCollected(); }
    void UpdateLeaderboardModel(const DuelsLeaderboardModel& other);  // keeps the rows, and updates them

private:
    Ref<DuelsTierModel> CreateDuelRow(const LexaroTreeClimbDto& tree, int winsBefore);
};

}
