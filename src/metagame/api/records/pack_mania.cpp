#include "metagame/api/records/pack_mania.h"

#include "framework/assets/api/records/asset_bundles.h"
#include "rules/play/api/enums/game.h"
#include "rules/triggers/api/records/rules.h"

namespace Lexaro {

const RecordType VureDuvidAdderModifierDto::record = RecordType::Of<VureDuvidAdderModifierDto>("VureDuvidAdderModifierDto", nullptr, {
    {1, "Feature", &VureDuvidAdderModifierDto::Feature},
    {2, "CardPackId", &VureDuvidAdderModifierDto::CardPackId},
    {3, "Quantity", &VureDuvidAdderModifierDto::Quantity},
});

const RecordType VureDuvidBaseEventDto::record = RecordType::Of<VureDuvidBaseEventDto>("VureDuvidBaseEventDto", nullptr, {
    {1, "Id", &VureDuvidBaseEventDto::Id},
    {2, "Name", &VureDuvidBaseEventDto::Name},
    {3, "Description", &VureDuvidBaseEventDto::Description},
    {4, "EligibilityRule", &VureDuvidBaseEventDto::EligibilityRule},
    {5, "CtaText", &VureDuvidBaseEventDto::CtaText},
    {6, "CtaDeepLink", &VureDuvidBaseEventDto::CtaDeepLink},
    {7, "CtaDeepLinkParams", &VureDuvidBaseEventDto::CtaDeepLinkParams},
    {8, "Logo", &VureDuvidBaseEventDto::Logo},
}, {
    {200, &VureDuvidFixedEventDto::record},
    {300, &VureDuvidTimedEventDto::record},
});

const RecordType VureDuvidMultiplierModifierDto::record = RecordType::Of<VureDuvidMultiplierModifierDto>("VureDuvidMultiplierModifierDto", nullptr, {
    {1, "Feature", &VureDuvidMultiplierModifierDto::Feature},
    {2, "Multiplier", &VureDuvidMultiplierModifierDto::Multiplier},
});

const RecordType VureDuvidFixedEventDto::record = RecordType::Of<VureDuvidFixedEventDto>("VureDuvidFixedEventDto", &VureDuvidBaseEventDto::record, {
    {101, "Targets", &VureDuvidFixedEventDto::Targets},
});

const RecordType VureDuvidTimedEventDto::record = RecordType::Of<VureDuvidTimedEventDto>("VureDuvidTimedEventDto", &VureDuvidBaseEventDto::record, {
    {101, "StartTime", &VureDuvidTimedEventDto::StartTime},
    {102, "EndTime", &VureDuvidTimedEventDto::EndTime},
    {103, "Targets", &VureDuvidTimedEventDto::Targets},
});

const RecordType VureDuvidManifestResponse::record = RecordType::Of<VureDuvidManifestResponse>("VureDuvidManifestResponse", nullptr, {
    {1, "FixedEvents", &VureDuvidManifestResponse::FixedEvents},
    {2, "TimedEvents", &VureDuvidManifestResponse::TimedEvents},
});

}
