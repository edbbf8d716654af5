#include "framework/shell/user_local_database.h"

#include "app/startup/api/account_service.h"
#include "app/startup/api/config_settings_service.h"
#include "engine/device.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/common_service_factory.h"
#include "rules/triggers/event_tables.h"

namespace Lexaro {

static constexpr const char* tables[] = {
    "CREATE TABLE IF NOT EXISTS EventServerDates (Id INTEGER PRIMARY KEY, LastOccurrenceDate INTEGER, LastSummaryDate INTEGER)",
    "CREATE TABLE IF NOT EXISTS Impressions (FeatureId INTEGER PRIMARY KEY, Count INTEGER, LastSeen INTEGER)",
    "CREATE TABLE IF NOT EXISTS Conversions (FeatureId INTEGER PRIMARY KEY, Count INTEGER, LastSeen INTEGER)",
    "CREATE TABLE IF NOT EXISTS Closes (FeatureId INTEGER PRIMARY KEY, Count INTEGER, LastSeen INTEGER)",
    "CREATE TABLE IF NOT EXISTS Actions (FeatureId INTEGER, Count INTEGER, LastSeen INTEGER, ActionId INTEGER, PRIMARY KEY (FeatureId, ActionId))",
};

SqliteFile& UserLocalDatabase::Connection() {
    int userId = CommonServiceFactory::GetService<IAccountService>()->UserId();
    if (_file && userId == _userId) return *_file;
    if (userId <= 0) Log::Warn("Created UserLocalDatabase with invalid user id", {{"user_id", userId}});
    auto folder = Device::DataFolder() / "lexaro-userdb";
    std::filesystem::create_directories(folder);
    SqliteFile file(folder / Concat(std::max(userId, 1), ".db"));
    for (auto* statement : tables) file.Run(statement);
    EventTables::Create(file);
    _userId = userId;
    return _file.emplace(std::move(file));
}

void UserLocalDatabase::PruneEventOccurrences() try {
    DateTime now = Clock::Instance()->ServerTime();
    if (now - _lastOccurrencePurge < TimeSpan::FromHours(1)) return;
    _lastOccurrencePurge = now;
    int days = CommonServiceFactory::GetService<IConfigSettingsService>()->GetSetting("event-data-max-occurrence-days", 60);
    Connection().Run("DELETE FROM EventOccurrences WHERE DateHour < ?", {now.AddDays(-days).Ticks()});
} catch (const std::exception& failure) {
    Log::Error(failure);
}

}
