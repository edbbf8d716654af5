// What the server's rules can ask about a player.
#pragma once
#include "rules/triggers/api/rule_data_service.h"
#include "rules/triggers/event_tables.h"
#include "server/core/database.h"

namespace Lexaro::Server {

// The events that are counted for a player.
inline EventTables EventsOf(Database& database, int userId) {
    // For player 42 this is "42:". The colon ends the number, so that the text for one player is
    // never the beginning of another's, as "4" would be of "42".
    return EventTables(database, Concat(userId, ":"));
}

// Holds no state but the reference to the database, so it is cheap to create wherever rules are
// evaluated.
class PlayerFacts final : public ILexaroRuleDataService {
public:
    explicit PlayerFacts(Database& database) : _database(database) {}

    Text GetGameConfig(int userId, const Text& key) override;
    int GetPlayerLevel(int userId) override;
    DateTime GetLastDatePlayed(int userId) override;
    DateTime GetInstallDate(int userId) override;
    Text GetPhotoUrl(int userId) override;
    bool IsAddressBookConnected(int userId) override;
    bool HasAcceptedAdsMopubGdpr(int userId) override;
    static bool HasAttribute(const Text& key);
    Value GetUserAttribute(int userId, const Text& key) override;
    bool IsUserInSegment(int userId, const Text& segment) override;
    // Evaluates the rules of all segments, so for a single one, IsUserInSegment is cheaper.
    std::vector<Text> SegmentsOf(int userId);
    bool HasDefaultGameMode(int userId, int gameMode) override;
    OrderedMap<Text, int> GetInventory(int userId) override;
    bool GetEnoughCoins(int userId, const CollectionsEnoughCoinsRuleParams& asked) override;
    int GetTreeclimbCurrentLevel(int userId, const TreeclimbLevelRuleParams& asked) override;
    Value GetUserStat(int userId, const Text& key) override;
    std::optional<MetagameObjectFacts> GetMetagameObject(int userId, const Text& key) override;
    Ref<UserFeatureStatsDto> DynamicContentStats(int userId, int featureId) override;  // never null
    int GetEventOccurrences(int userId, const Text& name, DateTime from, DateTime to) override {
        // The tables are opened for this player at each question, so one PlayerFacts can serve
        // many players.
        return EventsOf(_database, userId).CountOccurrences(name, from, to);
    }
    Ref<EventSummaryModel> GetEventSummary(int userId, const Text& name) override {
        return EventsOf(_database, userId).FindSummary(name);
    }

private:
    // Must outlive this object, and also the status functions that GetMetagameObject returns.
    Database& _database;
};

}
