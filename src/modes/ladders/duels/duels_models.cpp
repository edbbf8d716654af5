/*
 * Builds the rows of a ladder from the server's tree, and later brings them up to date. The
 * constructor goes through the wins from 0 to Goal - 1, makes a duel for each, and adds a prize
 * where a fixed reward has that score; a prize with a chest ends the current group, and the
 * completion prize ends the last one. For an update, a second model is built from the newer tree,
 * and UpdateLeaderboardModel copies its values into the existing rows with the same SortID.
 */
#include "modes/ladders/duels/duels_models.h"

#include "engine/random.h"
#include "modes/api/records/tree_climb.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/log.h"
#include "rules/play/api/records/ladder_parcels.h"

namespace Lexaro {

using enum DuelsLeaderboardRows;

// Limits of DuelsTierModel::TotalOpponents, which is drawn at random.
static constexpr int FEWEST_OPPONENTS = 325, MOST_OPPONENTS = 1643;

LocalizableString DuelsTierModel::WinsAwayLocalized() const {
    if (WinsAway < 1) return "DUELS_PRIZECLIMB_TOP_PRIZE_UNLOCKED"_text;
    if (WinsAway == 1) return "POPUP_DUELS_MATCH_START_WIN_AWAY"_text;
    return "POPUP_DUELS_MATCH_START_WINS_AWAY"_text;
}

static Ref<DuelsTierModel> CreatePrizeRow(DuelsLeaderboardRows type, int wins, int position,
    const std::vector<Ref<LineItemAdjustmentDto>>& lines, bool isClaimed) {
    auto row = Make<DuelsTierModel>();
    row->Type = type;
    row->Number = wins;
    // With 3 wins, a prize for 5 wins is 2 away. For a prize for 2 wins the difference is -1,
    // which becomes 0.
    row->WinsAway = std::max(wins - position, 0);
    row->Rewards = HarbixRewardModel::CreateRewards(lines);
    for (auto& reward : row->Rewards) {
        // A prize with nothing but plain currencies keeps a null Chest, and the constructor then
        // puts it into HiddenTierRewards instead of a group.
        if (!HarbixCommodityComparer::Contains(reward->CommodityKey)) row->Chest = reward;
    }
    if (isClaimed) row->MarkCollected();
    return row;
}

// Rows below Position are history, the others are still to come. At Position 3, winsBefore 0 to 2
// give won duels, 3 gives duel number 4 with WinsAway 0, and 5 gives duel number 6 with WinsAway
// 2.
Ref<DuelsTierModel> DuelsLeaderboardModel::CreateDuelRow(const LexaroTreeClimbDto& tree, int winsBefore) {
    auto row = Make<DuelsTierModel>();
    row->Number = winsBefore + 1;
    row->WinsAway = std::max(winsBefore - Position, 0);
    if (winsBefore >= Position) {
        // Drawn anew for each model, so an update from a newer tree also brings a new number.
        row->TotalOpponents = Engine::Random::Range(FEWEST_OPPONENTS, MOST_OPPONENTS + 1);
        return row;
    }
    auto match = tree.WinningMatches.Get(winsBefore);
    if (match) {
        MatchHistoryIds.push_back(match->OpponentId);
    } else {
        Log::Error("Unable to find a winning match at position", {{"position", winsBefore}});
        // An empty match stands in for the missing one, so that the row still exists and the
        // following rows keep their numbering.
        match = Make<TreeClimbMatch>();
    }
    row->Type = HISTORY;
    row->OpponentID = match->OpponentId;
    row->GameDescription = {Concat(match->MyScore), Concat(match->OpponentScore)};
    return row;
}

DuelsLeaderboardModel::DuelsLeaderboardModel(const LexaroTreeClimbDto& tree)
    : TreeClimbModel(tree,
          tree.EntryCost ? Make<HarbixCostModel>(tree.EntryCost->CommodityKey, tree.EntryCost->Quantity)
                         : nullptr),
      ConfigOverride(tree.ConfigOverride),
      ProgressModel(Make<::Harbix::ProgressModel>(Position, Goal, PreviousPosition)) {
    ProgressModel->ProgressbarTextKey = "EVENTS_LOBBY_DUELS_PROGRESSBAR"_text;
    Rows group;
    int rowId = 0;
    // Adds the prize as the last row of the group. The exchange leaves an empty group for the rows
    // that follow.
    auto closeGroup = [&](const Ref<DuelsTierModel>& prize, int tierId) {
        group.push_back(prize);
        auto& collection = *DuelsTierItems.emplace_back(Make<DuelsCollectionModel>());
        collection.TierID = tierId;
        collection.TierItems = std::exchange(group, {});
    };
    // With a Goal of 5 and a chest for 2 wins, the first group holds duels 1 and 2 and the chest,
    // and the second holds duels 3 to 5 and the completion prize.
    for (int wins = 0; wins < Goal; ++wins) {
        auto duel = CreateDuelRow(tree, wins);
        duel->SortID = rowId++;
        auto fixedReward =
            std::ranges::find(tree.FixedRewards, wins, [](auto& reward) { return reward->Score; });
        if (fixedReward != tree.FixedRewards.end()) {
            auto prize =
                CreatePrizeRow(REWARD, wins, Position, (*fixedReward)->Rewards, (*fixedReward)->Claimed);
            prize->SortID = rowId++;
            prize->Key = (*fixedReward)->Key;
            if (prize->Chest) {
                closeGroup(prize, wins + 1);
            } else {
                HiddenTierRewards.push_back(prize);
            }
        }
        // Added after the prize, because a prize for this number of wins is earned before this
        // duel is played.
        group.push_back(duel);
    }
    CompletionTier = CreatePrizeRow(REWARD_GOAL, Goal, Position, tree.CompletionRewards, tree.Complete);
    CompletionTier->SortID = rowId;
    closeGroup(CompletionTier, Goal);
}

DuelsLeaderboardModel::Rows DuelsLeaderboardModel::AllRows() const {
    Rows rows;
    for (auto& group : DuelsTierItems) {
        rows.insert(rows.end(), group->TierItems.begin(), group->TierItems.end());
    }
    return rows;
}

bool DuelsLeaderboardModel::HasUnclaimedRewards() const {
    // From the goal on, only the completion prize decides. Before it, at Position 4, an
    // uncollected prize for 4 wins counts and one for 6 wins doesn't.
    if (Position >= Goal) return !CompletionTier->IsCollected();
    return std::ranges::any_of(AllRows(),
        [&](auto& row) { return row->IsReward() && row->Number <= Position && !row->IsCollected(); });
}

void DuelsLeaderboardModel::UpdateLeaderboardModel(const DuelsLeaderboardModel& other) {
    HiddenTierRewards = other.HiddenTierRewards;
    const auto newRows = other.AllRows();
    for (auto& row : AllRows()) {
        auto found = std::ranges::find(newRows, row->SortID, [](auto& row) { return row->SortID; });
        // A row without a counterpart keeps its old values. In the others, Number, Key and the
        // rewards stay as they are.
        if (found == newRows.end()) continue;
        auto& newRow = **found;
        row->WinsAway = newRow.WinsAway;
        row->TotalOpponents = newRow.TotalOpponents;
        row->SubType = newRow.SubType;
        row->OpponentID = newRow.OpponentID;
        row->GameDescription = newRow.GameDescription;
        // Has to come last, because it raises the change, and whoever reacts to it should find the
        // other fields already updated.
        row->ChangeType(newRow.Type);
    }
    ProgressModel->Progress = other.Position;
    ProgressModel->ProgressAcknowledged = other.PreviousPosition;
    UpdateTreeClimbModel(other);
}

}
