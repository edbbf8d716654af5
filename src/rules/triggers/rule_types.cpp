/*
 * Decides whether a rule holds. Each Holds overload takes the parameters of one kind, asks for the
 * player's side, and usually passes both sides to a Compare overload. AND and OR make their
 * members through the engine and evaluate them, so rules can nest. Absent data tends to give false
 * or count as 0, while some unusable parameters throw, such as a COMMODITY without a key, and that
 * ends the whole evaluation.
 */
#include "rules/triggers/rule_types.h"

#include "base/json.h"
#include "base/strings.h"
#include "base/unicode.h"
#include "metagame/api/records/dynamic_content.h"
#include "platform/foundation/common_service_factory.h"

namespace Harbix {

using enum RuleOperators;

// ---- Comparing ----

bool Compare(RuleOperators op, int64_t playerValue, int64_t ruleValue) {
    switch (op) {
        case LESS: return playerValue < ruleValue;
        case LESS_EQUAL: return playerValue <= ruleValue;
        case EQUAL: return playerValue == ruleValue;
        case MORE_EQUAL: return playerValue >= ruleValue;
        case MORE: return playerValue > ruleValue;
        case NOT_EQUAL: return playerValue != ruleValue;
        // IN and UNDEFINED end up here: for numbers they don't hold, whatever the values.
        default: return false;
    }
}

bool Compare(RuleOperators op, DateTime playerValue, DateTime ruleValue) {
    return Compare(op, playerValue.Ticks(), ruleValue.Ticks());
}

bool Compare(RuleOperators op, const Text& playerValue, const Text& ruleValue) {
    if (op == EQUAL || op == NOT_EQUAL) {
        // A null text equals only another null, so null and an empty text differ.
        const bool isEqual =
            playerValue.Null() == ruleValue.Null() && EqualIgnoreCase(playerValue, ruleValue);
        return isEqual == (op == EQUAL);
    }
    // For text, the order operators such as LESS don't hold. IN doesn't match an empty text on
    // either side.
    if (op != IN || playerValue.Empty() || ruleValue.Empty()) return false;
    // Blanks around elements and case don't count: "b" is in "a, B ,c".
    return std::ranges::any_of(Split(ruleValue, ","),
        [&](auto& element) { return EqualIgnoreCase(Trim(playerValue), Trim(element)); });
}

static RuleOperators OperatorOr(RuleOperators op, RuleOperators defaultOperator) {
    return op == UNDEFINED ? defaultOperator : op;
}

// ---- Several rules ----

static bool MemberHolds(const Ref<RuleDto>& member, IRuleDataService& data, int userId) {
    // Null means that the engine doesn't know the kind. The member counts as false, so an OR can
    // still hold through another. Exceptions from Evaluate aren't caught and end the whole group.
    auto rule = member->ToRuleObject();
    return rule && rule->Evaluate(data, userId);
}

// Stops at the first member that fails, so the ones after it can't throw.
bool AllHold(const AndOrRuleParams& rule, IRuleDataService& data, int userId) {
    return std::ranges::all_of(rule.Rules, [&](auto& member) { return MemberHolds(member, data, userId); });
}

bool AnyHolds(const AndOrRuleParams& rule, IRuleDataService& data, int userId) {
    return std::ranges::any_of(rule.Rules, [&](auto& member) { return MemberHolds(member, data, userId); });
}

// ---- The player ----

static bool DateHolds(const PlayerRuleParams& rule, DateTime date) {
    // Without a date there is nothing to compare, so even NOT_EQUAL fails.
    if (rule.DateValue.Empty()) return false;
    auto ruleDate = DateTime::Parse(rule.DateValue);
    if (!ruleDate) throw FormatError(Concat("Not a date: ", rule.DateValue));
    return Compare(rule.Operator, date, *ruleDate);
}

static bool AttributeHolds(const PlayerRuleParams& rule, const Value& attribute) {
    // A missing attribute fails whatever the operator, NOT_EQUAL included.
    if (attribute.None()) return false;
    const bool comparesNumbers = rule.Operator == LESS || rule.Operator == LESS_EQUAL ||
        rule.Operator == MORE_EQUAL || rule.Operator == MORE;
    if (!comparesNumbers) return Compare(rule.Operator, attribute.ToText(), rule.StrValue);
    // Both sides become int first. Without StrValue the attribute is compared with 0, and an
    // attribute such as "b" throws.
    return Compare(rule.Operator, attribute.To<int>(), Value(rule.StrValue.Or("0")).To<int>());
}

bool Holds(const PlayerRuleParams& rule, IRuleDataService& data, int userId) {
    using enum PlayerRuleType;
    // Yes-or-no questions compare their answer with this. FB_CONNECTED with Value 0 holds for a
    // player who isn't connected.
    const bool expected = rule.Value > 0;
    switch (rule.Type) {
        case LEVEL: return Compare(rule.Operator, data.GetPlayerLevel(userId), rule.Value);
        case INSTALL_DATE: return DateHolds(rule, data.GetInstallDate(userId));
        case LAST_PLAYED: return DateHolds(rule, data.GetLastDatePlayed(userId));
        case FTUE_STATE: return data.GetFtueState(userId) == rule.StrValue;
        case USER_ID: {
            // User 0 is the signed-in player. A negative id from the service is taken as 0.
            const int user = userId != 0 ? userId : std::max(data.UserId(), 0);
            // Compared as text so that IN can take a list: "7" is in "3, 7". LESS and the like
            // don't hold.
            return Compare(rule.Operator, Text(Concat(user)), rule.StrValue);
        }
        case USER_ATTRIBUTE: return AttributeHolds(rule, data.GetUserAttribute(userId, rule.Key));
        // From here to STORE_VIDEO_ADS_LOADED, the answer is returned as it is, so Value can't ask
        // for the opposite. DEFAULT_GAME_MODE uses Value as the mode.
        case SEGMENT: return data.IsUserInSegment(userId, rule.StrValue);
        case DEFAULT_GAME_MODE: return data.HasDefaultGameMode(userId, rule.Value);
        case STREAMLINE_KILLSWITCH_AFFECTED: return data.HasBeenAffectedByStreamLineKillSwitch(userId);
        case ADS_OFFERWALL_LOADED: return data.IsOfferWallLoaded();
        case STORE_VIDEO_ADS_LOADED: return data.IsStoreVideoAdLoaded();
        // Empty() is the opposite of having a photo, hence != where the cases below have ==.
        case PHOTO_UPLOADED: return data.GetPhotoUrl(userId).Empty() != expected;
        case FB_CONNECTED: return data.IsFacebookConnected(userId) == expected;
        case ADDRESS_BOOK_CONNECTED: return data.IsAddressBookConnected(userId) == expected;
        case PUSH_ENABLED: return data.IsPushEnabled(userId) == expected;
        case ADS_MOPUB_GDPR_ACCEPTED: return data.HasAcceptedAdsMopubGdpr(userId) == expected;
        case ADS_IDFA_ACCEPTED: return data.HasAcceptedIDFA(userId) == expected;
        case ADS_IDFA_AUTHORIZATION_ENABLED: return data.CanRequestIDFAAuthorization(userId) == expected;
        case ADS_IDFA_NOT_DETERMINED: return data.HasNotDeterminedIDFA(userId) == expected;
        case ADS_IDFA_DENIED: return data.HasDeniedIDFA(userId) == expected;
        default: return false;
    }
}

// ---- What the player has and has done ----

bool Holds(const CommodityRuleParams& rule, IRuleDataService& data, int userId) {
    // Default parameters have no key, so a COMMODITY rule without Params throws too.
    if (rule.Key.Empty()) throw InvalidArgument("Invalid Params for COMMODITY " + ToJson(rule));
    return Compare(
        OperatorOr(rule.Operator, MORE_EQUAL), data.GetCommodityBalance(userId, rule.Key), rule.Amount);
}

bool Holds(const CollectionsEnoughCoinsRuleParams& rule, IRuleDataService& data, int userId) {
    return data.GetEnoughCoins(userId, rule);
}

bool Holds(const StatRuleParams& rule, IRuleDataService& data, int userId) {
    return Compare(rule.Operator,
        data.GetUserStat(userId, rule.StatKey).To<std::optional<int64_t>>().value_or(0), rule.Val);
}

bool Holds(const DynamicContentRuleParams& rule, IRuleDataService& data, int userId) {
    using enum DynamicContentRuleType;
    auto stats = data.DynamicContentStats(userId, rule.FeatureId);
    // A feature that was never seen gets a blank record instead of false, so the comparison below
    // still decides.
    if (!stats) stats = Make<UserFeatureStatsDto>();
    auto matches = [&](int64_t count) { return Compare(rule.Operator, count, rule.Value); };
    switch (rule.Type) {
        case IMPRESSION: return matches(stats->Impressions);
        case CLOSE: return matches(stats->Closes);
        case CONVERSION: return matches(stats->Conversions);
        case ACTION:
            // With the counts {1: 4, 2: 6}, ComponentId 2 gives 6. Without a ComponentId, the
            // number of entries is used, here 2, not the sum 10.
            return matches(rule.ComponentId > 0 ? stats->ActionCount.Get(rule.ComponentId)
                                                : int(stats->ActionCount.Count()));
        default: return false;
    }
}

bool Holds(const EventRuleParams& rule, IRuleDataService& data, int userId) {
    using enum EventRuleType;
    if (rule.EventName.Empty()) return false;
    const DateTime now = data.GetNow();
    auto matches = [&](int count) { return Compare(rule.Operator, count, rule.IntValue); };
    if (rule.Type == RECENT_OCCURRENCES) {
        return matches(data.GetEventOccurrences(userId, rule.EventName, now - rule.TimeSpan, now));
    }
    if (rule.Type == OCCURRENCES_BY_DATE) {
        return matches(data.GetEventOccurrences(userId, rule.EventName, rule.Date1, rule.Date2));
    }

    auto summary = data.GetEventSummary(userId, rule.EventName);
    // No summary means that there is no record of the event. OCCURRENCES then compares 0, so EQUAL
    // 0 holds, but the other types fail, NOT_EQUAL included.
    if (!summary) return rule.Type == OCCURRENCES && matches(0);
    switch (rule.Type) {
        case OCCURRENCES: return matches(summary->TotalOccurrences);
        case EVENT_VALUE: return Compare(rule.Operator, summary->LastValue, rule.StringValue);
        case FIRST_OCCURRENCE: return Compare(rule.Operator, summary->FirstOccurrence, rule.Date1);
        case LAST_OCCURRENCE: return Compare(rule.Operator, summary->LastOccurrence, rule.Date1);
        case DAYS_SINCE_FIRST_OCCURRENCE:
            // Rounds the elapsed time and doesn't count midnights: 1.6 days become 2.
            return matches(RoundToInt((now - summary->FirstOccurrence).TotalDays()));
        case DAYS_SINCE_LAST_OCCURRENCE:
            return matches(RoundToInt((now - summary->LastOccurrence).TotalDays()));
        default: return false;
    }
}

bool Holds(const TreeclimbLevelRuleParams& rule, IRuleDataService& data, int userId) {
    return Compare(rule.Operator, data.GetTreeclimbCurrentLevel(userId, rule), rule.Value);
}

bool Holds(const GameEventRuleParams& rule, IRuleDataService& data, int userId) {
    return data.IsGameEventStatus(userId, rule) == rule.Value;
}

// ---- Settings and the calendar ----

bool Holds(const GameConfigRuleParams& rule, IRuleDataService& data, int userId) {
    if (rule.RuleType != GameConfigRuleType::VALUE && rule.RuleType != GameConfigRuleType::ATTRIBUTE) {
        return false;
    }
    Text setting = data.GetGameConfig(userId, rule.ConfigKey);
    // An unset setting isn't parsed and stays empty for the checks below.
    if (rule.RuleType == GameConfigRuleType::ATTRIBUTE && !setting.Empty()) {
        setting = FromJson<OrderedMap<Text, Text>>(setting).Get(rule.AttributeName);
    }
    switch (rule.ValueType) {
        case GameConfigValueType::BOOL:
            // An unset setting counts as false, so it matches BoolVal false. INT and STRING have
            // no such default and fail without a setting.
            return (!setting.Empty() && Value(Trim(setting)).To<bool>()) == rule.BoolVal;
        case GameConfigValueType::INT:
            return !setting.Empty() && Compare(rule.Operator, Value(setting).To<int>(), rule.IntVal);
        case GameConfigValueType::STRING:
            return !setting.Empty() && Compare(rule.Operator, setting, rule.StrVal);
        default: return false;
    }
}

static int DaysSinceMonday(DateTime time) {
    // DayOfWeek counts from Sunday as 0. Monday gives (1 + 6) % 7 = 0, and Sunday gives 6.
    return (time.DayOfWeek() + 6) % 7;
}

bool Holds(const CalendarRuleParams& rule, IRuleDataService&, int) {
    using enum CalendarSpecifierType;
    // Moving the time back by the anchor makes the day begin at that hour. With anchor 5, Tuesday
    // 03:00 becomes Monday 22:00, which affects DOW, DOM and HOD alike.
    const DateTime time = Clock::Instance()->ServerTime().AddHours(-double(rule.HourAnchor));
    int value = -1;
    switch (rule.SpecifierType) {
        case DOW: value = DaysSinceMonday(time); break;
        case DOM: value = time.Day(); break;
        case HOD: value = time.Hour(); break;
        default: break;
    }
    return Compare(rule.Operator, value, rule.Val);
}

DateTime GetQualifyingDate(const CalendarRuleParams& rule, DateTime refDate) {
    using enum CalendarSpecifierType;
    const DateTime time = refDate.AddHours(-double(rule.HourAnchor)).WithKind(DateTimeKind::Utc);
    switch (rule.SpecifierType) {
        case DOW:
            // Goes to day Val of the same week, which can lie before refDate. With anchor 5 and
            // Val 0, Wednesday 12:00 becomes 07:00, two days back is Monday 07:00, Date() cuts
            // this to midnight, and adding the anchor gives Monday 05:00.
            return time.AddDays(double(rule.Val) - DaysSinceMonday(time)).Date().AddHours(rule.HourAnchor);
        case HOD:
            return DateTime(time.Year(), time.Month(), time.Day(), rule.Val).WithKind(DateTimeKind::Utc);
        case DOM: return DateTime(time.Year(), time.Month(), rule.Val).WithKind(DateTimeKind::Utc);
        default: return DateTime::Min();
    }
}

// ---- Rules that only this game has ----

static Lexaro::ILexaroRuleDataService& GameDataOf(IRuleDataService& data) {
    // Rules receive the base interface, so whether the registered service is one for this game
    // shows only at run time.
    auto* gameData = dynamic_cast<Lexaro::ILexaroRuleDataService*>(&data);
    if (!gameData) throw InvalidCast("This rule needs the game's own data service");
    return *gameData;
}

// The status of an object depends on its rules. They may ask for the status of other objects, and these may
// depend on the first object again. Throws InvalidOperation then, because the question would never end.
static Lexaro::MetagameObjectStatus StatusOf(const Lexaro::MetagameObjectFacts& object, const Text& key) {
    // The keys whose status is being worked out now. There is one set per thread, so two threads
    // that ask for the same object aren't taken for a cycle.
    thread_local std::set<Text> openKeys;
    const bool isNew = openKeys.insert(key).second;
    // Must come before the closer is made. The key belongs to the outer call, and erasing it here
    // would drop that call's mark.
    if (!isNew) {
        throw InvalidOperation(Concat("The status of ", key, " depends on itself"));
    }
    struct KeyCloser {
        const Text& key;
        ~KeyCloser() { openKeys.erase(key); }  // runs even if Status() throws
    } closer{key};
    return object.Status();
}

bool Holds(const MetagameRuleParams& rule, IRuleDataService& data, int userId) {
    auto object = GameDataOf(data).GetMetagameObject(userId, rule.Key);
    if (!object) return false;
    switch (rule.Type) {
        case MetagameRuleType::AMOUNT:
            return Compare(OperatorOr(rule.Operator, MORE_EQUAL), object->Amount, rule.Value);
        case MetagameRuleType::STATUS:
            // The status is compared by its number, so LESS and MORE follow the order of the
            // enum's values.
            return Compare(OperatorOr(rule.Operator, EQUAL), int(StatusOf(*object, rule.Key)), rule.Value);
        case MetagameRuleType::AMOUNT_TO_COMPLETE:
            if (!object->AmountToComplete) throw InvalidCast(Concat(rule.Key, " has no amount to complete"));
            // Reads neither Operator nor Value. With 3 of 3 pieces it holds, but an amount to
            // complete below 1 doesn't count as completed.
            return *object->AmountToComplete >= 1 && object->Amount >= *object->AmountToComplete;
        default: return false;
    }
}

bool Holds(const Lexaro::MetagameObjectRuleParams& rule, IRuleDataService& data, int userId) {
    auto objects = GameDataOf(data).GetMetagameObjects(userId, rule.ObjectType);
    return Compare(rule.Operator,
        std::ranges::count_if(objects, [&](auto& object) { return object.Status() == rule.Status; }),
        rule.Value);
}

bool Holds(const BoostersInActiveGameRuleParams& rule, IRuleDataService& data, int userId) {
    return GameDataOf(data).CanUseBoosterInActiveGame(userId, rule) == rule.Value;
}

// ---- Records and objects ----

Ref<IRule> RuleDto::ToRuleObject() const {
    return Service<IRuleEngineService>()->Get(Key, Params);
}

Ref<RuleDto> IRule::ToDto() const {
    auto dto = Make<RuleDto>();
    // The kind comes from the rule's class, so ToRuleObject can turn the result back into a rule
    // if the engine knows that kind.
    dto->Key = Key();
    dto->Params = Params;
    return dto;
}

}
