// Events that come round for ever, so that one runs on any date. A mode's file in content/server names its calendar and
// lists its events, which take turns:
//
//   {"Calendar": {"Hours": 72}, "Events": [{…}, {…}]}
//
//   const Round round = file->Calendar->Current();   // round.Number makes the ids under which players' progress is kept
//   auto& event = round.Of(file->Events);
#pragma once
#include "base/date_time.h"
#include "base/record.h"
#include "platform/foundation/api/layers.h"

namespace Lexaro::Server {

DateTime Now();  // by the server's clock

struct Round {
    int Number = 0;  // never the same again; the next has one more
    DateTime Start, End;  // UTC

    bool IsOver() const;  // by the server's clock

    template <class T>
    const T& Of(const std::vector<T>& events) const {
        if (events.empty()) throw InvalidOperation("A calendar needs at least one event");
        return events[size_t(Number) % events.size()];
    }
};

struct Calendar : Record {
    int Hours = 7 * 24;  // from one start to the next
    int ShiftHours = 0;  // without it days begin at midnight, and weeks on Monday
    int BreakHours = 0;  // a round ends so long before the next begins

    Round Numbered(int number) const;
    Round At(DateTime time) const;  // the last that has begun by then
    Round Current() const;
    Round Next() const { return Numbered(Current().Number + 1); }

    // For numbers out of the database. One beyond the current round comes from a clock that was ahead or from other Hours: it
    // is of the past, and has the dates of the round before this one.
    Round Kept(int number) const;
    bool IsPast(int number) const { return Kept(number).IsOver(); }

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

template <class T>
void TryTurns(const std::vector<T>& events) {
    if (events.empty()) throw FormatError("its calendar has no events");
}

// For what has a calendar, when its file is read: without hours no request could tell which round runs.
template <class Owner>
void TryCalendar(Owner& owner) {
    if (!owner.Calendar || owner.Calendar->Hours <= std::max(owner.Calendar->BreakHours, 0)) {
        throw FormatError("a round of its calendar has no hours");
    }
    if constexpr (requires { owner.Events; }) TryTurns(owner.Events);
}

}
