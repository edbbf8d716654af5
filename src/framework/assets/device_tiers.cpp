/*
 * Sets the memory tier and passes it on to the sprite atlases. UpdateTier runs at Init, when the
 * server's settings change and when a tier is forced or released. It takes the first source that
 * applies: the forced tier, the first known model whose pattern fits, then the memory compared
 * with the limits. The result is kept in `_tier`, so a further run with the same outcome changes
 * nothing.
 */
#include "framework/assets/device_tiers.h"

#include <regex>

#include "engine/device.h"
#include "framework/assets/asset_variants.h"
#include "platform/foundation/api/setting.h"
#include "platform/foundation/common_service_factory.h"
#include "sdk/analytics/device_report.h"
#include "sdk/config/api/config_settings_service.h"

namespace Harbix {

namespace {

struct Tiers : Record {
    MemoryTier Memory{};
    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};
const RecordType Tiers::record = RecordType::Of<Tiers>("DeviceTiers", {{1, "memoryTier", &Tiers::Memory}});

struct KnownModel : Record {
    Text Model;  // a regular expression
    Ref<Tiers> Tier;
    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};
const RecordType KnownModel::record = RecordType::Of<KnownModel>("WhiteListedDevice",
    {
        {1, "model", &KnownModel::Model},
        {2, "tiers", &KnownModel::Tier},
    });

struct TiersConfig : Record {
    std::vector<Ref<KnownModel>> Models;
    std::vector<int> Limits;  // in megabytes
    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};
const RecordType TiersConfig::record = RecordType::Of<TiersConfig>("DeviceTiersConfig",
    {
        {1, "WhiteListedDevices", &TiersConfig::Models},
        {2, "DeviceMemoryTiers", &TiersConfig::Limits},
    });

const Setting<Ref<TiersConfig>> DeviceTiers{"device-tiers-config", Make<TiersConfig>};

bool MatchesPattern(const Text& model, const Text& pattern) {
    try {
        // The pattern may match anywhere in the model, so `X1` also fits `AX10`. To match the
        // whole name, it has to be `^X1$`.
        return std::regex_search(model.Str(), std::regex(pattern.Str()));
    } catch (const std::regex_error&) {
        return false;  // a mistake in the server's settings only affects this model
    }
}

}

MemoryTier DeviceTiersService::TierForMemory(int megabytes, const std::vector<int>& limits) {
    // If no limit fits, the index is the number of limits, cut to High. With 2048 and 4096, 2049
    // gives 1, which is Medium, and 4097 gives 2, which is High. An empty list would give Low, so
    // UpdateTier replaces it before the call.
    auto fittingLimit = std::ranges::find_if(limits, [&](int limit) { return megabytes <= limit; });
    return MemoryTier(std::min<int64_t>(fittingLimit - limits.begin(), int64_t(MemoryTier::High)));
}

void DeviceTiersService::Init() {
    _connections +=
        DomainEvents::RegisterDomainEventHandler<ConfigSettingsUpdatedEvent>([this](auto&) { UpdateTier(); });
    // The atlases begin with their default tier again. Without a tier here, theirs is set again, too.
    _tier.reset();
    UpdateTier();
    OnInitCallback();
}

void DeviceTiersService::ForceTier(std::optional<MemoryTier> tier) {
    _forcedTier = tier;
    UpdateTier();
}

void DeviceTiersService::UpdateTier() {
    auto config = DeviceTiers();
    // Null entries and entries without a tier are passed over, so that the memory can still
    // decide.
    auto knownModel = std::ranges::find_if(config->Models,
        [](auto& entry) { return entry && entry->Tier && MatchesPattern(Device::Model(), entry->Model); });
    MemoryTier tier;
    if (_forcedTier) {
        tier = *_forcedTier;
    } else if (knownModel != config->Models.end()) {
        tier = (*knownModel)->Tier->Memory;
    } else {
        // Used if the server has no limits: 2 and 4 GB.
        const auto limits = config->Limits.empty() ? std::vector{2048, 4096} : config->Limits;
        tier = TierForMemory(Corvane::MemoryMegabytes(), limits);
    }
    // An unset `_tier` differs from every tier, so the first run after Init gets past this line.
    if (_tier == tier) return;
    _tier = tier;
    LogInfo()
        .WithDimension("device_tier", tier)
        .WithDimension("forced", _forcedTier.has_value())
        .Message("Device Tier set");
    // Low and Medium get the same atlases.
    Service<SpriteAtlasService>()->SetCurrentTier(
        tier == MemoryTier::High ? SpriteAtlasTier::DEFAULT : SpriteAtlasTier::MEDIUM);
}

}
