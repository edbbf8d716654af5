/*
 * Derives what a room's card shows from its data and a given time, and the order of cards and
 * boosts. Update sets the state, flags and sort index that Template and CompareTo read, so it has
 * to run before rooms are sorted or drawn.
 */
#include "modes/api/arena_models.h"

#include "base/culture.h"
#include "base/order.h"
#include "base/unicode.h"

namespace Lexaro {

using enum LexaroArenaModel::ArenaGameStates;

// The position of a boost in the list. Unknown boosts come first.
static int SortPositionOf(BoostType boost) {
    using enum BoostType;
    static constexpr BoostType order[] = {QuickWordBoost, SwapAllTilesBoost, SwapTileBoost, WordHintBoost,
        WordRadarBoost, RaradidHint, RaradidUpgrade, RaradidRespin, VadiRiveHint, VadiRiveUpgrade,
        VadiRiveVortex};
    // SwapTilesV2Boost shares index 2 with SwapTileBoost. A boost outside the list gets 0, so it
    // ties with QuickWordBoost and the Id decides.
    auto found = std::ranges::find(order, boost == SwapTilesV2Boost ? SwapTileBoost : boost);
    return found == std::end(order) ? 0 : int(found - order);
}

int LexaroArenaBoostsModel::CompareTo(const LexaroArenaBoostsModel& other) const {
    const int order = SortPositionOf(Boost) - SortPositionOf(other.Boost);
    return order != 0 ? order : Sign(Culture::Current().Compare(Id, other.Id));
}

void LexaroArenaModel::Update(DateTime now) {
    auto isPast = [&](const std::optional<DateTime>& time) { return time && now > *time; };
    // The order of the checks matters: rewards outrank all times, even StartsOn, but not
    // IsFinialized. A room is still active at the exact moment of ExpiresOn, and an empty time
    // never passes.
    if (IsFinialized) {
        GameState = HIDDEN;
    } else if (HasRewards) {
        GameState = INACTIVE_REWARDS;
    } else if (now < StartsOn) {
        GameState = INACTIVE_UPCOMING;
    } else if (isPast(ExpiresOn)) {
        GameState = HasRank ? INACTIVE_EXPIRED : HIDDEN;
    } else if (isPast(FinalizedOn)) {
        GameState = HasRank ? INACTIVE_FINALIZED : HIDDEN;
    } else {
        GameState = ACTIVE;
    }

    // This doesn't depend on GameState, so a round can still be active in a closed room.
    ActiveRound = RoundExpiresOn && !isPast(RoundExpiresOn);
    CanPlay = GameState == ACTIVE && !LockEntry;
    // Finished rooms come first, then open ones, then those that open later. A hidden room keeps its index.
    if (GameState == INACTIVE_UPCOMING) {
        SortIndex = 6;
    } else if (GameState == ACTIVE) {
        SortIndex = 4;
    } else if (GameState != HIDDEN) {
        SortIndex = 2;
    }
}

LexaroArenaModel::ArenaTemplates LexaroArenaModel::Template() const {
    if (Spacer) return ArenaTemplates::SPACER;
    if (GameState == ACTIVE) return ArenaTemplates::ACTIVE;
    return GameState == INACTIVE_UPCOMING ? ArenaTemplates::UPCOMING : ArenaTemplates::NA;
}

int LexaroArenaModel::CalculateJackpot() const {
    auto gems = std::ranges::find(
        Rewards, HarbixCategoryEnum::CURRENCY_GEMS, [](auto& reward) { return reward->Category(); });
    return gems == Rewards.end() ? 0 : (*gems)->Quantity;
}

LexaroArenaModel::Currencies LexaroArenaModel::GetCurrencies() const {
    std::map<HarbixCategoryEnum, int> sums;
    // All rewards of a category count here, while CalculateJackpot takes the first: gems of 50 and
    // 20 give 70 here, 50 there. Looking up a missing category yields 0.
    for (auto& reward : Rewards) sums[reward->Category()] += reward->Quantity;
    return {.Gems = Format("{0:N0}", sums[HarbixCategoryEnum::CURRENCY_GEMS]),
        .Trophies = Format("{0:N0}", sums[HarbixCategoryEnum::CURRENCY_PROGRESSIONS])};
}

int LexaroArenaModel::CompareTo(const LexaroArenaModel& other) const {
    auto key = [](const LexaroArenaModel& arena) {
        // Earlier elements outweigh later ones. HasRank is negated because false sorts first, and
        // Priority is widened so that negating the lowest int can't overflow.
        return std::tuple(arena.Template(), arena.SortIndex, arena.ExpiresOn, arena.StartsOn, !arena.HasRank,
            -int64_t(arena.Priority), arena.TierId, ToUpper(arena.Id.View()));
    };
    return Sign(key(*this) <=> key(other));
}

Ref<LexaroArenaRewardsRowModel> LexaroArenaRewardsModel::GetSelf() const {
    auto own = std::ranges::find_if(Rows, [](auto& row) { return row->IsSelf; });
    return own == Rows.end() ? nullptr : *own;
}

Value::Map LexaroArenaNotificationEvent::ToEventSpec() const {
    return {{"game_type", int(GameType)}, {"instance_id", InstanceId}, {"tier_id", TierId},
        {"start_date", StartDate}};
}

}
