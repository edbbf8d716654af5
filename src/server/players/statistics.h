// What players' profiles count.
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

inline constexpr const char* EloKey = "Elo";  // above or below that of a beginner

// What has happened in a game since it was kept last; gives the profiles that it has changed. At its end the game is told how the
// players' ratings have changed.
std::vector<Ref<ProfileDTO>> CountStatistics(Database& database, GameDetailDto& game);

// a computer opponent has a past before this server
Ref<ProfileStatsDTO> StatisticsOf(Database& database, const ProfileDTO& profile);
// reads the statistics of each
std::vector<int> NearestInElo(Database& database, int userId, std::vector<int> others, size_t most);
// the newest last
std::vector<Ref<StatWordPlay>> RecentPlays(Database& database, int userId, int count, bool ofDuels = false);
// null while too few words tell
std::optional<int> UsualWordScore(Database& database, int userId);
// when he last played a word, duels aside
DateTime LastCounted(Database& database, int userId);

// For a look at it: with his places among all players, and the viewer's record against him.
void AddStatistics(Call& call, ProfileDTO& profile);

struct PlayerStatistics : IPlayerStatsService {
    explicit PlayerStatistics(Database& database) : database(database) {}
    int64_t GetStat(int userId, const Text& key) override;
    Database& database;
};

}
