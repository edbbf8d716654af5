// What players' profiles count.
#pragma once
#include "platform/foundation/api/layers.h"
#include "rules/play/api/player_services.h"
#include "server/database.h"

namespace Lexaro { struct GameDetailDto; }

namespace Lexaro::Server {

// What has happened in a game since it was kept last.
void CountStatistics(Database& database, const GameDetailDto& game);

struct PlayerStatistics : IPlayerStatsService {
    explicit PlayerStatistics(Database& database) : database(database) {}
    int64_t GetStat(int userId, const Text& key) override;
    Database& database;
};

}
