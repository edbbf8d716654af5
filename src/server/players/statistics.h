// The statistics in the profiles of players.
#pragma once
#include "platform/foundation/api/layers.h"
#include "rules/play/api/player_services.h"
#include "server/core/call.h"

namespace Lexaro {
struct GameDetailDto;
struct ProfileDTO;
struct ProfileStatsDTO;
struct StatWordPlay;
}

namespace Lexaro::Server {

inline constexpr const char* EloKey = "Elo";  // relative to the Elo rating of a beginner

// Adds to the players' statistics what has happened in a game since it was last saved, and returns the
// profiles that this has changed. When the game is over, the players' Elo ratings before and after it are
// added to it.
std::vector<Ref<ProfileDTO>> UpdateStatistics(Database& database, GameDetailDto& game);

// The player's statistics. Computer players begin with some that fit their level and skill.
Ref<ProfileStatsDTO> StatisticsOf(Database& database, const ProfileDTO& profile);
// The `maxCount` players of `others` whose Elo ratings are closest to the user's, the closest first. Stronger
// players count as twice as far away. This reads the statistics of all of them.
std::vector<int> NearestInElo(Database& database, int userId, std::vector<int> others, size_t maxCount);
// The player's last plays, the newest last.
std::vector<Ref<StatWordPlay>> RecentPlays(Database& database, int userId, int count, bool ofDuels = false);
// The player's average word score. nullopt until the player has laid enough words.
std::optional<int> UsualWordScore(Database& database, int userId);
// When the player last laid a word, except in duels.
DateTime LastWordDate(Database& database, int userId);

// Fills in the statistics of a profile that the caller looks at. The caller's own profile gets the ranks
// among all players, other profiles get the results of the caller's games against them.
void AddStatistics(Call& call, ProfileDTO& profile);

struct PlayerStatistics : IPlayerStatsService {
    explicit PlayerStatistics(Database& database) : database(database) {}
    int64_t GetStat(int userId, const Text& key) override;
    Database& database;
};

}
