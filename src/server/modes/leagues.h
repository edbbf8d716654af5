// Trophy leagues: content/server/leagues.json. A player's rivals are computer players, whose trophies follow from the time.
#pragma once
#include "rules/play/api/player_services.h"
#include "server/core/call.h"

namespace Lexaro::Server {

// For the rules, which add a league's bonus to the stars of a turn.
class LeagueTiers final : public ICommonLeagueService {
public:
    explicit LeagueTiers(Database& database) : _database(database) {}
    Ref<LeagueProgressionDto> GetCurrentTier(int userId) override;
    OrderedMap<int, Ref<LexaroLeagueTierDto>> GetAllTiers() override;

private:
    Database& _database;
};

}
