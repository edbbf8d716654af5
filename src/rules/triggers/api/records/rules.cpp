#include "rules/triggers/api/records/rules.h"

#include "metagame/api/enums/metagame.h"
#include "rules/triggers/api/enums/rules.h"

namespace Harbix {

const RecordType RuleParamsBase::record = RecordType::Of<RuleParamsBase>("RuleParamsBase", nullptr, {}, {
    {20, &CommodityRuleParams::record},
    {21, &DynamicContentRuleParams::record},
    {22, &PlayerRuleParams::record},
    {23, &MetagameRuleParams::record},
    {24, &StatRuleParams::record},
    {25, &AndOrRuleParams::record},
    {26, &EventRuleParams::record},
    {27, &GameConfigRuleParams::record},
    {28, &CalendarRuleParams::record},
    {29, &TreeclimbLevelRuleParams::record},
    {30, &BoostersInActiveGameRuleParams::record},
    {31, &CollectionsEnoughCoinsRuleParams::record},
});

const RecordType RuleDto::record = RecordType::Of<RuleDto>("RuleDto", nullptr, {
    {1, "Key", &RuleDto::Key},
    {2, "Params", &RuleDto::Params},
});

const RecordType EventOccurrenceDto::record = RecordType::Of<EventOccurrenceDto>("EventOccurrenceDto", nullptr, {
    {1, "EventName", &EventOccurrenceDto::EventName},
    {2, "DateHour", &EventOccurrenceDto::DateHour},
    {3, "Occurrences", &EventOccurrenceDto::Occurrences},
});

const RecordType EventSummaryDto::record = RecordType::Of<EventSummaryDto>("EventSummaryDto", nullptr, {
    {1, "EventName", &EventSummaryDto::EventName},
    {2, "FirstOccurrence", &EventSummaryDto::FirstOccurrence},
    {3, "LastOccurrence", &EventSummaryDto::LastOccurrence},
    {4, "LastValue", &EventSummaryDto::LastValue},
    {5, "TotalOccurrences", &EventSummaryDto::TotalOccurrences},
});

const RecordType EventDataPushRequest::record = RecordType::Of<EventDataPushRequest>("EventDataPushRequest", nullptr, {
    {1, "EventOccurrences", &EventDataPushRequest::EventOccurrences},
    {2, "EventSummaries", &EventDataPushRequest::EventSummaries},
});

const RecordType EventDataResponse::record = RecordType::Of<EventDataResponse>("EventDataResponse", nullptr, {
    {1, "EventOccurrences", &EventDataResponse::EventOccurrences},
    {2, "EventSummaries", &EventDataResponse::EventSummaries},
});

const RecordType AndOrRuleParams::record = RecordType::Of<AndOrRuleParams>("AndOrRuleParams", &RuleParamsBase::record, {
    {101, "Rules", &AndOrRuleParams::Rules},
});

const RecordType BoostersInActiveGameRuleParams::record = RecordType::Of<BoostersInActiveGameRuleParams>("BoostersInActiveGameRuleParams", &RuleParamsBase::record, {
    {101, "BoostType", &BoostersInActiveGameRuleParams::BoostType},
    {102, "PaymentType", &BoostersInActiveGameRuleParams::PaymentType},
    {103, "Value", &BoostersInActiveGameRuleParams::Value},
});

const RecordType CommodityRuleParams::record = RecordType::Of<CommodityRuleParams>("CommodityRuleParams", &RuleParamsBase::record, {
    {101, "Key", &CommodityRuleParams::Key},
    {102, "Amount", &CommodityRuleParams::Amount},
    {103, "Operator", &CommodityRuleParams::Operator},
});

const RecordType DynamicContentRuleParams::record = RecordType::Of<DynamicContentRuleParams>("DynamicContentRuleParams", &RuleParamsBase::record, {
    {101, "Key", &DynamicContentRuleParams::Key},
    {102, "FeatureId", &DynamicContentRuleParams::FeatureId},
    {103, "ComponentId", &DynamicContentRuleParams::ComponentId},
    {104, "Value", &DynamicContentRuleParams::Value},
    {105, "Operator", &DynamicContentRuleParams::Operator},
    {106, "Type", &DynamicContentRuleParams::Type},
});

const RecordType EventRuleParams::record = RecordType::Of<EventRuleParams>("EventRuleParams", &RuleParamsBase::record, {
    {101, "EventName", &EventRuleParams::EventName},
    {102, "Type", &EventRuleParams::Type},
    {103, "Operator", &EventRuleParams::Operator},
    {104, "IntValue", &EventRuleParams::IntValue},
    {105, "StringValue", &EventRuleParams::StringValue},
    {106, "Date1", &EventRuleParams::Date1},
    {107, "Date2", &EventRuleParams::Date2},
    {108, "TimeSpan", &EventRuleParams::TimeSpan},
});

const RecordType GameConfigRuleParams::record = RecordType::Of<GameConfigRuleParams>("GameConfigRuleParams", &RuleParamsBase::record, {
    {101, "ConfigKey", &GameConfigRuleParams::ConfigKey},
    {102, "IntVal", &GameConfigRuleParams::IntVal},
    {103, "StrVal", &GameConfigRuleParams::StrVal},
    {104, "BoolVal", &GameConfigRuleParams::BoolVal},
    {105, "Operator", &GameConfigRuleParams::Operator},
    {106, "RuleType", &GameConfigRuleParams::RuleType},
    {107, "ValueType", &GameConfigRuleParams::ValueType},
    {108, "AttributeName", &GameConfigRuleParams::AttributeName},
});

const RecordType CollectionsEnoughCoinsRuleParams::record = RecordType::Of<CollectionsEnoughCoinsRuleParams>("CollectionsEnoughCoinsRuleParams", &RuleParamsBase::record, {
    {101, "CoinType", &CollectionsEnoughCoinsRuleParams::CoinType},
    {102, "Value", &CollectionsEnoughCoinsRuleParams::Value},
});

const RecordType GameEventRuleParams::record = RecordType::Of<GameEventRuleParams>("GameEventRuleParams", &RuleParamsBase::record, {
    {101, "EventType", &GameEventRuleParams::EventType},
    {102, "EventStatus", &GameEventRuleParams::EventStatus},
    {103, "Value", &GameEventRuleParams::Value},
});

const RecordType MetagameRuleParams::record = RecordType::Of<MetagameRuleParams>("MetagameRuleParams", &RuleParamsBase::record, {
    {101, "Key", &MetagameRuleParams::Key},
    {102, "Value", &MetagameRuleParams::Value},
    {103, "Operator", &MetagameRuleParams::Operator},
    {104, "Type", &MetagameRuleParams::Type},
});

const RecordType TreeclimbLevelRuleParams::record = RecordType::Of<TreeclimbLevelRuleParams>("TreeclimbLevelRuleParams", &RuleParamsBase::record, {
    {101, "TreeclimbType", &TreeclimbLevelRuleParams::TreeclimbType},
    {102, "Operator", &TreeclimbLevelRuleParams::Operator},
    {103, "Value", &TreeclimbLevelRuleParams::Value},
});

const RecordType PlayerRuleParams::record = RecordType::Of<PlayerRuleParams>("PlayerRuleParams", &RuleParamsBase::record, {
    {101, "Type", &PlayerRuleParams::Type},
    {102, "Value", &PlayerRuleParams::Value},
    {103, "Operator", &PlayerRuleParams::Operator},
    {104, "StrValue", &PlayerRuleParams::StrValue},
    {105, "Key", &PlayerRuleParams::Key},
    {106, "DateValue", &PlayerRuleParams::DateValue},
});

const RecordType CalendarRuleParams::record = RecordType::Of<CalendarRuleParams>("CalendarRuleParams", &RuleParamsBase::record, {
    {101, "SpecifierType", &CalendarRuleParams::SpecifierType},
    {103, "HourAnchor", &CalendarRuleParams::HourAnchor},
    {104, "Val", &CalendarRuleParams::Val},
    {105, "Operator", &CalendarRuleParams::Operator},
});

const RecordType StatRuleParams::record = RecordType::Of<StatRuleParams>("StatRuleParams", &RuleParamsBase::record, {
    {101, "StatKey", &StatRuleParams::StatKey},
    {102, "Val", &StatRuleParams::Val},
    {103, "Operator", &StatRuleParams::Operator},
});

}

namespace Lexaro {

const RecordType MetagameObjectRuleParams::record = RecordType::Of<MetagameObjectRuleParams>("MetagameObjectRuleParams", &RuleParamsBase::record, {
    {101, "ObjectType", &MetagameObjectRuleParams::ObjectType},
    {102, "Status", &MetagameObjectRuleParams::Status},
    {103, "Operator", &MetagameObjectRuleParams::Operator},
    {104, "Value", &MetagameObjectRuleParams::Value},
});

}
