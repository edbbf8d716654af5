// Limits how often something may be shown: in total, in one run of the program, or within a span of time.
//
//   Frequency rule({{3, FrequencyUnit::HOUR, 1}, {10, FrequencyUnit::SESSION}});
//   if (rule.CanDisplay(now)) { Show(); rule.AddImpression(now); }
//
// When a span has ended, the next call of AddImpression() or NextOpportunity() begins a new one.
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
    int Period = 0;  // the length of the span in units; unused for TOTAL and SESSION

    FrequencyOption() = default;
    FrequencyOption(int impressions, FrequencyUnit unit, int period = 0)
        : Impressions(impressions), Unit(unit), Period(period) {}
    bool IsSpan() const { return Unit >= FrequencyUnit::SECOND && Unit <= FrequencyUnit::MONTH; }
    DateTime EndOfSpan(DateTime start) const;  // the end of a span that begins at `start`
    friend bool operator==(const FrequencyOption& a, const FrequencyOption& b) {
        return a.Impressions == b.Impressions && a.Unit == b.Unit && a.Period == b.Period;
    }

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// The current span of one option.
struct FrequencyWindow : Record {
    int64_t startJson = 0, endJson = 0;  // seconds since 1970; 0 if no span has begun
    int totalImpressions = 0;
    Ref<FrequencyOption> frequencyOption;

    // The end itself is still a part of the span.
    bool IsActive(DateTime now) const {
        return endJson != 0 && now >= DateTime::FromUnixSeconds(double(startJson)) && now <= End();
    }
    DateTime End() const { return _end ? *_end : DateTime::FromUnixSeconds(double(endJson)); }
    void RenewIfOver(DateTime now);  // begins a new span if this one has ended

    static const RecordType record;
    const RecordType& recordType() const override { return record; }

private:
    std::optional<DateTime> _end;  // more exact than endJson, but not stored
};

// What has been shown so far. This is stored as JSON between two runs.
struct FrequencyState : Record {
    int totalImpressions = 0;
    int sessionImpressions = 0;  // not stored: each run begins at 0
    std::vector<Ref<FrequencyWindow>> windows;  // one for each option that is a span

    FrequencyWindow* WindowOf(const FrequencyOption& option) const;
    // Takes over all counts from `savedState`, and those of its windows whose options still exist.
    void Merge(const FrequencyState& savedState);

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct NextOpportunity {
    enum Kind : uint8_t { UNKNOWN, NEVER, NEXT_SESSION, DATE_TIME } Type = UNKNOWN;
    DateTime NextTime = {};  // for DATE_TIME: the earliest time
};

class Frequency {
public:
    Frequency() = default;
    explicit Frequency(
        std::vector<FrequencyOption> options, FrequencyOperator combination = FrequencyOperator::AND);

    void AddImpression(DateTime now);
    bool CanDisplay(DateTime now) const;
    Corvane::NextOpportunity NextOpportunity(DateTime now);  // UNKNOWN without options

    FrequencyState Stats;

private:
    bool Allows(const FrequencyOption& option, DateTime now) const;

    std::vector<FrequencyOption> _options;
    FrequencyOperator _operator = FrequencyOperator::AND;  // whether all options must allow it, or only one
};

}
