// A player's rating follows from his statistics whenever somebody asks; "score-config" among the settings says how.
#include "social/api/records/rating.h"

#include "base/numbers.h"
#include "platform/foundation/errors.h"
#include "server/core/call.h"
#include "server/core/content.h"
#include "server/players/accounts.h"
#include "server/players/statistics.h"
#include "social/api/records/player_routes.h"
#include "social/api/records/rating_config.h"
#include "social/api/records/statistics.h"

namespace Lexaro::Server {

// What earns all of a figure's points.
static constexpr double FullWordAverage = 32, FullElo = 500, EloOfNothing = -200, FullTwoLetterWords = 200;
static constexpr int GamesToSettle = 5, WordsToSettle = 10;  // before that, skill counts in part

static Ref<ScoreConfig> ReadConfig() {
    const Value setting = ReadContent<Value>("settings.json").As<Value::Map>().Get("score-config");
    return setting.Is<Value::Map>() ? FromJson<ScoreConfig>(ToJson(setting)) : ScoreConfig::GenerateDefault();
}

template <class K = Kpi>
static Ref<K> Earned(const KpiConfig& config, double points) {
    auto kpi = Make<K>();
    kpi->Score = std::clamp(int(points), 0, std::max(config.MaxScore, 0));
    return kpi;
}

static std::vector<Ref<Kpi>> Figures(const LexaroScore& score) {
    auto& core = *score.Core;
    return {core.AverageWordScore, core.Elo, core.TurnsTaken, core.BigPlays, score.Club->TwoLetterWordsProgress, score.Club->PvpPointsScored,
            score.Core, score.Club};
}

static Ref<LexaroScore> Rate(Database& database, const ProfileDTO& profile, const ScoreConfig& config) {
    const auto stats = StatisticsOf(database, profile);
    auto count = [&](const char* key) { return stats->UserStats.Get(key); };
    auto settled = [&](const char* key, int needed) { return std::min(count(key), needed) / double(needed); };
    auto& classic = *config.ClassicConfig;
    auto score = Make<LexaroScore>();
    score->UserId = profile.UserId;
    score->LastUpdate = LastCounted(database, profile.UserId);

    auto& core = *(score->Core = Make<Core>());
    const auto plays = RecentPlays(database, profile.UserId, classic.AverageWordScore->HistorySize);
    double average = plays.empty() ? count("Words.AverageScore") : 0;
    for (auto& play : plays) average += play->Score() / double(plays.size());
    core.AverageWordScore = Earned<AverageWordScoreKpi>(
        *classic.AverageWordScore, classic.AverageWordScore->MaxScore * average / FullWordAverage * settled("Words.PlayedCount", WordsToSettle));
    core.AverageWordScore->LastWordScores = plays;
    core.Elo = Earned(*classic.Elo, classic.Elo->MaxScore * (count(EloKey) - EloOfNothing) / (FullElo - EloOfNothing) * settled("GamesPlayed", GamesToSettle));
    core.TurnsTaken = Earned(*classic.TurnsTaken, count("TurnBased.TurnsTaken") * classic.TurnsTaken->UnitsPerTurn);
    const int from30 = count("Words.ScoreBuckets.Thirty"), from40 = count("Words.ScoreBuckets.Forty"), from50 = count("Words.ScoreBuckets.Fifty");
    auto& big = *classic.BigPlays;
    core.BigPlays = Earned(big, (from30 - from40) * big.UnitsPer30Play + (from40 - from50) * big.UnitsPer40Play + from50 * big.UnitsPer50Play);
    core.Score = core.AverageWordScore->Score + core.Elo->Score + core.TurnsTaken->Score + core.BigPlays->Score;

    auto& club = *(score->Club = Make<Club>());
    auto &twoLetter = *config.ClubConfig->TwoLetter, &points = *config.ClubConfig->PvpPoints;
    club.TwoLetterWordsProgress = Earned(twoLetter, twoLetter.MaxScore * (count("Words.Length.2") - count("Words.Length.3")) / FullTwoLetterWords);
    club.PvpPointsScored = Earned(points, count("Words.TotalScore") * points.UnitsPerPoint);
    club.Score = club.TwoLetterWordsProgress->Score + club.PvpPointsScored->Score;

    score->Score = std::min(core.Score + club.Score, config.MaxScore);
    return score;
}

static Ref<Response> GetScore(Call& call) {
    auto profile = FindProfile(call.database, ParseNumber<int>(call.names[0]).value_or(0));
    if (!profile) return Response::Failure(Errors::General::UserNotFound);
    const auto config = ReadConfig();
    auto answer = Make<LexaroScoreResponse>();
    answer->IsSuccess = true;
    answer->LexaroScore = Rate(call.database, *profile, *config);
    auto figures = Figures(*answer->LexaroScore);
    figures.push_back(answer->LexaroScore);

    std::vector<std::vector<int>> all(figures.size());
    for (auto& other : AllProfiles(call.database)) {
        auto score = Rate(call.database, *other, *config);
        const auto his = Figures(*score);
        for (size_t i = 0; i < all.size(); ++i) all[i].push_back(i < his.size() ? his[i]->Score : score->Score);
    }
    for (size_t i = 0; i < all.size(); ++i) figures[i]->Percentile = Percentile(figures[i]->Score, all[i]);
    return Response::Success<LexaroScoreResponse>(answer);
}

Routes RatingRoutes() { return {{Api::GetRating, GetScore}}; }

}
