#include "spare/record_rules.h"

#include "base/numbers.h"
#include "base/unicode.h"
#include "platform/foundation/api/serializer.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/foundation/log.h"
#include "spare/records/wire.h"

namespace Kindrel {

Platform PlatformFrom(const Text& name) {
    using enum Platform;
    for (auto platform : {iOS, Android, Windows, Mac, Facebook, tvOS, Web}) {
        if (EqualIgnoreCase(EnumName(platform), name)) return platform;
    }
    return Unknown;
}

PlatformStore PlatformStoreFrom(const Text& name) {
    // A number is tried first: "6" gives the store with that value, and "99" gives Unknown because
    // no store has it. Other text is matched as a name.
    if (auto number = ParseNumber<int>(name.View())) {
        return EnumDefined(PlatformStore(*number)) ? PlatformStore(*number) : PlatformStore::Unknown;
    }
    return ParseEnum<PlatformStore>(name.View(), true).value_or(PlatformStore::Unknown);
}

bool IsDesktop(Platform platform) {
    using enum Platform;
    return platform == Windows || platform == Mac || platform == Linux || platform == Standalone;
}

bool IsSameContent(const ContentItem& one, const ContentItem& other) {
    // ContentHash isn't part of the key, so items that differ only there count as the same.
    auto key = [](const ContentItem& item) { return std::tie(item.Item, item.Url, item.TimeStamp, item.Id); };
    return typeid(one) == typeid(other) && key(one) == key(other);
}

Ref<SitAndGoReward> RewardOf(const CommodityCredit& prize) {
    auto reward = Make<SitAndGoReward>();
    reward->CommodityKey = prize.CommodityKey;
    reward->Quantity = prize.Quantity;
    reward->CategoryKey = reward->CommodityCategoryKey = prize.CategoryKey;
    return reward;
}

std::vector<Ref<Objective>> ObjectivesOf(const ObjectivesDto& quest) {
    std::vector<Ref<Objective>> objectives;
    for (auto& bytes : quest.SerializedObjectives) {
        // The try stands inside the loop, so one damaged entry doesn't stop the ones after it, and
        // each result keeps the index of its bytes.
        try {
            objectives.push_back(Service<ISerializer>()->Deserialize<Objective>(bytes));
        } catch (const std::exception& damage) {
            Log::Warn(damage);
            objectives.push_back(Make<UnknownObjective>());
        }
    }
    return objectives;
}

std::string WarningsAsString(const ValidationResult& result) {
    std::string lines;
    for (auto& warning : result.Warnings) lines += warning.Str() + '\n';
    return lines;
}

std::string AllMessagesAsString(const ValidationResult& result, std::string_view separator) {
    std::string text;
    // Errors come before warnings, whatever order they were added in.
    for (auto& message : result.Messages) text += Concat("Error: ", message, separator);
    for (auto& warning : result.Warnings) text += Concat("Warning: ", warning, separator);
    return text;
}

}
