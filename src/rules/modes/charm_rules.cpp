/*
 * Decides which charms go together, how much longer one lasts after a video advert, and what
 * equipped charms add to a reward. The functions keep no state and only read the records they are
 * given. For a reward, GetCharmsCommodityGrants sends each charm through PassesFilters and returns
 * a prize for each one that passes, without handing it out.
 */
#include "rules/modes/charm_rules.h"

#include "base/numbers.h"
#include "base/unicode.h"
#include "metagame/api/records/charms.h"
#include "metagame/api/records/home_turf.h"
#include "platform/foundation/api/records/buffs.h"
#include "rules/play/api/records/game.h"

namespace Lexaro {

bool AreCharmsCompatible(const CharmVariantDto& a, const CharmVariantDto& b) {
    return a.Buff->Group != b.Buff->Group || a.Buff->Level == b.Buff->Level;
}

std::optional<TimeSpan> CalculateCharmExtendedDurationWithVideoAd(
    const OrderedMap<Text, int>& extensionMapping, const CharmVariantDto& charm) {
    const BuffDto& buff = *charm.Buff;
    if (!buff.Duration) return std::nullopt;
    // The outer loop goes from the special key to the general one, so the order of the mapping
    // doesn't matter. For group "A" and level 2 it tries "A.2", "A" and "default". The inner loop
    // compares all keys because upper and lower case are treated alike.
    for (const std::string& wantedKey :
        {Concat(buff.Group, ".", buff.Level), Concat(buff.Group), std::string("default")}) {
        for (auto& [key, seconds] : extensionMapping) {
            if (EqualIgnoreCase(key, wantedKey)) return TimeSpan::FromSeconds(seconds);
        }
    }
    return std::nullopt;
}

// ---- Additional rewards ----

bool CharmsManager::PassesFilters(const std::vector<Ref<CharmFilterDto>>& filters, const Text& commodityKey,
    const Text& commodityCategoryKey, std::optional<GameType> type, std::optional<GameMode> mode) {
    for (auto& filter : filters) {
        auto isListed = [&](const Text& value) {
            return std::ranges::count(filter->FilterValues, value) > 0;
        };
        switch (filter->FilterType) {
            case CharmFilterType::GAME_TYPE:
                // The values are the names of the enum, such as "CLASSIC". An empty list therefore
                // refuses every known game type, whereas an empty list of commodities refuses
                // nothing.
                if (type && !isListed(EnumName(*type))) return false;
                break;
            case CharmFilterType::GAME_MODE:
                if (mode && !isListed(EnumName(*mode))) return false;
                break;
            case CharmFilterType::COMMODITY_KEY:
                if (!commodityKey.Empty() && isListed(commodityKey)) return false;
                break;
            case CharmFilterType::COMMODITY_CATEGORY_KEY:
                if (!commodityCategoryKey.Empty() && isListed(commodityCategoryKey)) return false;
                break;
            // This version doesn't know the filter. It ignores this one and those after it.
            default: return true;
        }
    }
    return true;
}

std::vector<Ref<Prize>> CharmsManager::GetCharmsCommodityGrants(
    const std::vector<Ref<CharmDto>>& equippedCharms, const Text& commodityKey,
    const Text& commodityCategoryKey, std::optional<int> quantity, std::optional<GameType> type,
    std::optional<GameMode> mode) {
    std::vector<Ref<Prize>> prizes;
    for (auto& charm : equippedCharms) {
        const bool isPercentage = charm->CharmEffect == CharmEffect::COMMODITY_BUFF;
        // A percentage can't be calculated without a quantity. A fixed amount doesn't need one.
        if (isPercentage && !quantity) continue;
        if (!PassesFilters(charm->Filters, commodityKey, commodityCategoryKey, type, mode)) continue;
        auto prize = Make<Prize>();
        prize->CommodityKey = commodityKey;
        // 15 percent of 50 is 7.5 and becomes 8, but 15 percent of 30 is 4.5 and becomes 4. A
        // small reward can yield a prize of 0, which is still added.
        prize->Quantity = isPercentage ? int(RoundEven(float(charm->EffectAmount * *quantity) / 100))
                                       : int(charm->EffectAmount);
        prizes.push_back(prize);
    }
    return prizes;
}

}
