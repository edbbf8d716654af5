/*
 * Counts events in two tables: one row per hour for counts over a period, and one row per event
 * for its first, last and total occurrences. Writes put the owner before the name, and reads cut
 * it off again, so the records that leave here can be merged under another owner. CreateTables
 * must have run first, and the upserts rely on the primary keys that it sets.
 */
#include "rules/triggers/event_tables.h"

namespace Harbix {

// The tables hold bare ticks, so the kind is set here. Dates read back are UTC.
static DateTime ReadDate(const SqliteFile::Cell& ticks) {
    return DateTime(ticks.To<int64_t>(), DateTimeKind::Utc);
}

void EventTables::CreateTables(SqliteFile& database) {
    database.Run(
        "CREATE TABLE IF NOT EXISTS EventOccurrences (EventName TEXT, DateHour INTEGER, Occurrences INTEGER, PRIMARY KEY (EventName, DateHour))");
    database.Run(
        "CREATE TABLE IF NOT EXISTS EventSummaries (EventName TEXT PRIMARY KEY, FirstOccurrence INTEGER, LastOccurrence INTEGER, LastValue TEXT, TotalOccurrences INTEGER)");
}

void EventTables::AddOccurrence(const Text& name, DateTime now, const Text& value, bool addUp) {
    auto summary = FindSummary(name);
    // The first occurrence has no summary and keeps its value as it is. With addUp, "499", "299"
    // and "2" lead to "499", "798" and "800". An old value that isn't a number counts as 0.
    auto number = ParseNumber<int>(value);
    const bool isSum = addUp && number && summary;
    Text newValue =
        isSum ? Text(Concat(*number + ParseNumber<int64_t>(summary->LastValue).value_or(0))) : value.Or("");
    _database.Run(
        "INSERT INTO EventSummaries VALUES (?1, ?2, ?2, ?3, 1) "
        "ON CONFLICT DO UPDATE SET LastOccurrence = ?2, LastValue = ?3, TotalOccurrences = TotalOccurrences + 1",
        {_owner + name, now.Ticks(), newValue});
    _database.Run(
        "INSERT INTO EventOccurrences VALUES (?, ?, 1) ON CONFLICT DO UPDATE SET Occurrences = Occurrences + 1",
        {_owner + name, now.Ticks() - now.Ticks() % TimeSpan::PerHour});
}

void EventTables::Merge(const Occurrences& occurrences, const Summaries& summaries) {
    // One transaction covers both lists, so hours and summaries change together.
    SqliteFile::Transaction change(_database);
    for (auto& hour : occurrences) {
        _database.Run(
            "INSERT INTO EventOccurrences VALUES (?1, ?2, ?3) ON CONFLICT DO UPDATE SET Occurrences = max(Occurrences, ?3)",
            {_owner + hour->EventName, hour->DateHour.Ticks(), hour->Occurrences});
    }
    for (auto& summary : summaries) {
        // The right-hand sides see the row as it was, so iif compares with the old LastOccurrence
        // even though that is also set here. On a tie, the existing value stays. Since max is used
        // instead of a sum, merging the same data twice changes nothing.
        _database.Run(
            "INSERT INTO EventSummaries VALUES (?1, ?2, ?3, ?4, ?5) ON CONFLICT DO UPDATE SET "
            "FirstOccurrence = min(FirstOccurrence, ?2), LastOccurrence = max(LastOccurrence, ?3), "
            "LastValue = iif(?3 > LastOccurrence, ?4, LastValue), TotalOccurrences = max(TotalOccurrences, ?5)",
            {_owner + summary->EventName, summary->FirstOccurrence.Ticks(), summary->LastOccurrence.Ticks(),
                summary->LastValue, summary->TotalOccurrences});
    }
    change.Commit();
}

void EventTables::DeleteHoursBefore(DateTime hour) {
    // The range from the owner to the owner plus the highest code point covers the names with this
    // prefix. "11:paid" sorts before "1:", so owner "1:" doesn't touch it.
    _database.Run(
        "DELETE FROM EventOccurrences WHERE EventName BETWEEN ?1 AND ?1 || char(0x10FFFF) AND DateHour < ?2",
        {_owner, hour.Ticks()});
}

int EventTables::CountOccurrences(const Text& name, DateTime start, DateTime end) const {
    // Both ends are included and compared with the starts of hours: from 03:10, the hour of 03:00
    // is left out. sum gives NULL for no rows, hence ifnull.
    return _database
        .Run(
            "SELECT ifnull(sum(Occurrences), 0) FROM EventOccurrences WHERE EventName = ? AND DateHour BETWEEN ? AND ?",
            {_owner + name, start.Ticks(), end.Ticks()})[0][0]
        .To<int>();
}

Ref<EventSummaryDto> EventTables::ReadSummary(const SqliteFile::Row& row) const {
    // The indexes follow the column order in CreateTables, because the queries select *.
    auto summary = Make<EventSummaryDto>();
    summary->EventName = row[0].ToText().View().substr(_owner.Size());
    summary->FirstOccurrence = ReadDate(row[1]);
    summary->LastOccurrence = ReadDate(row[2]);
    summary->LastValue = row[3].ToText();
    summary->TotalOccurrences = row[4].To<int>();
    return summary;
}

Ref<EventSummaryDto> EventTables::FindSummary(const Text& name) const {
    auto rows = _database.Run("SELECT * FROM EventSummaries WHERE EventName = ?", {_owner + name});
    return rows.empty() ? nullptr : ReadSummary(rows[0]);
}

EventTables::Occurrences EventTables::OccurrencesFrom(DateTime hour) const {
    Occurrences occurrences;
    for (auto& row :
        _database.Run(
            "SELECT * FROM EventOccurrences WHERE EventName BETWEEN ?1 AND ?1 || char(0x10FFFF) AND DateHour >= ?2 ORDER BY DateHour",
            {_owner, hour.Ticks()})) {
        auto& occurrence = occurrences.emplace_back(Make<EventOccurrenceDto>());
        occurrence->EventName = row[0].ToText().View().substr(_owner.Size());
        occurrence->DateHour = ReadDate(row[1]);
        occurrence->Occurrences = row[2].To<int>();
    }
    return occurrences;
}

// The bound is exclusive, so a caller who passes the last time it has seen doesn't get that
// summary again.
EventTables::Summaries EventTables::SummariesAfter(DateTime time) const {
    Summaries summaries;
    for (auto& row :
        _database.Run(
            "SELECT * FROM EventSummaries WHERE EventName BETWEEN ?1 AND ?1 || char(0x10FFFF) AND LastOccurrence > ?2 ORDER BY LastOccurrence",
            {_owner, time.Ticks()})) {
        summaries.push_back(ReadSummary(row));
    }
    return summaries;
}

}
