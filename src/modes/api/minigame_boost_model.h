// A boost in a round against the clock, as its button shows it. Each game derives a class that tells what the
// boost does, and when it can be used.
#pragma once
#include "base/date_time.h"
#include "framework/mvvm/model_base.h"
#include "rules/play/api/enums/boosts.h"

namespace Lexaro {

struct PurchaseItemModel;

class MinigameBoostModel : public ModelBase {
public:
    // `lastUsage` is in device time. It continues the cooldown if the player has left the game meanwhile.
    MinigameBoostModel(const PurchaseItemModel& listing, ::Lexaro::BoostType type,
        std::optional<int64_t> cooldownMS, DateTime lastUsage = DateTime::Min());

    int Cost;
    Text Currency;  // the commodity in which the player pays
    ::Lexaro::BoostType BoostType;
    std::optional<int64_t> CooldownAmountMS;

    bool IsOnCooldown() const { return CooldownRemaining() > 0; }
    float CooldownRemaining() const;  // 1 right after a use, 0 at the end of the cooldown
    bool IsEnabled() const { return !IsOnCooldown() && OnBoostEnabledChecked(); }

    void Clicked();
    void Reset() { _cooldownExpiresAt = DateTime::Min(); }  // ends the cooldown

    virtual bool IsFree() const = 0;
    virtual bool CanAffordBoost() const = 0;  // also true if the boost is free

protected:
    virtual bool OnBoostEnabledChecked() const = 0;
    virtual bool OnBoostUsed() = 0;  // returns false if the boost had no effect: then there is no cooldown

private:
    DateTime _cooldownExpiresAt;
};

}
