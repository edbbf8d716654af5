// Dynamic content: the popups, promotions and settings that the server's rules choose for a player, and
// events that report what the player does with them.
#pragma once
#include "platform/foundation/api/setting.h"
#include "base/record.h"
#include "metagame/api/enums/dynamic_content.h"
#include "platform/foundation/api/enums/tournaments.h"
#include "sdk/analytics/api/records/client_events.h"

namespace Kindrel {

struct UserLoginResponse;

}

namespace Harbix {

struct EventOccurrenceDto;
struct EventSummaryDto;
struct RuleDto;
struct SerializedDynamicActionsDto;

struct ClearUserFeatureStatsCacheEvent : Record {
    int FeatureID = 0;
    bool Impressions = false;
    bool Conversions = false;
    bool Actions = false;
    bool Closes = false;

    // A FeatureID of -1 stands for all features. The four flags play no part: with -1 and every
    // flag false this is true, and with feature 12 and every flag true it is false.
    bool ClearedAll() const { return FeatureID == -1; }

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ServerDynamicComponentDTO : Record {
    DynamicComponentType Type{};
    Text ComponentName;
    // Text rather than a typed record, so it has to be parsed before use. Type and ComponentName
    // travel with it to tell components apart.
    Text Data;
    int ComponentId = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// One piece of content with its time window, limits, rules and components. The limits are plain
// numbers that start at 0; the record itself doesn't count or enforce anything. The counts are
// kept in UserFeatureStatsDto.
struct LocalTriggerDTO : Record {
    int FeatureId = 0;
    std::optional<DateTime> StartDate;
    std::optional<DateTime> EndDate;
    int MaxImpressions = 0;
    int MaxActions = 0;
    int MaxImpressionsPerSession = 0;
    Text StoreFrontContext;
    int SessionMinutes = 0;
    int Priority = 0;
    DynamicContainerType ContentType{};
    Text AssetBundle;
    Text AssetName;
    std::vector<Ref<ServerDynamicComponentDTO>> ServerComponents;
    Text TemplateId;
    std::vector<Text> GameTriggers;
    std::vector<Ref<RuleDto>> EligibilityRules;
    Ref<SerializedDynamicActionsDto> ActionResults;
    // Stored on its own and not worked out from ActionResults, so the two can differ.
    bool HasAction = false;
    int MaxConversions = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct PushDynamicContentDomainEvent : Record {
    Ref<LocalTriggerDTO> DynamicDTO;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Base of the events about dynamic content. Shared fields and the analytics map live here; a
// subclass supplies its type and, if it has any, its metadata.
struct DynamicContentEvent : AnalyticsEvent {
    int FeatureId = 0;
    int ComponentId = 0;
    int Amount = 0;
    // These are reported to analytics, but the game server doesn't get them.
    Text TemplateId, ComponentName, GameTrigger;
    // Not a record field either, so it reaches analytics alone, where the base map writes it as a
    // plain number.
    DynamicComponentType ContentType{};

    Text GetAnalyticsEventName() const override { return "dynamic_content_event"; }
    int GetPriority() const override { return PRIORITY_MEDIUM; }
    Value::Map ToEventSpec() const override;
    std::vector<Text> GetEventIndices() const override;
    virtual Text GetMetadata() const { return nullptr; }
    // DynamicErrorEvent relies on this default. Another subclass that forgot to override it would
    // be reported as an error and skipped by UserFeatureStatsDto::Add.
    virtual DynamicContentEventType GetEventType() const { return DynamicContentEventType::ERROR; }

    static const RecordType record;
    // Pure, so this class can't be created by itself and a concrete event has to name its own
    // record. The static record above is still needed, as it holds the table of subclasses.
    const RecordType& recordType() const override = 0;
};

struct SaveEventsRequest : Record {
    std::vector<Ref<DynamicContentEvent>> Events;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct TriggerRequest : Record {
    std::vector<int> FeatureIds;
    DateTime LastUpdated;
    // Each text key leads to a list of numbers, so one key can carry several.
    OrderedMap<Text, std::vector<int>> DefaultFeatureOverrides;
    Text DeepLinkId;
    DateTime LastEventDataOccurrence;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Impressions, conversions and closes have one total per record, while actions are counted per
// component. The optional times stay empty until there is something to record.
struct UserFeatureStatsDto : Record {
    int UserId = 0;
    int FeatureId = 0;
    int Impressions = 0;
    int Conversions = 0;
    int Closes = 0;
    std::optional<DateTime> LastImpressionTimestamp;
    std::optional<DateTime> LastConversionTimestamp;
    std::optional<DateTime> LastCloseTimestamp;
    // The key is the event's ComponentId. Add updates this map and ActionLastTimestamp together,
    // so a component counted here gets a time there.
    OrderedMap<int, int> ActionCount;
    OrderedMap<int, DateTime> ActionLastTimestamp;

    // Doesn't compare the event's FeatureId with this record's, so the caller must pick the
    // matching record first. A count of 2 on top of 4 impressions gives 6, with a single time for
    // the whole batch.
    void Add(const DynamicContentEvent& event, int count, DateTime time);

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct TriggerResponse : Record {
    std::vector<Ref<LocalTriggerDTO>> Triggers;
    // Just numbers, unlike Triggers, which holds whole records.
    std::vector<int> ExpiredTriggers;
    DateTime LastUpdated;
    std::vector<Ref<UserFeatureStatsDto>> UserFeatureStats;
    std::vector<Ref<EventOccurrenceDto>> EventOccurrences;
    std::vector<Ref<EventSummaryDto>> EventSummaries;
    std::vector<Text> UserSegments;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct DynamicActionEvent : DynamicContentEvent {
    DynamicContentEventType GetEventType() const override { return DynamicContentEventType::ACTION; }

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Reported as a click in analytics, yet counted together with actions in the statistics.
struct DynamicClickEvent : DynamicContentEvent {
    DynamicContentEventType GetEventType() const override { return DynamicContentEventType::CLICK; }

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct DynamicCloseEvent : DynamicContentEvent {
    DynamicContentEventType GetEventType() const override { return DynamicContentEventType::CLOSE; }

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct DynamicConversionEvent : DynamicContentEvent {
    DynamicContentEventType GetEventType() const override { return DynamicContentEventType::CONVERSION; }

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Still a CONVERSION, as it inherits GetEventType, so it is counted like a plain conversion.
struct DynamicConversionMetadataEvent : DynamicConversionEvent {
    Text DeepLink, DeeplinkParams;  // the game server doesn't get these, either

    // The base's ToEventSpec puts this under "metadata", which is how the two texts reach
    // analytics. "shop" and "id=3" give "shop/id=3"; the slash is added even when both are empty.
    Text GetMetadata() const override { return DeepLink + "/" + DeeplinkParams; }

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Has no GetEventType of its own, since the base already answers ERROR. Its different event name
// keeps errors apart from the other events.
struct DynamicErrorEvent : DynamicContentEvent {
    int Code = 0;
    Text Message;
    Text Context;
    Text Metadata;

    Text GetAnalyticsEventName() const override { return "dynamic_content_error"; }
    Value::Map ToEventSpec() const override;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct DynamicImpressionEvent : DynamicContentEvent {
    DynamicContentEventType GetEventType() const override { return DynamicContentEventType::IMPRESSION; }

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct DynamicLinkEvent : DynamicContentEvent {
    Text Path;
    // Unlike the field of the same name in DynamicConversionMetadataEvent, this one is part of the
    // record.
    Text DeeplinkParams;

    Value::Map ToEventSpec() const override;
    Text GetMetadata() const override { return Path; }
    DynamicContentEventType GetEventType() const override { return DynamicContentEventType::DEEPLINK; }

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct DynamicPurchaseEvent : DynamicContentEvent {
    Text ClientTransactionId;

    Value::Map ToEventSpec() const override;
    // The id therefore appears in the analytics map both as "metadata" and as
    // "client_transaction_id".
    Text GetMetadata() const override { return ClientTransactionId; }
    DynamicContentEventType GetEventType() const override { return DynamicContentEventType::PURCHASE; }

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}

namespace Lexaro {

struct MultiAlertSpotConfig : Record {
    float WaitingTimeSeconds = 0;
    std::vector<MultiAlertSpotFeatureType> Features;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Has no fields: the type of the event is the whole message.
struct UserNukeDomainEvent : Record {
    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct UserSwitchDomainEvent : Record {
    // The field has the same name as its type, so the type is written with its full path to keep
    // the two apart.
    Ref<::Kindrel::UserLoginResponse> UserLoginResponse;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

namespace Settings {
// The `{}` in the key is filled in for each use, so this one definition covers a family of
// settings. Unlike the card pack settings, it names no function for a default config.
inline const Setting<Ref<MultiAlertSpotConfig>> AlertSpots{"MultiAlertSpotConfig-{}"};
}

}
