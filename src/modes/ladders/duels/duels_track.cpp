/*
 * Shows the ladder as groups of rows and plays the player's way up as a chain of routines. Show
 * picks the start, GoToStart sets the rows back to that point, and WalkUp then visits each row,
 * turning won duels into history and stopping at prizes to claim them from the server. The row
 * models carry the shared state: the walk changes their type or marks them collected, and the row
 * views copy from them. Show has to come first, because both routines work from the ladder and the
 * start position it stores.
 */
#include "modes/ladders/duels/duels_track.h"

#include "base/awaited.h"
#include "framework/shell/api/loading_screen_service.h"
#include "metagame/api/player_service.h"
#include "metagame/api/prize_box_service.h"
#include "metagame/api/profile_service.h"
#include "modes/ladders/duels/duels_service.h"
#include "modes/ladders/ladder_screen.h"
#include "modes/shared/motion.h"
#include "platform/foundation/data_event_service.h"
#include "sdk/analytics/api/framework_events.h"

namespace Lexaro {

using enum DuelsLeaderboardRows;

// ---- Rows ----

void DuelsCollectionVM::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _tier, _tierItems);
    ViewModel::Fields(binder);
}

void DuelsCollectionVM::OnModelBind() {
    ViewModel::OnModelBind();
    _tier.Set(Model()->TierID);
    _tierItems.Clear();
    // Reversed like the groups in DuelsTrack::Show, so that later rows come first in the list and
    // the walk leads upwards.
    for (auto& row : Model()->TierItems | std::views::reverse) _tierItems.Add(row);
}

void DuelsTierVM::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _type, _subType, _number, _opponentsTotal, _player, _opponentName,
        _gameDescriptionArgs, _winsAway, _winsAwayParams, _canShowDisclosure, _rewards, _openProfile,
        _showDisclosure);
    ViewModel::Fields(binder);
}

void DuelsTierVM::OnModelBind() {
    ViewModel::OnModelBind();
    // Filled on binding only. OnModelUpdate leaves the rewards alone.
    _rewards.Clear();
    _rewards.AddRange(Model()->Rewards);
}

void DuelsTierVM::OnModelUpdate() {
    ViewModel::OnModelUpdate();
    auto& row = *Model();
    _type.Set(row.Type);
    _subType.Set(row.SubType);
    _number.Set(row.Number);
    _opponentsTotal.Set(row.TotalOpponents);
    _winsAwayParams.Set(Concat(row.WinsAway));
    _winsAway.Set(row.WinsAwayLocalized());
    _gameDescriptionArgs.Set(row.GameDescription);
    _canShowDisclosure.Set(row.Chest && row.Chest->IsChest() && !row.IsCollected());
    if (row.Type == PLAY) _player.Set(Service<ILexaroProfileService>()->Self());
    // The rest needs a beaten opponent, and ids below 1 stand for none.
    if (row.Type != HISTORY || row.OpponentID < 1) return;
    // The returned model is shown at once, while the name waits for the callback. By then the view
    // may be gone or bound to another row. If it asked for opponent 7 and now shows opponent 9,
    // the answer for 7 is dropped.
    _player.Set(Service<ILexaroPlayerService>()->GetPlayer(
        row.OpponentID, [self = Weak(this)](const Ref<LexaroPlayerModel>& player) {
            if (self && player && self->Model() && self->Model()->OpponentID == player->UserId) {
                self->_opponentName.Set(player->DisplayName());
            }
        }));
}

void DuelsTierVM::OpenProfile() {
    if (Model()->OpponentID > 0) Service<ILexaroPlayerService>()->ShowPlayerProfile(Model()->OpponentID);
}

void DuelsTierVM::ShowDisclosure() {
    if (_canShowDisclosure) Service<IPrizeBoxService>()->ShowDisclosure(Model()->Chest);
}

// ---- The player's way up ----

void DuelsTrack::Describe(PartFields& f) {
    PART_FIELDS(f, DuelsTrack, _scroll, _tweenPositionTiming, _delayBetweenIndicies);
}

void DuelsTrack::Show(Ref<DuelsLeaderboardModel> ladder) {
    _ladder = std::move(ladder);
    // Keeps the start from lying above the current position, since the walk only goes up.
    _previousPosition = std::min(_ladder->PreviousPosition, _ladder->Position);
    for (auto& row : _ladder->AllRows()) {
        // The walk begins below the first prize that can be collected.
        const bool canCollect = row->IsReward() && !row->IsCollected() && row->Number <= _ladder->Position;
        // With both positions at 5 and an open prize numbered 3, the start drops to 2. The walk
        // then begins at duel 3 and passes the prize again.
        if (canCollect) _previousPosition = std::min(_previousPosition, row->Number - 1);
    }
    _duels.Clear();
    for (auto& group : _ladder->DuelsTierItems | std::views::reverse) _duels.Add(group);
}

// Compares the row objects, not their numbers, because a prize and a duel can have the same
// number. Returns null for a row without a view.
Node* DuelsTrack::NodeOf(const Row& row) const {
    for (auto* view : node->GetInChildren<DuelsTierVM>()) {
        if (view->Model() == row) return view->node;
    }
    return nullptr;
}

// The rows on the way: from the duel where the player stood last to the next duel. After the last duel, they
// end with the top prize.
std::vector<DuelsTrack::Row> DuelsTrack::RowsOnTheWay() const {
    auto rows = _ladder->AllRows();
    // The duel at a position is the next one to play, so its number is one higher. The search
    // leaves out the last row and returns it when no duel matches, so the ladder needs at least
    // one row. From 7 to 10 on a ladder of 10 duels, the way runs from duel 8 to the last row, as
    // there is no duel 11.
    auto duelAt = [&](int position) {
        return std::find_if(rows.begin(), rows.end() - 1,
            [&](auto& row) { return !row->IsReward() && row->Number == position + 1; });
    };
    return {duelAt(_previousPosition), duelAt(_ladder->Position) + 1};
}

Routine DuelsTrack::GoToStart(bool atTheTop) {
    const auto steps = RowsOnTheWay();
    for (auto& row : steps) {
        // Takes the duels back to how they looked before the walk: the first is the one to play,
        // the later ones are still untouched. WalkUp changes them again one by one.
        if (!row->IsReward()) row->ChangeType(row == steps.front() ? PLAY : DEFAULT);
    }
    co_await NextFrame();  // until the rows are laid out
    co_await ScrollToMiddle(_scroll, NodeOf(atTheTop ? _ladder->CompletionTier : steps.front()), 0);
}

Routine DuelsTrack::WalkUp(bool fromTheTop, Function<void(Outcome)> onEnded) {
    const auto steps = RowsOnTheWay();
    if (fromTheTop) co_await Seconds(2 * _delayBetweenIndicies);
    // The first scroll shows where the player stood last: at once, or slowly when it comes from the top.
    float scrollSeconds = fromTheTop ? 2 * _tweenPositionTiming : 0;
    for (auto& row : steps) {
        co_await Until([this] { return node->ActiveInHierarchy(); });
        // Only the first row uses the special duration. With the default timing of 2, the scrolls
        // take 0, 2, 2 seconds and so on, or 4, 2, 2 when coming from the top.
        const float seconds = std::exchange(scrollSeconds, _tweenPositionTiming);
        co_await ScrollToMiddle(_scroll, NodeOf(row), seconds);
        if (row->IsReward()) {
            if (!row->IsCollected()) co_await CollectPrize(row);
            // CollectPrize returns nothing, so the mark on the row tells whether it worked. A
            // prize that is still open ends the walk here, and the hidden rewards aren't claimed
            // either.
            if (!row->IsCollected()) co_return onEnded(_hasGivenUp ? Outcome::GivenUp : Outcome::Interrupted);
            continue;
        }
        row->ChangeType(PLAY);
        // The last duel is the next one to play, so it keeps the type PLAY. If the way ends with
        // the top prize, every duel on it becomes history.
        if (row == steps.back()) break;
        co_await Seconds(_delayBetweenIndicies);
        row->ChangeType(HISTORY);
        PlayNamedSound("scatterpickup");
        if (auto* wonDuel = NodeOf(row)) Start(Bump(wonDuel, 0.06f));
    }
    ClaimHiddenRewards();
    onEnded(_ladder->IsDone() ? Outcome::Completed : Outcome::Arrived);
}

// ---- Prizes ----

Routine DuelsTrack::CollectPrize(Row prize) {
    using Rewards = DuelsLeaderboardService::Rewards;
    Collecting.Raise(true);
    Service<ILoadingScreenService> loadingScreen;
    loadingScreen->StartLoading(this, /*cancelHandler=*/[] {});
    // Shared with the callback, which may run after this routine has ended. No value means that
    // the player stopped waiting, an empty list that nothing was granted.
    auto grantedRewards = std::make_shared<std::optional<Rewards>>();
    auto onAnswer = [self = Weak(this), grantedRewards, loadingScreen, sender = this](Rewards rewards) {
        // Has to be read before StopLoading, which ends the very state it asks for.
        const bool isAwaited = self && loadingScreen->IsLoading(sender);
        loadingScreen->StopLoading(sender);
        // Otherwise the player has left the screen, or has cancelled the loading screen. The server has added
        // the prizes to the player's account all the same.
        if (isAwaited) *grantedRewards = std::move(rewards);
    };
    if (prize->IsCompletionReward()) {
        TheDuels()->CompleteLeaderboard(_ladder->TreeId, onAnswer);
    } else {
        TheDuels()->ClaimPosition(_ladder->TreeId, prize->Key, onAnswer);
    }
    // Ends with the server's answer or when the player cancels. The next line tells the two apart.
    co_await Until([&] { return !loadingScreen->IsLoading(this); });
    _hasGivenUp = !*grantedRewards;
    if (_hasGivenUp || (*grantedRewards)->empty()) co_return;

    // Marked only now that the rewards have arrived, as WalkUp takes the mark as success.
    prize->MarkCollected();
    if (prize->IsCompletionReward()) {
        DuelsTrackCompletedEvent completed;
        completed.StyleID = _ladder->StyleID();
        completed.TreeId = _ladder->TreeId;
        Service<IDataEventService>()->Publish(completed);
    }
    Awaited<void> prizeSeen;
    Service<IPrizeBoxService>()->Show("DuelsReward", **grantedRewards, prizeSeen.Callback());
    co_await Until([&] { return prizeSeen.Ready() && node->ActiveInHierarchy(); });
    Collecting.Raise(false);
}

// Hidden prizes have no row and no popup. They are only added to the player's currencies.
void DuelsTrack::ClaimHiddenRewards() {
    for (auto& prize : _ladder->HiddenTierRewards) {
        if (prize->IsCollected() || prize->Number > _ladder->Position) continue;
        // Marked before the answer, unlike in CollectPrize, so another walk over the same ladder
        // doesn't claim it twice. The callback captures nothing and so doesn't depend on the
        // screen.
        prize->MarkCollected();
        TheDuels()->ClaimPosition(
            _ladder->TreeId, prize->Key, [](const DuelsLeaderboardService::Rewards& rewards) {
                LocalInventoryEvent credits;
                for (auto& reward : rewards) credits.Credits.push_back(reward->ToPurchaseCommodityModel());
                DomainEvents::Raise(credits);
            });
    }
}

}
