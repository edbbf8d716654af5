// Decides how well this device is equipped. This depends on its memory, unless the server has a tier for its
// model, or a developer forces one. Lower tiers use smaller atlases.
#pragma once
#include "framework/mvvm/base_service.h"

namespace Harbix {

enum class MemoryTier : int32_t { Low = 0, Medium = 1, High = 2 };
ENUM_NAMES(MemoryTier, Low, Medium, High)

class DeviceTiersService : public BaseService {
public:
    MemoryTier Tier() const { return _tier.value_or(MemoryTier::High); }
    void ForceTier(std::optional<MemoryTier> tier);  // nullopt: no longer forces one

    // Returns the lowest tier whose limit isn't exceeded. `limits` holds the tiers' limits in megabytes,
    // beginning with the lowest.
    static MemoryTier TierForMemory(int megabytes, const std::vector<int>& limits);

protected:
    void Init() override;

private:
    void UpdateTier();

    std::optional<MemoryTier> _tier;
    std::optional<MemoryTier> _forcedTier;
};

}
