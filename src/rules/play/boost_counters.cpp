// Counts how often each player has used each boost, and how many uses are left.
#include "rules/play/api/records/boost_parcels.h"

namespace Lexaro {

// Counts are looked up by user id first, then by boost type. Either entry may be missing, and the
// callers of FindCount decide what that means.
template <class Count>
using Counts = OrderedMap<int, OrderedMap<BoostType, Count>>;

// Changes a player's count, but never to less than 0.
template <class Count>
static void ChangeCount(Counts<Count>& counts, int userId, BoostType type, int by) {
    // Creates the entry if the player or the boost has none yet, so the first use counts up from
    // 0.
    Count& count = counts[userId][type];
    // The sum has to be able to go below 0 before it is cut off. With 2 left and a change of -5 it
    // is -3, and 0 is stored.
    count = Count(std::max(count + by, 0));
}

// Returns null rather than 0 for a missing entry and, unlike ChangeCount, never adds one.
template <class Count>
static const Count* FindCount(const Counts<Count>& counts, int userId, BoostType type) {
    auto* own = counts.Find(userId);
    return own ? own->Find(type) : nullptr;
}

static bool IsListed(const OrderedMap<int, std::vector<BoostType>>& lists, int userId, BoostType type) {
    auto* own = lists.Find(userId);
    return own && std::ranges::count(*own, type) > 0;
}

void BoostsDataParcel::IncrementBoostUsage(int userId, BoostType type) {
    ChangeCount(BoostsUsed, userId, type, 1);
    ChangeCount(BoostsThisTurn, userId, type, 1);
}

bool BoostsDataParcel::HasFreebieLeft(int userId, BoostType type) const {
    auto* left = FindCount(FreebiesLeft, userId, type);
    return left && *left > 0;
}

void BoostsDataParcel::IncrementFreeBoostLeft(int userId, BoostType type) {
    ChangeCount(FreebiesLeft, userId, type, 1);
}

void BoostsDataParcel::DecrementFreeBoostLeft(int userId, BoostType type, int by) {
    ChangeCount(FreebiesLeft, userId, type, -by);
}

// No entry means no limit here, whereas HasFreebieLeft and HasUsesLeft read a missing entry as
// none left.
bool BoostsDataParcel::HasVideoAdLeft(int userId, BoostType type) const {
    static constexpr int Unlimited = -1;
    auto* left = FindCount(VideoAdUsagesLeft, userId, type);
    return !left || *left > 0 || *left == Unlimited;
}

void BoostsDataParcel::DecrementVideoAdUsagesLeft(int userId, BoostType type) {
    ChangeCount(VideoAdUsagesLeft, userId, type, -1);
}

bool LexaroBoostsV2DataParcel::IsBoostAvailable(int userId, BoostType type) const {
    return IsListed(BoostsAvailable, userId, type);
}
bool LexaroBoostsV2DataParcel::IsHintAvailable(int userId, BoostType type) const {
    return IsListed(HintsAvailable, userId, type);
}

bool LexaroBoostsV2DataParcel::HasUsesLeft(int userId, BoostType type) const {
    auto* left = FindCount(BoostsUsagesLeft, userId, type);
    return left && *left > 0;
}

void LexaroBoostsV2DataParcel::DecrementUsagesLeft(int userId, BoostType type) {
    ChangeCount(BoostsUsagesLeft, userId, type, -1);
}

// The limit belongs to the player, but the count is looked up by boost alone. Both entries must
// exist. With a limit of 2, the answer is true at a count of 1 and false at 2.
bool LexaroBoostsV2DataParcel::HasThisTurnUsesLeft(int userId, BoostType type) const {
    auto* maxUses = FindCount(MaxUsesPerTurn, userId, type);
    auto* useCount = BoostsUsedCurrentTurn.Find(type);
    return maxUses && useCount && *useCount < *maxUses;
}

}
