#include "framework/shell/user_local_database.h"

#include "engine/device.h"
#include "metagame/api/records/settings.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/common_service_factory.h"
#include "platform/services/api/account_service.h"
#include "platform/services/disk_based_cache.h"
#include "rules/triggers/event_tables.h"

namespace Lexaro {

static constexpr const char* TableDefinitions[] = {
    "CREATE TABLE IF NOT EXISTS EventServerDates (Id INTEGER PRIMARY KEY, LastOccurrenceDate INTEGER, LastSummaryDate INTEGER)",
    "CREATE TABLE IF NOT EXISTS Impressions (FeatureId INTEGER PRIMARY KEY, Count INTEGER, LastSeen INTEGER)",
    "CREATE TABLE IF NOT EXISTS Conversions (FeatureId INTEGER PRIMARY KEY, Count INTEGER, LastSeen INTEGER)",
    "CREATE TABLE IF NOT EXISTS Closes (FeatureId INTEGER PRIMARY KEY, Count INTEGER, LastSeen INTEGER)",
    "CREATE TABLE IF NOT EXISTS Actions (FeatureId INTEGER, Count INTEGER, LastSeen INTEGER, ActionId INTEGER, PRIMARY KEY (FeatureId, ActionId))",
};

static SqliteFile OpenDatabase(const std::filesystem::path& path) {
    // To share the file with other programs, SQLite would map another one into memory. On btrfs, writing to
    // that memory ends the program if there is no room left.
    SqliteFile file(path, SqliteFile::Users::ThisProgram);
    if (file.Run("PRAGMA quick_check(1)")[0][0].As<Text>() != "ok") {
        throw IoError(path.string() + " is damaged");
    }
    for (auto* statement : TableDefinitions) file.Run(statement);
    EventTables::CreateTables(file);
    return file;
}

// Opens the file. This must not fail, because the game can be played without
// these statistics. A damaged file is renamed and replaced. If no file can be
// written, the database is kept in memory until the program ends.
static SqliteFile OpenDatabaseSafely(const std::filesystem::path& path) {
    try {
        return OpenDatabase(path);
    } catch (const std::exception& failure) {
        Log::Error(failure);
    }
    if (Device::CheckDisk() == DiskState::Good) {
        std::error_code ignoredError;
        for (auto* part : {"", "-wal", "-shm"}) {
            std::filesystem::rename(
                path.string() + part, Concat(path.string(), ".broken", part), ignoredError);
        }
        try {
            return OpenDatabase(path);
        } catch (const std::exception& failure) {
            Log::Error(failure);
        }
    }
    return OpenDatabase(":memory:");
}

SqliteFile& UserLocalDatabase::Connection() {
    int userId = Service<IAccountService>()->UserId();
    if (_file && userId == _userId) return *_file;
    if (userId <= 0) Log::Warn("Created UserLocalDatabase with invalid user id", {{"user_id", userId}});
    // Each server environment has a folder of its own.
    auto folder = Device::DataFolder() / ("lexaro-userdb" + Service<DiskBasedCache>()->CacheVersionSuffix);
    std::error_code ignoredError;
    std::filesystem::create_directories(folder, ignoredError);
    _file.emplace(OpenDatabaseSafely(folder / Concat(std::max(userId, 1), ".db")));
    _userId = userId;
    return *_file;
}

void UserLocalDatabase::PruneEventOccurrences() try {
    DateTime now = Clock::Instance()->ServerTime();
    if (now - _lastOccurrencePurge < TimeSpan::FromHours(1)) return;
    _lastOccurrencePurge = now;
    EventTables(Connection()).DeleteHoursBefore(now.AddDays(-Settings::EventDataMaxOccurrenceDays()));
} catch (const std::exception& failure) {
    Log::Error(failure);
}

}
