// Records for pack mania, or VureDuvid: events during which some game modes give more card packs.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"
#include "rules/play/api/enums/game.h"

namespace Harbix {

// A declaration is enough here, since the event below only holds Refs to rules. Code that looks
// inside a rule needs the full type.
struct RuleDto;

}

namespace Lexaro {

struct CompressedImageDto;

struct VureDuvidAdderModifierDto : Record {
    GameMode Feature{};
    Text CardPackId;
    int Quantity = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Unlike BaseUserState, this base isn't abstract: a plain instance is possible and reports the
// base record. Targets isn't a member here, because the subtypes hold different kinds of
// modifiers, so code with only a base reference has to find out the subtype first.
struct VureDuvidBaseEventDto : Record {
    Text Id;
    Text Name;
    Text Description;
    std::vector<Ref<RuleDto>> EligibilityRule;
    Text CtaText;
    int CtaDeepLink = 0;
    Text CtaDeepLinkParams;
    Ref<CompressedImageDto> Logo;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct VureDuvidMultiplierModifierDto : Record {
    GameMode Feature{};
    int Multiplier = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct VureDuvidFixedEventDto : VureDuvidBaseEventDto {
    std::vector<Ref<VureDuvidMultiplierModifierDto>> Targets;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Adds a period to the event and holds adders, whereas the fixed event has no times and holds
// multipliers.
struct VureDuvidTimedEventDto : VureDuvidBaseEventDto {
    DateTime StartTime;
    DateTime EndTime;
    std::vector<Ref<VureDuvidAdderModifierDto>> Targets;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Keeps the two kinds in separate lists, so readers get the exact subtype without a cast.
struct VureDuvidManifestResponse : Record {
    std::vector<Ref<VureDuvidFixedEventDto>> FixedEvents;
    std::vector<Ref<VureDuvidTimedEventDto>> TimedEvents;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
