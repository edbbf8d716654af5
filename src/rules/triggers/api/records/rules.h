// The server's rules about players as records, and the events that rules can ask about.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"
#include "metagame/api/enums/metagame.h"
#include "rules/triggers/api/enums/rules.h"

namespace Harbix {

class IRule;

// Each kind of rule derives its parameters from this. recordType() stays pure, so a derived type
// must name its own descriptor before it can be made. In JSON, `$type` names the derived type,
// such as 'PlayerRuleParams'.
struct RuleParamsBase : Record {
    static const RecordType record;
    const RecordType& recordType() const override = 0;
};

struct RuleDto : Record {
    RuleKeys Key{};
    // Must be of the type that belongs to Key. A PLAYER rule with StatRuleParams, for example,
    // throws when it is evaluated.
    Ref<RuleParamsBase> Params;

    // Makes the rule with the registered engine. Returns null if the engine doesn't know the kind.
    Ref<IRule> ToRuleObject() const;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct EventOccurrenceDto : Record {
    Text EventName;
    // The start of the hour. EventTables cuts the time down to it, so an event at 03:50 counts
    // under 03:00.
    DateTime DateHour;
    int Occurrences = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct EventSummaryDto : Record {
    Text EventName;
    DateTime FirstOccurrence;
    DateTime LastOccurrence;
    // Text, even if it holds a running sum. After the amounts 499 and 299 were added up, it is
    // "798".
    Text LastValue;
    // Isn't reduced when old hours go: EventTables::DeleteHoursBefore leaves the summaries as they
    // are.
    int TotalOccurrences = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct EventDataPushRequest : Record {
    std::vector<Ref<EventOccurrenceDto>> EventOccurrences;
    std::vector<Ref<EventSummaryDto>> EventSummaries;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct EventDataResponse : Record {
    std::vector<Ref<EventOccurrenceDto>> EventOccurrences;
    std::vector<Ref<EventSummaryDto>> EventSummaries;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct AndOrRuleParams : RuleParamsBase {
    // A member can be a group itself, so conditions can form a tree. With no members, AND holds
    // and OR doesn't.
    std::vector<Ref<RuleDto>> Rules;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct BoostersInActiveGameRuleParams : RuleParamsBase {
    int BoostType = 0;
    ::Harbix::PaymentType PaymentType{};
    bool Value = false;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct CommodityRuleParams : RuleParamsBase {
    Text Key;
    int Amount = 0;
    RuleOperators Operator{};

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct DynamicContentRuleParams : RuleParamsBase {
    Text Key;
    int FeatureId = 0;
    // Above 0, ACTION compares this component's count. Otherwise it compares the number of entries
    // in ActionCount.
    int ComponentId = 0;
    int Value = 0;
    RuleOperators Operator{};
    DynamicContentRuleType Type{};

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct EventRuleParams : RuleParamsBase {
    Text EventName;
    // Decides which fields below are read: IntValue for counts and days, StringValue for
    // EVENT_VALUE, Date1 for the first and last occurrence, both dates for OCCURRENCES_BY_DATE,
    // and TimeSpan for RECENT_OCCURRENCES.
    EventRuleType Type{};
    RuleOperators Operator{};
    int IntValue = 0;
    Text StringValue;
    DateTime Date1;
    DateTime Date2;
    ::Base::TimeSpan TimeSpan;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct GameConfigRuleParams : RuleParamsBase {
    Text ConfigKey;
    int IntVal = 0;
    Text StrVal;
    bool BoolVal = false;
    RuleOperators Operator{};
    GameConfigRuleType RuleType{};
    GameConfigValueType ValueType{};
    // Read only for ATTRIBUTE, where the setting is a JSON object and this is the member to
    // compare.
    Text AttributeName;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct CollectionsEnoughCoinsRuleParams : RuleParamsBase {
    ::Harbix::CoinType CoinType{};
    bool Value = false;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct GameEventRuleParams : RuleParamsBase {
    GameEventType EventType{};
    GameEventStatusType EventStatus{};
    bool Value = false;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct MetagameRuleParams : RuleParamsBase {
    Text Key;
    int Value = 0;
    RuleOperators Operator{};
    MetagameRuleType Type{};

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct TreeclimbLevelRuleParams : RuleParamsBase {
    ::Harbix::TreeclimbType TreeclimbType{};
    RuleOperators Operator{};
    int Value = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct PlayerRuleParams : RuleParamsBase {
    PlayerRuleType Type{};
    // A number for LEVEL and DEFAULT_GAME_MODE. For yes-or-no questions such as PUSH_ENABLED,
    // above 0 expects yes, and 0 or less expects no.
    int Value = 0;
    RuleOperators Operator{};
    Text StrValue;
    Text Key;
    Text DateValue;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct CalendarRuleParams : RuleParamsBase {
    CalendarSpecifierType SpecifierType{};
    int HourAnchor = 0;  // the hour at which a day begins
    // DOW counts from Monday as 0 to Sunday as 6. DOM is the day of the month, and HOD is the
    // hour.
    int Val = 0;
    RuleOperators Operator{};

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct StatRuleParams : RuleParamsBase {
    Text StatKey;
    int Val = 0;
    RuleOperators Operator{};

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}

namespace Lexaro {

struct MetagameObjectRuleParams : RuleParamsBase {
    MetagameObjectType ObjectType{};
    MetagameObjectStatus Status{};
    RuleOperators Operator{};
    // Compared with the number of objects of this type that have this status, not with an amount.
    int Value = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
