// How often something may be shown: so many times in all, in one run of the program, or within a span of time.
//
//   Frequency rule{{{.Impressions = 3, .Unit = FrequencyUnit::HOUR, .Period = 1}, {.Impressions = 10, .Unit = FrequencyUnit::SESSION}}};
//   if (rule.CanDisplay(now)) { Show(); rule.AddImpression(now); }
//
// A span begins with the first impression, or the first question about the next one, after the last span has ended.
#pragma once
#include "base/record.h"
#include "platform/foundation/api/layers.h"

namespace Corvane {

enum class FrequencyUnit : int32_t {
    TOTAL = 0,
    SESSION = 1,
    SECOND = 2,
    MINUTE = 3,
    HOUR = 4,
    DAY = 5,
    WEEK = 6,
    MONTH = 7
};
ENUM_NAMES(FrequencyUnit, TOTAL, SESSION, SECOND, MINUTE, HOUR, DAY, WEEK, MONTH)
enum class FrequencyOperator : int32_t { AND = 0, OR = 1 };
ENUM_NAMES(FrequencyOperator, AND, OR)

struct FrequencyOption : Record {
    int Impressions = 0;
    FrequencyUnit Unit = FrequencyUnit::TOTAL;
    int Period = 0;  // how many units long; of no use for TOTAL and SESSION

    FrequencyOption() = default;
    FrequencyOption(int impressions, FrequencyUnit unit, int period = 0)
        : Impressions(impressions), Unit(unit), Period(period) {}
    bool IsSpan() const { return Unit >= FrequencyUnit::SECOND && Unit <= FrequencyUnit::MONTH; }
    DateTime EndOf(DateTime start) const;  // of a span that begins then
    friend bool operator==(const FrequencyOption& a, const FrequencyOption& b) {
        return a.Impressions == b.Impressions && a.Unit == b.Unit && a.Period == b.Period;
    }

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// The span under way of one option.
struct FrequencyWindow : Record {
    int64_t startJson = 0, endJson = 0;  // seconds since 1970; 0: none
    int totalImpressions = 0;
    Ref<FrequencyOption> frequencyOption;

    // its end included
    bool IsActive(DateTime now) const {
        return endJson != 0 && now >= DateTime::FromUnixSeconds(double(startJson)) && now <= End();
    }
    DateTime End() const { return _end ? *_end : DateTime::FromUnixSeconds(double(endJson)); }
    void MoveOn(DateTime now);  // to the next one, if this has ended

    static const RecordType record;
    const RecordType& recordType() const override { return record; }

private:
    std::optional<DateTime> _end;  // to the tick, until it is stored
};

// What was shown so far; kept between runs as JSON.
struct FrequencyState : Record {
    int totalImpressions = 0;
    int sessionImpressions = 0;  // not kept: a state that is read back begins a session
    std::vector<Ref<FrequencyWindow>> windows;  // one for each option that is a span

    FrequencyWindow* WindowOf(const FrequencyOption& option) const;
    // its counts, and its windows for the options that there still are
    void Merge(const FrequencyState& kept);

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct NextOpportunity {
    enum Kind : uint8_t { UNKNOWN, NEVER, NEXT_SESSION, DATE_TIME } Type = UNKNOWN;
    DateTime NextTime = {};  // for DATE_TIME: from then on
};

class Frequency {
public:
    Frequency() = default;
    explicit Frequency(
        std::vector<FrequencyOption> options, FrequencyOperator joint = FrequencyOperator::AND);

    void AddImpression(DateTime now);
    bool CanDisplay(DateTime now) const;
    Corvane::NextOpportunity NextOpportunity(DateTime now);  // UNKNOWN without options

    FrequencyState Stats;

private:
    bool Allows(const FrequencyOption& option, DateTime now) const;

    std::vector<FrequencyOption> _options;
    FrequencyOperator _operator = FrequencyOperator::AND;  // whether all have to allow it, or one
};

}
