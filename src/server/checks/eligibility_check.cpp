/*
 * Finds eligibility rules that no player can meet, by trying them out. The values in a rule supply
 * a small set of answers, an imagined player gives one of them to every question, and the game's
 * own rule engine evaluates the rule. A rule passes as soon as one answer makes it hold.
 * CheckEligibilityRule does this for a single rule, and CheckEligibilityRules for rules that ask
 * about the same thing and must hold together. Both report by throwing a FormatError.
 */
#include "server/checks/eligibility_check.h"

#include "base/json.h"
#include "base/numbers.h"
#include "base/strings.h"
#include "metagame/api/records/dynamic_content.h"
#include "platform/foundation/api/setting.h"
#include "rules/play/api/enums/game.h"
#include "rules/triggers/rule_engine.h"
#include "rules/triggers/rule_types.h"

namespace Lexaro::Server {

namespace {

// A player about whom rules get the same answer to every question.
class ImaginedPlayer final : public ILexaroRuleDataService {
public:
    // The answer is kept as text and as a number, since rules ask for both. A text that isn't a
    // number, such as "another" or a date, counts as 0.
    explicit ImaginedPlayer(const Text& answer)
        : _answer(answer), _number(ParseNumber<int>(answer).value_or(0)) {}

    int GetPlayerLevel(int) override { return _number; }
    int UserId() const override { return _number; }
    DateTime GetLastDatePlayed(int) override { return Date(); }
    DateTime GetInstallDate(int) override { return Date(); }
    Text GetFtueState(int) override { return _answer; }
    Text GetPhotoUrl(int) override { return _answer; }
    Value GetUserAttribute(int, const Text&) override { return _answer; }
    bool IsUserInSegment(int, const Text&) override { return true; }
    // This depends on the mode in the rule and not on the answer, so a rule about a mode that
    // doesn't exist can't hold.
    bool HasDefaultGameMode(int, int mode) override { return EnumDefined(GameMode(mode)); }
    bool HasBeenAffectedByStreamLineKillSwitch(int) override { return true; }
    bool IsFacebookConnected(int) override { return IsYes(); }
    bool IsAddressBookConnected(int) override { return IsYes(); }
    bool IsPushEnabled(int) override { return IsYes(); }
    bool HasAcceptedAdsMopubGdpr(int) override { return IsYes(); }
    bool HasAcceptedIDFA(int) override { return IsYes(); }
    bool HasNotDeterminedIDFA(int) override { return IsYes(); }
    bool HasDeniedIDFA(int) override { return IsYes(); }
    bool CanRequestIDFAAuthorization(int) override { return IsYes(); }
    bool IsOfferWallLoaded() override { return true; }
    bool IsStoreVideoAdLoaded() override { return true; }

    Text GetGameConfig(int, const Text&) override { return _answer; }
    OrderedMap<Text, int> GetInventory(int) override { return {}; }
    int GetCommodityBalance(int, const Text&) override { return Count(); }
    bool GetEnoughCoins(int, const CollectionsEnoughCoinsRuleParams&) override { return true; }
    Value GetUserStat(int, const Text&) override { return _number; }
    int GetTreeclimbCurrentLevel(int, const TreeclimbLevelRuleParams&) override { return Count(); }
    int GetEventOccurrences(int, const Text&, DateTime, DateTime) override { return Count(); }
    Ref<UserFeatureStatsDto> DynamicContentStats(int, int) override {
        auto stats = Make<UserFeatureStatsDto>();
        stats->Impressions = stats->Closes = stats->Conversions = Count();
        return stats;
    }
    Ref<EventSummaryModel> GetEventSummary(int, const Text&) override {
        auto summary = Make<EventSummaryDto>();
        summary->TotalOccurrences = Count();
        summary->LastValue = _answer;
        summary->FirstOccurrence = summary->LastOccurrence = Date();
        return summary;
    }
    std::optional<MetagameObjectFacts> GetMetagameObject(int, const Text&) override {
        // The status is worked out only when the function is called, and it uses this player. The
        // player must therefore outlive the facts.
        return MetagameObjectFacts{Count(), 1, [this] { return MetagameObjectStatus(_number); }};
    }
    bool CanUseBoosterInActiveGame(int, const BoostersInActiveGameRuleParams&) override { return IsYes(); }

private:
    bool IsYes() const { return _number > 0; }
    // The answers include -1 if a rule has the value 0, but a balance or a count can't be
    // negative.
    int Count() const { return std::max(_number, 0); }
    // If the answer isn't a date, it is the number of days that have passed since then.
    DateTime Date() {
        // Values in rules can be huge. Without the limit, 5000000 days would lead back more than
        // 13,000 years, before the first year of the calendar.
        static constexpr int MaxDays = 10'000;
        return DateTime::Parse(_answer).value_or(GetNow().AddDays(-std::min(Count(), MaxDays)));
    }

    const Text _answer;
    const int _number;
};

}

// Adds the answers that could make the difference for a rule with this value: the value itself, and the
// neighbours of a number, or the seconds before and after a date.
static void AddAnswers(const Value& value, std::set<Text>& answers) {
    // A nested map has no single value to compare with, so it adds no answers.
    if (value.Is<Value::Map>()) return;
    // A value can list several, separated by commas: "3,7" adds 3 and 7, and with their neighbours
    // 2, 4, 6 and 8.
    for (auto& part : Split(value.ToText(), ",")) {
        const Text answer = Trim(part);
        answers.insert(answer);
        if (const auto number = ParseNumber<int64_t>(answer)) {
            // Strict comparisons need the neighbours. For a level above 5, the answer 5 fails and
            // 6 holds, and for one below 5 it is 4 that holds.
            answers.insert({Concat(*number - 1), Concat(*number + 1)});
        } else if (const auto date = DateTime::Parse(answer)) {
            answers.insert({date->AddSeconds(-1).ToString(), date->AddSeconds(1).ToString()});
        }
    }
}

static void CheckPlayerRule(const PlayerRuleParams& rule) {
    using enum PlayerRuleType;
    // The type decides which member has the value to compare with. These four read StrValue, and
    // the check below refuses it for the others: LEVEL with a StrValue gets the advice to use
    // Value, and INSTALL_DATE to use DateValue.
    const bool comparesText = rule.Type == USER_ATTRIBUTE || rule.Type == SEGMENT || rule.Type == USER_ID ||
        rule.Type == FTUE_STATE;
    if (comparesText && rule.StrValue.Null()) {
        throw FormatError(Concat(EnumName(rule.Type), " needs a StrValue"));
    }
    const bool comparesDate = rule.Type == INSTALL_DATE || rule.Type == LAST_PLAYED;
    if (!comparesText && !rule.StrValue.Null()) {
        throw FormatError(Concat(EnumName(rule.Type), " needs a ", comparesDate ? "DateValue" : "Value",
            " instead of a StrValue"));
    }
}

static void CheckSettingRule(const GameConfigRuleParams& rule) {
    // Rules about settings aren't tried out, so this is where a misspelt key is noticed.
    const bool isDeclared = std::ranges::any_of(
        SettingBase::All(), [&](auto* setting) { return setting->Covers(rule.ConfigKey); });
    if (!isDeclared) throw FormatError(Concat("no setting is called ", rule.ConfigKey));
}

// These rules depend on the day or the hour, and not on the player.
static bool CanHold(const CalendarRuleParams& rule) {
    using enum CalendarSpecifierType;
    // Days of the month go from 1 to 31, days of the week from 0 to 6, and hours from 0 to 23. All
    // of them are tried: a day of the week above 6 matches none, so that rule can't hold.
    const int first = rule.SpecifierType == DOM ? 1 : 0;
    const int last = rule.SpecifierType == DOW ? 6 : rule.SpecifierType == DOM ? 31 : 23;
    for (int value = first; value <= last; ++value) {
        if (Compare(rule.Operator, value, rule.Val)) return true;
    }
    return false;
}

// Asks the rule about players with all kinds of answers. Throws if the rule can't be evaluated with any.
static bool CanHold(IRule& rule, const std::set<Text>& answers) {
    // Some answers don't suit a rule, such as "another" where it expects a number, so a single
    // failure means nothing. It is only passed on if the rule failed with every answer. `answers`
    // must not be empty, or there would be no failure to throw.
    std::exception_ptr failure;
    bool wasEvaluated = false;
    for (auto& answer : answers) {
        try {
            ImaginedPlayer player(answer);
            if (rule.Evaluate(player, 0)) return true;
            wasEvaluated = true;
        } catch (const Exception&) {
            failure = std::current_exception();
        }
    }
    if (!wasEvaluated) std::rethrow_exception(failure);
    return false;
}

static bool CanHold(const RuleDto& dto, const Value& parameters) {
    // Calendar rules go first because an imagined player has no influence on the date. Evaluated
    // by the engine, the result would depend on the day of the check.
    if (auto calendar = dto.Params.As<CalendarRuleParams>()) return CanHold(*calendar);
    static const LexaroRuleEngineService engine;
    const auto rule = engine.Get(dto.Key, dto.Params);
    if (!rule) throw FormatError(Concat("the game has no rules of the kind ", EnumName(dto.Key)));
    // These answers are tried for every rule: 0 and 1 serve as no and yes, and "another" is a text
    // that differs from the one in the rule, for rules that demand a difference.
    std::set<Text> answers = {"", "0", "1", "another"};
    // All members are used, whatever they mean. {"Type": "LEVEL", "Operator": "MORE", "Value": 5}
    // adds 4, 5 and 6, but also the texts LEVEL and MORE, which merely cost an attempt.
    for (auto& [member, value] : parameters.As<Value::Map>()) AddAnswers(value, answers);
    return CanHold(*rule, answers);
}

void CheckEligibilityRule(const Value& rule) {
    const auto dto = FromJson<RuleDto>(rule, true);
    const bool isGroup = dto->Key == RuleKeys::AND || dto->Key == RuleKeys::OR;
    const auto content = dto->Params.As<DynamicContentRuleParams>();
    const bool countsActions = content && content->Type == DynamicContentRuleType::ACTION;
    // This must stay above the return, which would otherwise skip it for GAME_CONFIG.
    if (auto setting = dto->Params.As<GameConfigRuleParams>()) CheckSettingRule(*setting);
    // The answers to the last two have many forms, so an imagined player doesn't know them.
    if (isGroup || dto->Key == RuleKeys::GAME_CONFIG || countsActions) return;
    // This comes before the trial because its message names the wrong member, while the trial
    // could only say that the rule doesn't hold.
    if (auto player = dto->Params.As<PlayerRuleParams>()) CheckPlayerRule(*player);
    if (CanHold(*dto, rule["Params"])) return;
    const Text comparison = rule["Params"]["Operator"].ToText();
    throw FormatError(comparison.Empty() ? "this rule needs an Operator, such as EQUAL"
                                         : Concat("this rule never holds. Is ", comparison,
                                               " the right Operator? Can its value be reached? Days of the "
                                               "week go from 0 (Monday) to 6"));
}

// Returns what a rule asks, such as "LEVEL" or "DaysSinceInstall". Empty if the answers of imagined players say
// nothing about it.
static Text FactOf(const Value& rule) {
    const Value& parameters = rule["Params"];
    const Text type = parameters["Type"].ToText(), kind = rule["Key"].ToText();
    if (kind == "STATS") return parameters["StatKey"].ToText();
    if (kind != "PLAYER") return "";
    if (type == "USER_ATTRIBUTE") return parameters["Key"].ToText();
    // Other types return nothing. An imagined player is in every segment, for example, so
    // comparing such rules would reveal no contradiction.
    return type == "LEVEL" || type == "INSTALL_DATE" || type == "LAST_PLAYED" ? type : "";
}

// Sorts the rules by what they ask. The rules of a segment count like those beside it.
static void SortByFact(const Value::List& rules, const Value& segments, std::set<Text>& knownSegments,
    std::map<Text, std::vector<Value>>& rulesByFact) {
    for (auto& rule : rules) {
        if (const Text fact = FactOf(rule); !fact.Empty()) rulesByFact[fact].push_back(rule);
        const bool isSegment = rule["Params"]["Type"].ToText() == "SEGMENT";
        if (!isSegment) continue;
        const Text name = rule["Params"]["StrValue"].ToText();
        // A segment is followed only once. This ends the recursion if segments refer to each other
        // or to themselves, and keeps their rules from being added twice.
        const bool isNew = knownSegments.insert(name).second;
        if (isNew && segments[name].Is<Value::List>()) {
            SortByFact(segments[name].As<Value::List>(), segments, knownSegments, rulesByFact);
        }
    }
}

// An answer that the rule can't handle counts as one that doesn't meet it. Unlike CanHold, this
// doesn't pass the failure on.
static bool HoldsFor(const Value& rule, const Text& answer) try {
    static const LexaroRuleEngineService engine;
    const auto dto = FromJson<RuleDto>(rule, true);
    ImaginedPlayer player(answer);
    return engine.Get(dto->Key, dto->Params)->Evaluate(player, 0);
} catch (const Exception&) {
    return false;
}

void CheckEligibilityRules(const Value::List& rules, const Value& segments) {
    std::set<Text> knownSegments;
    std::map<Text, std::vector<Value>> rulesByFact;
    SortByFact(rules, segments, knownSegments, rulesByFact);
    for (auto& [fact, together] : rulesByFact) {
        // A single rule can't contradict another one, and CheckEligibilityRule covers it alone.
        if (together.size() < 2) continue;
        std::set<Text> answers = {"", "0", "1", "another"};
        for (auto& rule : together) {
            // The answers come from all rules of the group, because the one that meets them all
            // may lie next to the value of any of them.
            for (auto& [member, value] : rule["Params"].As<Value::Map>()) AddAnswers(value, answers);
        }
        // One answer has to meet all rules at once. For levels above 5 and below 10, 6 does. For
        // levels above 10 and below 5, 11 meets only the first and 4 only the second, so nobody is
        // left.
        const bool canHold = std::ranges::any_of(answers, [&](auto& answer) {
            return std::ranges::all_of(together, [&](auto& rule) { return HoldsFor(rule, answer); });
        });
        if (canHold) continue;
        // The groups are all segments reached from these rules, as it isn't recorded which rule
        // came from which segment.
        const std::string groups = knownSegments.empty()
            ? ""
            : Concat(" (with those of ", Join(knownSegments, " and "), " in content/server/segments.json)");
        throw FormatError(Concat("nobody can meet these rules about ", fact, groups,
            " at the same time. Are MORE and LESS mixed up?"));
    }
}

}
