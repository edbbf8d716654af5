/*
 * Decides which quests need activation, when their current run began and how runs and milestone
 * steps are written as keys. QuestRunKey::Of formats the run's start down to the second, ToText
 * joins the parts with '@', and Parse splits them again. StepsOf numbers the steps of a milestone,
 * and GetMilestoneKeyAndIteratorFromIteratorKey splits such a key.
 */
#include "spare/quest_rules.h"

#include "base/numbers.h"
#include "base/strings.h"
#include "platform/foundation/api/records/prerequisites.h"
#include "platform/foundation/date_periods.h"

namespace Kindrel {

bool IsTrackedActively(const Objective& objective) {
    return dynamic_cast<const ActiveCommodityObjective*>(&objective) ||
        dynamic_cast<const ActiveAnyMatchingObjective*>(&objective);
}

bool RequiresActivation(const QuestDto& quest) {
    // All three are needed: without a period, a repeatable quest with an enable date can still
    // require activation.
    const bool isRecurring = quest.Repeatable && quest.EnableDate && quest.RecurrencePeriod;
    if (isRecurring || quest.IsAssignable) return false;
    auto isActive = [](auto& objective) { return IsTrackedActively(*objective); };
    auto isVolatile = [](auto& trigger) { return trigger->StateType() == PrerequisiteStateType::Volatile; };
    return std::ranges::any_of(quest.Objectives, isActive) || std::ranges::any_of(quest.Triggers, isVolatile);
}

std::optional<DateTime> GetRecurrenceDate(const QuestDto& quest, DateTime now) {
    if (!quest.Repeatable || !quest.EnableDate) return std::nullopt;
    // Without a period, the run is multiplied by 0 below, which gives the enable date.
    const auto period = quest.RecurrencePeriod.value_or(TimeSpan());
    // Before the first run, GetInterval returns −1.
    const auto run = std::max<int64_t>(GetInterval(now, *quest.EnableDate, period), 0);
    // For a daily quest enabled on June 1 at midnight, 30 hours later is run 1, which began on
    // June 2.
    return *quest.EnableDate + TimeSpan(run * period.Ticks());
}

QuestRunKey QuestRunKey::Of(const Text& quest, DateTime start, const Text& milestone) {
    return {quest, milestone, start.Format("yyyyMMddHHmmss")};
}

std::optional<QuestRunKey> QuestRunKey::Parse(const Text& key) {
    const auto text = key.View();
    const size_t first = text.find('@');
    const size_t last = text.rfind('@');
    if (first == text.npos) return std::nullopt;
    // With a single '@', `first` and `last` are equal and Milestone stays empty. Otherwise it gets
    // the text between them.
    return QuestRunKey{text.substr(0, first),
        first < last ? Text(text.substr(first + 1, last - first - 1)) : Text(), text.substr(last + 1)};
}

Text QuestRunKey::ToText() const {
    return Milestone.Empty() ? Concat(Quest, '@', Run) : Concat(Quest, '@', Milestone, '@', Run);
}

std::vector<std::pair<Text, int>> StepsOf(const QuestMilestone& milestone) {
    // Without a higher maximum there is one step, and its key has no number.
    if (milestone.RequiredValueMax <= milestone.RequiredValue) {
        return {{milestone.Id, milestone.RequiredValue}};
    }
    std::vector<std::pair<Text, int>> steps;
    for (int value = milestone.RequiredValue; value <= milestone.RequiredValueMax; ++value) {
        steps.emplace_back(Concat(milestone.Id, '.', value - milestone.RequiredValue), value);
    }
    return steps;
}

std::pair<Text, int> GetMilestoneKeyAndIteratorFromIteratorKey(const Text& key) {
    const size_t dot = key.View().find('.');
    // A leading dot leaves no id in front, so ".5" is returned whole, with −1.
    if (dot == 0 || dot == std::string_view::npos) return {key, -1};
    const auto step = ParseNumber<int>(key.View().substr(dot + 1));
    if (!step) throw FormatError(Concat("No step of a milestone: ", key));
    return {key.View().substr(0, dot), *step};
}

}
