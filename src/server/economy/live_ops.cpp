// Live operations: the popups, offers and gifts that designers plan. Tells clients which there are, as the
// files in content/server/features say, and counts how often players have met them.
#include "metagame/api/records/dynamic_actions.h"
#include "metagame/api/records/dynamic_content.h"
#include "metagame/api/records/progress_routes.h"
#include "metagame/api/records/settings.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/foundation/errors.h"
#include "rules/triggers/api/records/rules.h"
#include "rules/triggers/api/rule_engine_service.h"
#include "rules/triggers/event_tables.h"
#include "server/core/call.h"
#include "server/core/content.h"
#include "server/economy/trade.h"
#include "server/players/player_facts.h"

namespace Lexaro::Server {

namespace {

struct LiveFeature {
    Ref<LocalTriggerDTO> rule;
    Text deepLinkId;  // if set, only players who came by this link get the feature
    OrderedMap<Text, int> credits;  // given once, when the feature's action runs
    // Of all features with this flag, a player sees only one within twelve hours.
    bool sharesEvening = false;
};

}

// Reads one rule. The files hold lists of rules in the form in which they are sent, with two
// differences: a rule may also have "DeepLinkId", "Credits" and "OneAnEvening", and the Data of a
// component is written as an object.
static LiveFeature ReadFeature(Value::Map members) {
    LiveFeature feature{nullptr, members.Get("DeepLinkId").ToText(),
        members.Get("Credits", Value::Map()).To<OrderedMap<Text, int>>(),
        members.Get("OneAnEvening", false).To<bool>()};
    for (const char* serverMember : {"DeepLinkId", "Credits", "OneAnEvening"}) members.Remove(serverMember);
    auto components = members.Get("ServerComponents", Value::List()).To<std::vector<Value::Map>>();
    for (auto& component : components) component.Set("Data", ToJson(component.Get("Data")));
    members.Set("ServerComponents", components);
    feature.rule = FromJson<LocalTriggerDTO>(Value(members), true);
    feature.rule->HasAction = !feature.credits.Empty();
    return feature;
}

static Ref<RuleDto> MakeRule(RuleKeys key, Ref<RuleParamsBase> params) {
    auto rule = Make<RuleDto>();
    rule->Key = key;
    rule->Params = std::move(params);
    return rule;
}

// Adds a condition to all features with sharesEvening: the player has seen none of them
// in the last twelve hours.
static void LimitToOneAnEvening(std::vector<LiveFeature>& features) {
    auto noneSeen = Make<AndOrRuleParams>();
    for (auto& feature : features) {
        if (!feature.sharesEvening) continue;
        auto seen = Make<EventRuleParams>();
        seen->EventName = Concat("dynamic_content_event.impression.", feature.rule->FeatureId);
        seen->Type = EventRuleType::RECENT_OCCURRENCES;
        seen->Operator = RuleOperators::EQUAL;
        seen->TimeSpan = TimeSpan::FromHours(12);
        noneSeen->Rules.push_back(MakeRule(RuleKeys::EVENT, seen));
    }
    for (auto& feature : features) {
        if (feature.sharesEvening) {
            feature.rule->EligibilityRules.push_back(MakeRule(RuleKeys::AND, noneSeen));
        }
    }
}

// Reads all rules as soon as the files are loaded, so that a misspelt name is reported at once.
static void CheckFeatures(Value& files) {
    std::set<int> ids;
    for (auto& members : files.As<Value::List>()) {
        try {
            const auto feature = ReadFeature(members.As<Value::Map>());
            const bool isNew = ids.insert(feature.rule->FeatureId).second;
            if (!isNew) throw FormatError("another rule has this FeatureId");
            if (feature.sharesEvening && !feature.credits.Empty()) {
                throw FormatError(
                    "one that gives credits can't be OneAnEvening: "
                    "having been seen, it would be refused them");
            }
        } catch (const Exception& failure) {
            throw FormatError(Concat("content/server/features: the rule ", members["FeatureId"].ToText(),
                ": ", failure.Message()));
        }
    }
}

static const Content<Value> featureFiles{"features", CheckFeatures};

// The features are kept until a file is edited. Callers must not change them.
static const std::vector<LiveFeature>& Features() {
    static std::vector<LiveFeature> features;
    static const Value* readFiles = nullptr;
    if (const Value* currentFiles = &*featureFiles; readFiles != currentFiles) {
        features.clear();
        for (auto& members : currentFiles->As<Value::List>()) {
            features.push_back(ReadFeature(members.As<Value::Map>()));
        }
        LimitToOneAnEvening(features);
        readFiles = currentFiles;
    }
    return features;
}

static bool IsFeature(int id) {
    return std::ranges::any_of(
        Features(), [id](const LiveFeature& feature) { return feature.rule->FeatureId == id; });
}

// ---- What players have done ----

static Ref<Response> LogEvents(Call& call) {
    static constexpr size_t MaxEvents = 1000;
    const auto request = call.Body<SaveEventsRequest>();
    for (auto& event : request->Events | std::views::take(MaxEvents)) {
        if (!IsFeature(event->FeatureId)) continue;
        auto stats = PlayerFacts(call.database).DynamicContentStats(call.userId, event->FeatureId);
        stats->Add(*event, std::clamp(event->Amount, 1, 1000), std::min(event->Timestamp, Now()));
        call.database.Run(
            "REPLACE INTO feature_stats VALUES (?, ?, ?)", {call.userId, event->FeatureId, Pack(*stats)});
    }
    return Response::Success();
}

static Ref<Response> SaveEventData(Call& call) {
    const auto request = call.Body<EventDataPushRequest>();
    auto events = EventsOf(call.database, call.userId);
    events.Merge(request->EventOccurrences, request->EventSummaries);
    events.DeleteHoursBefore(Now().AddDays(-Settings::EventDataMaxOccurrenceDays()));
    return Response::Success();
}

template <class Answer>
static Ref<Answer> WithEventsSince(Call& call, DateTime since) {
    auto answer = Make<Answer>();
    answer->EventOccurrences = EventsOf(call.database, call.userId).OccurrencesFrom(since);
    answer->EventSummaries = EventsOf(call.database, call.userId).SummariesAfter(since);
    return answer;
}

static Ref<Response> ListEventData(Call& call) {
    auto since = DateTime::Parse(call.query.Get("lastOccurenceDate")).value_or(DateTime::Min());
    return Response::Success<EventDataResponse>(WithEventsSince<EventDataResponse>(call, since));
}

// ---- The features ----

static Ref<Response> ListTriggers(Call& call) {
    const auto request = call.Body<TriggerRequest>();
    const DateTime lastEdited = featureFiles.LastEdit();
    auto answer = WithEventsSince<TriggerResponse>(call, request->LastEventDataOccurrence);
    answer->LastUpdated = lastEdited;
    answer->ExpiredTriggers = request->FeatureIds;
    answer->UserSegments = PlayerFacts(call.database).SegmentsOf(call.userId);
    for (auto& feature : Features()) {
        const bool isKnown = std::erase(answer->ExpiredTriggers, feature.rule->FeatureId) > 0;
        const bool isForPlayer = feature.deepLinkId.Empty() || feature.deepLinkId == request->DeepLinkId;
        // If the client has the rule already, it needs the rule again only after an edit.
        const bool isNeeded = isKnown ? request->LastUpdated != lastEdited : isForPlayer;
        if (isNeeded) answer->Triggers.push_back(feature.rule);
    }
    for (auto& row :
        call.database.Run("SELECT feature, stats FROM feature_stats WHERE user = ?", {call.userId})) {
        const auto stats = IsFeature(row[0].To<int>()) ? UnpackStored<UserFeatureStatsDto>(row[1]) : nullptr;
        if (stats) answer->UserFeatureStats.push_back(stats);
    }
    return Response::Success<TriggerResponse>(answer);
}

static Ref<Response> FindFeatureByLink(Call& call) {
    for (auto& feature : Features()) {
        if (feature.deepLinkId == call.pathArguments[0]) {
            return Response::Success<LocalTriggerDTO>(feature.rule);
        }
    }
    return Response::Failure(Errors::General::EntityNotFound);
}

static Ref<SerializedDynamicActionsDto> GiveCredits(Call& call, const OrderedMap<Text, int>& credits) {
    CreditInventoryDynamicActionDto action;
    for (Trade trade(call); auto& [key, quantity] : credits) {
        action.Credits.push_back(trade.Give<LineItemAdjustmentDto>(key, quantity));
    }
    auto result = Make<SerializedDynamicActionsDto>();
    result->Data.emplace_back(Make<SerializedDynamicActionResult>())->ActionData = ToJson(action);
    return result;
}

static Ref<Response> RunFeatureActions(Call& call) {
    const DateTime now = Now();
    for (auto& feature : Features()) {
        auto& rule = feature.rule;
        if (call.pathArguments[0] != Concat(rule->FeatureId)) continue;
        auto answer = DeepCopy(rule);
        const bool isDue = rule->HasAction && rule->StartDate.value_or(now) <= now &&
            now <= rule->EndDate.value_or(now) &&
            Service<IRuleEngineService>()->Eval(rule->EligibilityRules, call.userId);
        // If a client asks again, it gets the same answer without credits. It does so if its popup was
        // cancelled, or if the first answer was lost.
        if (isDue) {
            const bool isFirst = !call.database
                                      .Run("INSERT OR IGNORE INTO feature_actions VALUES (?, ?) RETURNING 1",
                                          {call.userId, rule->FeatureId})
                                      .empty();
            answer->ActionResults = GiveCredits(call, isFirst ? feature.credits : OrderedMap<Text, int>());
        }
        return Response::Success<LocalTriggerDTO>(answer);
    }
    return Response::Failure(Errors::General::EntityNotFound);
}

Routes LiveOpsRoutes() {
    return {
        {Api::ListTriggers, ListTriggers},
        {Api::ListTriggersOfConverted, ListTriggers},
        {Api::FindTriggerByLink, FindFeatureByLink},
        {Api::RunTriggerActions, RunFeatureActions},
        {Api::LogTriggerEvents, LogEvents},
        {Api::SaveEventData, SaveEventData},
        {Api::ListEventData, ListEventData},
    };
}

}
