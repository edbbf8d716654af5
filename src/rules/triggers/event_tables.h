// Counts a player's events in a database. The device has such tables, and the server keeps a copy of them.
#pragma once
#include "platform/foundation/sqlite_file.h"
#include "rules/triggers/api/records/rules.h"

namespace Harbix {

class EventTables {
public:
    using Occurrences = std::vector<Ref<EventOccurrenceDto>>;
    using Summaries = std::vector<Ref<EventSummaryDto>>;

    static void CreateTables(SqliteFile& database);  // does nothing if the tables exist

    // If many players share the tables, `owner` is put in front of each event's name to keep them apart.
    explicit EventTables(SqliteFile& database, Text owner = "")
        : _database(database), _owner(std::move(owner)) {}

    // Counts one occurrence of an event. The summary keeps the latest `value`. With `addUp`, a number is
    // added to the number that the summary already has.
    void AddOccurrence(const Text& name, DateTime now, const Text& value, bool addUp);
    // Adds the data of another copy. Where both differ, the larger count and the later value are kept.
    void Merge(const Occurrences& occurrences, const Summaries& summaries);
    void DeleteHoursBefore(DateTime hour);

    int CountOccurrences(const Text& name, DateTime start, DateTime end) const;
    Ref<EventSummaryDto> FindSummary(const Text& name) const;
    Occurrences OccurrencesFrom(DateTime hour) const;  // in the order of their hours
    Summaries SummariesAfter(DateTime time) const;     // in the order of their last occurrences

private:
    Ref<EventSummaryDto> ReadSummary(const SqliteFile::Row& row) const;

    SqliteFile& _database;
    const Text _owner;
};

}
