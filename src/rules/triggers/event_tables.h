// One player's counted events in a database: on his device, and the server's copy.
#pragma once
#include "platform/foundation/sqlite_file.h"
#include "rules/triggers/api/records/rules.h"

namespace Harbix {

class EventTables {
public:
    using Occurrences = std::vector<Ref<EventOccurrenceDto>>;
    using Summaries = std::vector<Ref<EventSummaryDto>>;

    static void Create(SqliteFile& database);  // unless they are there

    // Where many players share the tables, `owner` stands before each name.
    explicit EventTables(SqliteFile& database, Text owner = "")
        : _database(database), _owner(std::move(owner)) {}

    void Add(const Text& name, DateTime now, const Text& value, bool addUp);
    // the larger count and the later value stay
    void Merge(const Occurrences& occurrences, const Summaries& summaries);
    void ForgetHoursBefore(DateTime hour);

    int Count(const Text& name, DateTime start, DateTime end) const;
    Ref<EventSummaryDto> Summary(const Text& name) const;
    Occurrences OccurrencesFrom(DateTime hour) const;  // the latest last
    Summaries SummariesAfter(DateTime time) const;     // likewise

private:
    Ref<EventSummaryDto> SummaryOf(const SqliteFile::Row& row) const;

    SqliteFile& _database;
    const Text _owner;
};

}
