/*
 * Describes the records for rules and for the events that they deal with by giving each field a
 * number. RuleParamsBase also has a table that assigns numbers to its kinds of parameters. The
 * numbers are part of each description, independent of the order of the lines.
 */
#include "rules/triggers/api/records/rules.h"

#include "metagame/api/enums/metagame.h"
#include "rules/triggers/api/enums/rules.h"

namespace Harbix {

// Each number from 20 to 31 selects one kind of parameters. The entries are addresses, so the
// table can refer to records that are defined further down. A new kind needs a number that isn't
// taken.
const RecordType RuleParamsBase::record = RecordType::Of<RuleParamsBase>("RuleParamsBase", {}, {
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

RECORD(RuleDto, Key = 1, Params = 2);
RECORD(EventOccurrenceDto, EventName = 1, DateHour = 2, Occurrences = 3);
RECORD(EventSummaryDto, EventName = 1, FirstOccurrence = 2, LastOccurrence = 3, LastValue = 4, TotalOccurrences = 5);
// The request and the response number the same two fields alike, so a change to one of them
// probably concerns both.
RECORD(EventDataPushRequest, EventOccurrences = 1, EventSummaries = 2);
RECORD(EventDataResponse, EventOccurrences = 1, EventSummaries = 2);
// The parameter records number their own fields from 101, well apart from the numbers 20 to 31 in
// the table above.
RECORD(AndOrRuleParams, Rules = 101);
RECORD(BoostersInActiveGameRuleParams, BoostType = 101, PaymentType = 102, Value = 103);
RECORD(CommodityRuleParams, Key = 101, Amount = 102, Operator = 103);
RECORD(DynamicContentRuleParams, Key = 101, FeatureId = 102, ComponentId = 103, Value = 104, Operator = 105, Type = 106);
RECORD(EventRuleParams, EventName = 101, Type = 102, Operator = 103, IntValue = 104, StringValue = 105, Date1 = 106, Date2 = 107,
    TimeSpan = 108);
RECORD(GameConfigRuleParams, ConfigKey = 101, IntVal = 102, StrVal = 103, BoolVal = 104, Operator = 105, RuleType = 106,
    ValueType = 107, AttributeName = 108);
RECORD(CollectionsEnoughCoinsRuleParams, CoinType = 101, Value = 102);
RECORD(GameEventRuleParams, EventType = 101, EventStatus = 102, Value = 103);
RECORD(MetagameRuleParams, Key = 101, Value = 102, Operator = 103, Type = 104);
RECORD(TreeclimbLevelRuleParams, TreeclimbType = 101, Operator = 102, Value = 103);
RECORD(PlayerRuleParams, Type = 101, Value = 102, Operator = 103, StrValue = 104, Key = 105, DateValue = 106);
// The numbers needn't be consecutive: 102 is left out here, and the later fields keep theirs.
RECORD(CalendarRuleParams, SpecifierType = 101, HourAnchor = 103, Val = 104, Operator = 105);
RECORD(StatRuleParams, StatKey = 101, Val = 102, Operator = 103);

}

namespace Lexaro {

RECORD(MetagameObjectRuleParams, ObjectType = 101, Status = 102, Operator = 103, Value = 104);

}
