// One boost of a round against the clock, as its button shows it. The game says what it does, and when it may be used.
#pragma once
#include "base/date_time.h"
#include "framework/mvvm/model_base.h"
#include "rules/play/api/enums/boosts.h"

namespace Lexaro {

class MinigameBoostModel : public ModelBase {
public:
    // `lastUsage` by the device's clock: a cooldown outlasts leaving the game.
    MinigameBoostModel(int cost, ::Lexaro::BoostType type, std::optional<int64_t> cooldownMS,
        DateTime lastUsage = DateTime::Min());

    int Cost;
    ::Lexaro::BoostType BoostType;
    std::optional<int64_t> CooldownAmountMS;

    bool IsOnCooldown() const { return CooldownRemaining() > 0; }
    float CooldownRemaining() const;  // from 1 right after a use down to 0
    bool IsEnabled() const { return !IsOnCooldown() && OnBoostEnabledChecked(); }

    void Clicked();
    void Reset() { _cooldownExpiresAt = DateTime::Min(); }

    virtual bool IsFree() const = 0;
    virtual bool CanAffordBoost() const = 0;  // also when it is free

protected:
    virtual bool OnBoostEnabledChecked() const = 0;
    virtual bool OnBoostUsed() = 0;  // false when nothing was used up: then there is no cooldown

private:
    DateTime _cooldownExpiresAt;
};

}
