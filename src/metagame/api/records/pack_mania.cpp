/*
 * Gives the fields of the event records their numbers. The base event also lists its subtypes, and
 * each of those numbers only the fields that it adds.
 */
#include "metagame/api/records/pack_mania.h"

#include "framework/assets/api/records/asset_bundles.h"
#include "rules/play/api/enums/game.h"
#include "rules/triggers/api/records/rules.h"

namespace Lexaro {

RECORD(VureDuvidAdderModifierDto, Feature = 1, CardPackId = 2, Quantity = 3);

// Three ranges stay apart: the base's fields use 1 to 8, the subtypes' own fields start at 101,
// and the subtypes themselves are 200 and 300.
const RecordType VureDuvidBaseEventDto::record = RecordType::Of<VureDuvidBaseEventDto>("VureDuvidBaseEventDto", {
    RECORD_FIELDS(VureDuvidBaseEventDto, Id = 1, Name = 2, Description = 3, EligibilityRule = 4, CtaText = 5, CtaDeepLink = 6,
        CtaDeepLinkParams = 7, Logo = 8)
}, {
    {200, &VureDuvidFixedEventDto::record},
    {300, &VureDuvidTimedEventDto::record},
});

RECORD(VureDuvidMultiplierModifierDto, Feature = 1, Multiplier = 2);
RECORD(VureDuvidFixedEventDto, Targets = 101);
RECORD(VureDuvidTimedEventDto, StartTime = 101, EndTime = 102, Targets = 103);
RECORD(VureDuvidManifestResponse, FixedEvents = 1, TimedEvents = 2);

}
