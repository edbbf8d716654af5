/*
 * Stores only the moment when a boost's cooldown ends, and computes the rest from the device clock
 * on each call, so no timer has to run.
 */
#include "modes/api/minigame_boost_model.h"

#include "metagame/api/purchase_item.h"
#include "platform/foundation/clock.h"

namespace Lexaro {

MinigameBoostModel::MinigameBoostModel(const PurchaseItemModel& listing, ::Lexaro::BoostType type,
    std::optional<int64_t> cooldownMS, DateTime lastUsage)
    : Cost(listing.FirstDebitQuantity()),
      Currency(listing.FirstDebit().CommodityKey),
      BoostType(type),
      CooldownAmountMS(cooldownMS),
      _cooldownExpiresAt(lastUsage.AddMilliseconds(double(cooldownMS.value_or(0)))) {}

float MinigameBoostModel::CooldownRemaining() const {
    // Without a cooldown there is nothing to divide by.
    if (CooldownAmountMS.value_or(0) <= 0) return 0;
    const double left = (_cooldownExpiresAt - Clock::Instance()->DeviceTime()).TotalMilliseconds();
    // With a cooldown of 30000 ms and 7500 ms left, this is 0.25. If the device clock is set back,
    // it stays at 1.
    return float(std::clamp(left / double(*CooldownAmountMS), 0.0, 1.0));
}

void MinigameBoostModel::Clicked() {
    if (!IsEnabled()) return;
    const bool isUsed = OnBoostUsed();
    if (!isUsed) return;
    _cooldownExpiresAt =
        Clock::Instance()->DeviceTime().AddMilliseconds(double(CooldownAmountMS.value_or(0)));
    RaiseChange();
}

}
