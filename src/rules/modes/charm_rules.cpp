#include "rules/modes/charm_rules.h"

#include "base/unicode.h"
#include "metagame/api/records/charms.h"
#include "platform/foundation/api/records/buffs.h"

namespace Lexaro {

bool AreCharmsCompatible(const CharmVariantDto& a, const CharmVariantDto& b) { return a.Buff->Group != b.Buff->Group || a.Buff->Level == b.Buff->Level; }

std::optional<TimeSpan> CalculateCharmExtendedDurationWithVideoAd(const OrderedMap<Text, int>& extensionMapping, const CharmVariantDto& charm) {
    const BuffDto& buff = *charm.Buff;
    if (!buff.Duration) return std::nullopt;
    for (const std::string& wanted : {Concat(buff.Group, ".", buff.Level), Concat(buff.Group), std::string("default")}) {
        for (auto& [key, seconds] : extensionMapping) {
            if (EqualIgnoreCase(key, wanted)) return TimeSpan::FromSeconds(seconds);
        }
    }
    return std::nullopt;
}

}
