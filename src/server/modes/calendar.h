// A calendar repeats events forever, so that there is one on any date. A mode's file in content/server has a
// calendar and lists the events, which take turns:
//
//   {"Calendar": {"Hours": 72}, "Events": [{…}, {…}]}
//
//   const Round round = file->Calendar->Current();   // players' progress is saved by round.Number
//   auto& event = round.PickFrom(file->Events);
//
// TakeTurns lets the current event go on if the list is edited.
#pragma once
#include "base/date_time.h"
#include "base/record.h"
#include "platform/foundation/api/layers.h"
#include "platform/foundation/clock.h"

namespace Lexaro::Server {

struct Round {
    int Number = 0;  // unique; the next round has the next number
    DateTime Start, End;  // UTC
    int TurnShift = 0;  // that of its calendar

    bool IsOver() const;  // by the server's clock

    template <class T>
    const T& PickFrom(const std::vector<T>& events) const {
        if (events.empty()) throw InvalidOperation("A calendar needs at least one event");
        return events[size_t(Number + TurnShift) % events.size()];
    }
};

struct Calendar : Record {
    int Hours = 7 * 24;  // from one start to the next
    int ShiftHours = 0;  // with 0, rounds begin at midnight in UTC, and weeks on Monday
    int BreakHours = 0;  // between the end of a round and the next start
    int TurnShift = 0;  // by how many rounds each event is earlier. It isn't in the file: TakeTurns sets it

    Round RoundNumbered(int number) const;
    Round RoundAt(DateTime time) const;  // the last round that has begun by then
    Round Current() const;
    Round Next() const { return RoundNumbered(Current().Number + 1); }

    // The round for a number from the database. If the number is higher than the current one, a clock was
    // ahead or the calendar was edited. Such a round is over, and gets the dates of the previous round.
    Round StoredRound(int number) const;
    bool IsPast(int number) const { return StoredRound(number).IsOver(); }

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Sets the TurnShift of a calendar whose file was just read. If the list or its calendar has been edited, the
// event that was current until now stays current. If that event is gone, the next one begins.
//   list: the name under which the server remembers the events
//   names: what distinguishes each event from the others
void TakeTurns(const Text& list, Calendar& calendar, const std::vector<Text>& names);

template <class T, class NameOf>
void TakeTurns(
    const Text& list, Calendar& calendar, const std::vector<Ref<T>>& events, const NameOf& nameOf) {
    std::vector<Text> names;
    for (auto& event : events) names.push_back(std::invoke(nameOf, *event));
    TakeTurns(list, calendar, names);
}

// From now on, TakeTurns keeps in this file what it has to remember. Without a file, it does nothing.
// `hasPlayers` says whether anybody has played on this server yet.
void RememberTurnsIn(const std::filesystem::path& file, bool hasPlayers = false);

// Throws FormatError if a file has no events.
template <class T>
void CheckEvents(const std::vector<T>& events) {
    if (events.empty()) throw FormatError("its Calendar needs at least one event");
}

// Checks the calendar of a file when it is read. Without hours, no request could find the current round.
template <class Owner>
void CheckCalendar(Owner& owner) {
    if (!owner.Calendar || owner.Calendar->Hours <= std::max(owner.Calendar->BreakHours, 0)) {
        throw FormatError("its Calendar needs Hours, and more of them than BreakHours");
    }
    if constexpr (requires { owner.Events; }) CheckEvents(owner.Events);
}

}
