/*
 * Keeps each player's climb in a database row per ladder key, where a key joins the kind's name
 * and a round number. A `Climb` unpacks that row into `State`, its methods change `State` in
 * memory, and `Save` writes it back, so a change is lost unless the caller saves. The event's
 * steps set the goal, and the steps that can't be lost any more limit which rewards can be
 * collected. Claiming and posting to the inbox both go through the list of claimed steps, which
 * stops a step from paying twice. Settling past ladders posts what is left and then closes their
 * rows.
 */
#include "server/modes/ladders.h"

#include "base/numbers.h"
#include "metagame/api/records/reward_inbox.h"
#include "modes/api/records/cooldown_bypass.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/errors.h"
#include "rules/board/api/common_exception.h"
#include "rules/board/api/lexaro_errors.h"
#include "rules/play/api/records/game_requests.h"
#include "server/core/content.h"
#include "server/economy/charms.h"
#include "server/economy/store.h"
#include "server/economy/trade.h"
#include "server/social/inbox.h"

namespace Lexaro::Server {

RECORD(LadderStep, Rewards = 1, Boards = 2, Difficulty = 3, SafeZone = 4, KeepGems = 5);
RECORD(LadderEvent, Name = 1, StyleId = 2, AssetName = 3, Steps = 4);
RECORD(LadderFile, Calendar = 1, CooldownMinutes = 2, Events = 3);
RECORD(ClimbState, Position = 1, Acknowledged = 2, WinStreak = 3, Claimed = 4, NextEntry = 5, GameId = 6,
    PendingLoss = 7, Wins = 8, EventName = 9);

void PrepareLadder(const Text& list, LadderFile& file) {
    CheckCalendar(file);
    for (auto& event : file.Events) {
        // Without steps the goal would be 0, so a new player would already stand at it and
        // `PayForEntry` would refuse every game.
        if (event->Steps.empty()) throw FormatError(Concat(event->Name, " needs Steps"));
    }
    TakeTurns(list, *file.Calendar, file.Events, &LadderEvent::Name);
}

// ---- Position ----

static int RoundNumberIn(const Text& key) {
    // A key without a dash is parsed as a whole. Text that isn't a number gives -1, which
    // `FromRequest` refuses.
    return ParseNumber<int>(key.View().substr(key.View().find('-') + 1)).value_or(-1);
}

Climb::Climb(Call& call, const LadderKind& kind, const Text& key)
    : Key(key), _call(call), _kind(kind), _file(*kind.File) {
    _round = _file.Calendar->StoredRound(RoundNumberIn(key));
    State = UnpackStoredOrNew<ClimbState>(
        call.database.Run("SELECT state FROM ladder_climbs WHERE user = ? AND key = ?", {call.userId, key}));
    // A wait that began right now would end at this time, so no stored wait may end later. With a
    // cooldown of 30 minutes, an entry date of 15:30 that is read at 12:00 becomes 12:30. Lowering
    // the cooldown in the file shortens stored waits in the same way.
    const DateTime latestEntry = Now().AddMinutes(_file.CooldownMinutes);
    // A later date was saved while the clock was ahead.
    if (State->NextEntry > latestEntry) {
        State->NextEntry = latestEntry;
        Save();
    }
}

static Text CurrentKey(const LadderKind& kind) {
    return Concat(kind.Name, '-', kind.File->Calendar->Current().Number);
}

Climb Climb::Current(Call& call, const LadderKind& kind) {
    return Climb(call, kind, CurrentKey(kind));
}

Climb Climb::FromRequest(Call& call, const LadderKind& kind, const Text& key) {
    const int number = RoundNumberIn(key);
    // Building the key again refuses other spellings of a valid number, and keys of another kind.
    // Otherwise "duels-07" could open a second climb beside "duels-7", with its own rewards.
    if (number < 0 || number > kind.File->Calendar->Current().Number ||
        key != Concat(kind.Name, '-', number)) {
        throw CommonException(Errors::General::ParameterValidationFailed);
    }
    return Climb(call, kind, key);
}

// Reads the stored position without building a `Climb`, so nothing is corrected or saved here. The
// position isn't limited to the goal.
int PositionOn(const LadderKind& kind, Database& database, int userId) {
    return UnpackStoredOrNew<ClimbState>(
        database.Run(
            "SELECT state FROM ladder_climbs WHERE user = ? AND key = ?", {userId, CurrentKey(kind)}))
        ->Position;
}

const LadderEvent& Climb::Event() const {
    const auto begun =
        std::ranges::find(_file.Events, State->EventName, [](auto& event) { return event->Name; });
    // A climb that was never saved has no event name yet, and a saved event may have left the
    // file. Both get the event that the round picks.
    return begun == _file.Events.end() ? *_round.PickFrom(_file.Events) : **begun;
}

void Climb::Save() const {
    // The first save ties the climb to its event. Later saves keep it as long as the file still
    // lists that name.
    State->EventName = Event().Name;
    _call.database.Run("REPLACE INTO ladder_climbs (user, key, kind, state) VALUES (?, ?, ?, ?)",
        {_call.userId, Key, _kind.Name, Pack(*State)});
}

int Climb::SafePosition() const {
    // The file may have fewer steps now than the player has won. The limit also keeps the index
    // below in range.
    int safePosition = std::min(State->Position, Goal());
    // Counting from 0, `Steps[safePosition]` is the step after the ones won, so a safe zone there
    // means that the stage before it is complete. If steps 1 and 4 of 8 are safe zones, a player
    // with 5 wins has banked 3.
    if (!_kind.BanksAtSafeZones || safePosition == Goal()) return safePosition;
    while (safePosition > 0 && !Event().Steps[size_t(safePosition)]->SafeZone) --safePosition;
    return safePosition;
}

void Climb::Describe(TreeClimbDto& tree) const {
    tree.Key = Key;
    tree.Name = Event().Name;
    tree.StartDate = _round.Start;
    tree.EndDate = _round.End;
    tree.Goal = Goal();
    tree.CurrentScore = State->Position;
    tree.AcknowledgedScore = State->Acknowledged;
    tree.WinStreak = State->WinStreak;
    tree.EntryCost = LineOf("Gems", 1);
    tree.LossConsequence = LossConsequenceType::Cooldown;
    // An active charm only hides the wait. The stored date stays, and shows again if the charm
    // runs out first.
    if (State->NextEntry > Now() && !HasCharm()) tree.NextEntryDate = State->NextEntry;
    for (int number = 0; auto& step : Event().Steps) {
        auto reward = Make<TreeClimbFixedRewardDto>();
        reward->Score = ++number;
        reward->Key = Concat(number);
        reward->Claimed = std::ranges::count(State->Claimed, number);
        for (auto& [key, quantity] : step->Rewards) reward->Rewards.push_back(LineOf(key, quantity));
        // Steps without rewards are left out of the list but still counted, so each score remains
        // the true step number.
        if (!reward->Rewards.empty()) tree.FixedRewards.push_back(reward);
    }
}

// ---- The wait ----

bool Climb::HasCharm() const {
    return ActiveCharm(_call.database, _call.userId, _kind.CharmGroup) != nullptr;
}

void Climb::StartCooldown(DateTime since) {
    // A start in the future counts as now, so the wait never exceeds one full cooldown. A start in
    // the past leaves only the rest of it.
    if (!HasCharm()) State->NextEntry = std::min(since, Now()).AddMinutes(_file.CooldownMinutes);
}

// The price falls with time, so it may be a little lower now than the one that the player has seen. The
// player pays the price that was agreed.
void Climb::PayForEntry(const LexaroGameCreateRequest& request) {
    if (IsOver() || State->Position >= Goal() || State->PendingLoss) {
        throw CommonException(Errors::Turns::GameNotPlayable);
    }
    const SegmentedCooldownBypassCalculator prices{_kind.WaitPrices()};
    const int price = State->NextEntry && !HasCharm() ? prices.CalculateCost(*State->NextEntry - Now()) : 0;
    auto& expectedCost = request.ExpectedEntryCost;
    // A missing cost, or one in another commodity, counts as an offer of 0 gems. That is enough
    // only when the price is 0.
    const int agreedPrice = expectedCost && expectedCost->CommodityKey == "Gems" ? expectedCost->Quantity : 0;
    if (agreedPrice < price) throw CommonException(LexaroErrors::TreeClimb::InvalidPayAheadAmount);
    // The player pays only once, even if the request is repeated.
    if (agreedPrice > 0 && State->NextEntry) Trade(_call).Take("Gems", agreedPrice);
    // Clearing the date is what makes a repeated request free, provided that the caller has saved
    // `State`.
    State->NextEntry.reset();
}

void Climb::PayAhead(const PayAheadRequest& request) {
    // The charm is checked first, so a player who has one doesn't use up a counted video.
    if (!HasCharm() && !CountVideoPurchase(_call, _kind.VideoStorefront, request.ListingId)) {
        throw CommonException(Errors::Store::StoreListingNotFound);
    }
    State->NextEntry.reset();
}

// ---- Rewards ----

OrderedMap<Text, int> Climb::CollectRewards(int firstStep, int lastStep) {
    OrderedMap<Text, int> rewards;
    // Any range is accepted, because it is cut to the banked steps. With 3 steps banked and step 1
    // claimed, asking for 0 to 5 yields steps 2 and 3.
    for (int step = std::max(firstStep, 1); step <= std::min(lastStep, SafePosition()); ++step) {
        if (std::ranges::count(State->Claimed, step)) continue;
        State->Claimed.push_back(step);
        for (auto& [key, quantity] : Event().Steps[size_t(step - 1)]->Rewards) rewards[key] += quantity;
    }
    return rewards;
}

Ref<TreeClimbRewardResponse> Climb::ClaimRewards(int firstStep, int lastStep) {
    auto granted = Make<TreeClimbRewardResponse>();
    for (auto& [key, quantity] : CollectRewards(firstStep, lastStep)) {
        granted->Rewards.push_back(Trade(_call).Give(key, quantity));
    }
    // Steps without rewards may have been marked as claimed by now, but only in `State`.
    if (granted->Rewards.empty()) throw CommonException(Errors::General::ParameterValidationFailed);
    return granted;
}

void Climb::PostUnclaimedRewards(const std::vector<Ref<LineItemAdjustmentDto>>& bonus) {
    // The date makes the id unique: after an edit of the calendar, a key can be used again.
    const Text id = Concat(Key, '-', SafePosition(), '-', Now().Ticks());
    auto prizes = CollectRewards(1, Goal());
    // This has to come before the bonus is added, or a repeated call would post the bonus alone.
    if (prizes.Empty()) return;
    // Adding to the same map gives one line per commodity, even if the bonus repeats a prize.
    for (auto& line : bonus) prizes[line->CommodityKey] += line->Quantity;
    PostToInbox(_call.database, _call.userId, InboxEntry(id, _kind.InboxTitle, "Ladder"), prizes);
}

// Clients ask for the list as soon as a ladder is over, so its last game may still be running.
void Climb::PostRewardsOfPastLadders(Call& call, const LadderKind& kind) {
    for (auto& row :
        call.database.Run("SELECT key FROM ladder_climbs WHERE user = ? AND kind = ? AND NOT closed",
            {call.userId, kind.Name})) {
        Climb climb(call, kind, row[0].As<Text>());
        if (!climb.IsOver()) continue;
        climb.PostUnclaimedRewards();
        // If a round ends at 12:00 and `HoursToFinish` is 2, a climb with a game stays open until
        // 14:00. Until then each call posts only newly banked steps, because the earlier ones are
        // marked as claimed.
        const bool mayBePlaying =
            !climb.State->GameId.Empty() && Now() < climb._round.End.AddHours(kind.HoursToFinish);
        if (!climb.State->GameId.Empty() && !mayBePlaying) kind.EndGame(call, climb);
        // This must come after `EndGame`, to store what that changes in `State`, and before the
        // row is closed: `REPLACE` writes a whole new row without naming `closed`, which would
        // reset it.
        climb.Save();
        if (!mayBePlaying) {
            call.database.Run(
                "UPDATE ladder_climbs SET closed = 1 WHERE user = ? AND key = ?", {call.userId, climb.Key});
        }
    }
    // Closed ladders whose round is still to come are deleted, so that the player begins at the bottom then.
    call.database.Run(
        "DELETE FROM ladder_climbs WHERE user = ? AND kind = ? AND closed "
        "AND CAST(substr(key, ?) AS INTEGER) > ?",
        {call.userId, kind.Name, int(std::string_view(kind.Name).size()) + 2,
            kind.File->Calendar->Current().Number});
}

}
