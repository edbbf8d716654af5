// Trophy leagues, as content/server/leagues.json describes them. The rivals of a player are computer players,
// whose trophies are computed from the time that has passed.
#pragma once
#include "rules/play/api/player_services.h"
#include "server/core/call.h"

namespace Lexaro::Server {

// Tells the rules a player's league. They add its bonus to the stars of a turn.
class LeagueTiers final : public ICommonLeagueService {
public:
    explicit LeagueTiers(Database& database) : _database(database) {}
    Ref<LeagueProgressionDto> GetCurrentTier(int userId) override;
    OrderedMap<int, Ref<LexaroLeagueTierDto>> GetAllTiers() override;

private:
    Database& _database;
};

}
