/*
 * Reads, writes and clears a feature's counts and last dates in the local SQLite database.
 * Impressions, conversions and closes have a table each, with one row per feature; actions have
 * one row per feature and action. Load, Save and Clear share StatTables and catch their own
 * failures, after which Load returns what it has read so far.
 */
#include "metagame/liveops/feature_stats_repository.h"

#include "framework/shell/user_local_database.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/foundation/log.h"

namespace Lexaro::UserFeatureStatsRepository {

using Stats = UserFeatureStatsDto;
using Clearing = ClearUserFeatureStatsCacheEvent;

// Links a table's name to the members that belong to it, so that the functions below can loop over
// the tables. Save relies on the column order FeatureId, Count, LastSeen.
struct Table {
    const char* name;
    int Stats::* count;
    std::optional<DateTime> Stats::* lastSeen;
    bool Clearing::* isClearRequested;
};
static constexpr Table StatTables[] = {
    {"Impressions", &Stats::Impressions, &Stats::LastImpressionTimestamp, &Clearing::Impressions},
    {"Conversions", &Stats::Conversions, &Stats::LastConversionTimestamp, &Clearing::Conversions},
    {"Closes", &Stats::Closes, &Stats::LastCloseTimestamp, &Clearing::Closes},
};

static SqliteFile& Database() {
    return Service<UserLocalDatabase>()->Connection();
}
static DateTime DateOf(const SqliteFile::Cell& ticks) {
    return DateTime(ticks.To<int64_t>(), DateTimeKind::Utc);
}

Ref<Stats> Load(int featureId) {
    auto stats = Make<Stats>();
    stats->FeatureId = featureId;
    try {
        for (auto& table : StatTables) {
            // A table name can't be a bound parameter in SQL, so it is joined in from the
            // constants above; the id is bound. Without a row, the count and the date keep their
            // defaults.
            for (auto& row : Database().Run(
                     Concat("SELECT Count, LastSeen FROM ", table.name, " WHERE FeatureId = ?").c_str(),
                     {featureId})) {
                *stats.*table.count = row[0].To<int>();
                *stats.*table.lastSeen = DateOf(row[1]);
            }
        }
        for (auto& row : Database().Run(
                 "SELECT ActionId, Count, LastSeen FROM Actions WHERE FeatureId = ?", {featureId})) {
            stats->ActionCount.Set(row[0].To<int>(), row[1].To<int>());
            stats->ActionLastTimestamp.Set(row[0].To<int>(), DateOf(row[2]));
        }
    } catch (const std::exception& failure) {
        Log::Error(failure, {{"feature_id", featureId}});
    }
    return stats;
}

void Save(const Stats& stats) try {
    // The tables change together: if a statement throws, Commit isn't reached and the rows stay as
    // they were.
    SqliteFile::Transaction change(Database());
    for (auto& table : StatTables) {
        // Without a date nothing is written, so a feature with impressions but no closes gets no
        // row in Closes.
        if (auto lastSeen = stats.*table.lastSeen) {
            Database().Run(Concat("REPLACE INTO ", table.name, " VALUES (?, ?, ?)").c_str(),
                {stats.FeatureId, stats.*table.count, lastSeen->Ticks()});
        }
    }
    for (auto& [component, count] : stats.ActionCount) {
        // The values follow the table's column order, in which the action's id comes last.
        Database().Run("REPLACE INTO Actions VALUES (?, ?, ?, ?)",
            {stats.FeatureId, count, stats.ActionLastTimestamp.Get(component).Ticks(), component});
    }
    change.Commit();
} catch (const std::exception& failure) {
    Log::Error("Failed to replace local database EventStats row",
        {{"feature_id", stats.FeatureId}, {"error_message", failure.what()}});
}

// For a single feature, the rows stay, with the count 0 and the current time. So if the feature has to pause
// after it was seen, the pause begins now.
void Clear(const Clearing& event) try {
    auto clearTable = [&](const char* table) {
        if (event.ClearedAll()) {
            Database().Run(Concat("DELETE FROM ", table).c_str());
        } else {
            // UPDATE creates no rows, so a feature that was never stored still has none
            // afterwards.
            Database().Run(
                Concat("UPDATE ", table, " SET Count = 0, LastSeen = ? WHERE FeatureId = ?").c_str(),
                {Clock::Instance()->ServerTime().Ticks(), event.FeatureID});
        }
    };
    if (event.Actions) clearTable("Actions");
    for (auto& table : StatTables) {
        if (event.*table.isClearRequested) clearTable(table.name);
    }
} catch (const std::exception& failure) {
    Log::Error("Failed to delete local database EventStats row",
        {{"feature_id", event.FeatureID}, {"error_message", failure.what()}});
}

}
