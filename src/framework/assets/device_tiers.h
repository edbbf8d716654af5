// How well equipped this device is: by its memory, unless the server names its model or a developer decides.
// One with little takes smaller atlases.
#pragma once
#include "base/signal.h"
#include "framework/mvvm/base_service.h"

namespace Harbix {

enum class MemoryTier : int32_t { Low = 0, Medium = 1, High = 2 };
ENUM_NAMES(MemoryTier, Low, Medium, High)

class DeviceTiersService : public BaseService {
public:
    MemoryTier Tier() const { return _tier.value_or(MemoryTier::High); }
    void Force(std::optional<MemoryTier> tier);  // none: as it is

    // The first whose limit is enough for that memory, in megabytes.
    static MemoryTier OfMemory(int megabytes, const std::vector<int>& limits);

protected:
    void Init() override;

private:
    void Update();

    std::optional<MemoryTier> _tier;
    std::optional<MemoryTier> _forced;
    Connection _settings;
};

}
