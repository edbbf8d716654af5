/*
 * Counts impressions and decides from them whether another is allowed, and when the next one may
 * follow. AddImpression raises the total, the session count and the count of every window, and
 * Allows compares these with the limit of one option. CanDisplay and NextOpportunity combine the
 * options by the operator. The windows live in Stats and are matched to options by value, so that
 * saved counts can be merged after the options have changed.
 */
#include "sdk/ads/frequency.h"

namespace Corvane {

using enum FrequencyUnit;

RECORD(FrequencyOption, Impressions = 1, Unit = 2, Period = 3);
RECORD(FrequencyWindow, startJson = 1, endJson = 2, totalImpressions = 3, frequencyOption = 4);
RECORD(FrequencyState, totalImpressions = 1, windows = 2);

// ---- Spans ----

DateTime FrequencyOption::EndOfSpan(DateTime start) const {
    switch (Unit) {
        case SECOND: return start + TimeSpan(Period * TimeSpan::PerSecond);
        case MINUTE: return start + TimeSpan(Period * TimeSpan::PerMinute);
        case HOUR: return start + TimeSpan(Period * TimeSpan::PerHour);
        case DAY: return start + TimeSpan(Period * TimeSpan::PerDay);
        case WEEK: return start + TimeSpan(Period * 7 * TimeSpan::PerDay);
        case MONTH: return start.AddMonths(Period);
        default: throw InvalidArgument(Concat("Not supported FrequencyUnit: ", EnumName(Unit)));
    }
}

void FrequencyWindow::RenewIfOver(DateTime now) {
    // A time before the start also counts as not active, so a clock that was set back begins a new
    // span.
    if (IsActive(now)) return;
    // The new span starts now, not where the old one ended: an hour that ended at 11:00 and is
    // renewed at 11:05 lasts until 12:05.
    _end = frequencyOption->EndOfSpan(now);
    startJson = int64_t(now.UnixSeconds());
    endJson = int64_t(_end->UnixSeconds());
    totalImpressions = 0;
}

FrequencyWindow* FrequencyState::WindowOf(const FrequencyOption& option) const {
    auto found =
        std::ranges::find_if(windows, [&](auto& window) { return *window->frequencyOption == option; });
    return found == windows.end() ? nullptr : found->Get();
}

void FrequencyState::Merge(const FrequencyState& savedState) {
    for (auto& savedWindow : savedState.windows) {
        auto ownWindow = std::ranges::find_if(
            windows, [&](auto& window) { return *window->frequencyOption == *savedWindow->frequencyOption; });
        if (ownWindow != windows.end()) *ownWindow = savedWindow;
    }
    totalImpressions = savedState.totalImpressions;
    // A state read from JSON brings 0 here, because its RECORD leaves the session count out.
    sessionImpressions = savedState.sessionImpressions;
}

// ---- The rule ----

Frequency::Frequency(std::vector<FrequencyOption> options, FrequencyOperator combination)
    : _options(std::move(options)), _operator(combination) {
    for (auto& option : _options) {
        if (!option.IsSpan()) continue;
        auto window = Make<FrequencyWindow>();
        window->frequencyOption = Make<FrequencyOption>(option);
        Stats.windows.push_back(window);
    }
}

void Frequency::AddImpression(DateTime now) {
    ++Stats.totalImpressions;
    ++Stats.sessionImpressions;
    for (auto& window : Stats.windows) {
        window->RenewIfOver(now);
        ++window->totalImpressions;
    }
}

bool Frequency::Allows(const FrequencyOption& option, DateTime now) const {
    if (option.Unit == TOTAL) return Stats.totalImpressions < option.Impressions;
    if (option.Unit == SESSION) return Stats.sessionImpressions < option.Impressions;
    // An ended window keeps its old count until it is renewed, so the count only matters while the
    // window is active.
    auto* window = Stats.WindowOf(option);
    return option.Impressions > 0 &&
        (!window || !window->IsActive(now) || window->totalImpressions < option.Impressions);
}

bool Frequency::CanDisplay(DateTime now) const {
    auto allows = [&](auto& option) { return Allows(option, now); };
    // Without options, AND allows and OR doesn't: all_of is true for an empty list, any_of is
    // false.
    return _operator == FrequencyOperator::AND ? std::ranges::all_of(_options, allows)
                                               : std::ranges::any_of(_options, allows);
}

// With AND, the option with the longest wait decides, with OR the one with the shortest.
NextOpportunity Frequency::NextOpportunity(DateTime now) {
    auto opportunityOf = [&](const FrequencyOption& option) -> Corvane::NextOpportunity {
        using Next = Corvane::NextOpportunity;
        bool allows = Allows(option, now);
        auto* window = Stats.WindowOf(option);
        if (window) window->RenewIfOver(now);
        if (allows) return {Next::DATE_TIME, now};
        if (option.Unit == SESSION) return {Next::NEXT_SESSION};
        if (option.Unit == TOTAL || option.Impressions <= 0 || !window) return {Next::NEVER};
        return {Next::DATE_TIME, window->End()};
    };
    // A longer wait gives a greater pair.
    auto waitOf = [](const Corvane::NextOpportunity& next) {
        // Pairs compare by rank first: a DATE_TIME is shorter than NEXT_SESSION, which is shorter
        // than NEVER. The time only decides between two of the same rank.
        int rank = 2;
        if (next.Type == next.DATE_TIME) rank = 0;
        if (next.Type == next.NEXT_SESSION) rank = 1;
        return std::pair(rank, next.NextTime);
    };
    Corvane::NextOpportunity decided;
    for (auto& option : _options) {
        auto next = opportunityOf(option);
        bool isLonger = waitOf(next) > waitOf(decided);
        // The first option is taken as it is, since UNKNOWN would rank like NEVER. After that,
        // waits until 10:45 and 11:00 give 11:00 with AND and 10:45 with OR.
        if (decided.Type == decided.UNKNOWN || isLonger == (_operator == FrequencyOperator::AND)) {
            decided = next;
        }
    }
    return decided;
}

}
