// The rankings of this week and last week. They compare a player with friends, with current opponents, and
// with earlier opponents who have played in that week, too.
#include "modes/api/records/arena.h"
#include "platform/foundation/clock.h"
#include "platform/foundation/game_day.h"
#include "rules/play/api/records/game.h"
#include "server/core/call.h"
#include "server/games/game_store.h"
#include "server/players/accounts.h"
#include "server/players/players.h"
#include "server/social/blocks.h"
#include "social/api/records/invite_routes.h"

namespace Lexaro::Server {

namespace {

struct Statistic {
    const char *Title, *Key;
};
constexpr Statistic PointsStatistic{"BOARDS_POINTS", "Words.TotalScore"},
    WinsStatistic{"BOARDS_WINS", "Wins"};

// The players in the rankings of the week that begins on this day.
std::set<int> FindRankedPlayers(Call& call, int monday) {
    std::set<int> rankedIds{call.userId};
    for (auto& row : call.database.Run("SELECT other FROM favorites WHERE user = ?", {call.userId})) {
        rankedIds.insert(row[0].To<int>());
    }
    for (int peer : GameStore(call.database).OpponentsOf(call.userId)) rankedIds.insert(peer);
    const auto rows = call.database.Run(
        "SELECT user FROM (SELECT DISTINCT b.user FROM seats a JOIN seats b USING (game_id) "
        "WHERE a.user = ?) p WHERE EXISTS (SELECT 1 FROM tallies t "
        "WHERE t.user = p.user AND t.key = ? AND t.day >= ? AND t.day < ?)",
        {call.userId, PointsStatistic.Key, monday, monday + 7});
    for (auto& row : rows) {
        rankedIds.insert(row[0].To<int>());
    }
    return rankedIds;
}

// The players in the rankings, by id. Both rankings show mostly the same players, so they share them.
using PlayersById = std::map<int, Ref<BasePlayer>>;

struct RankedScore {
    int score = 0;
    int userId = 0;
};

// What the players have scored in the week, the highest score first. With equal scores, the caller comes
// first.
std::vector<RankedScore> ScoresOf(
    Call& call, const std::set<int>& rankedIds, const Statistic& statistic, int monday) {
    const auto rows = call.database.Run(
        "SELECT (SELECT ifnull(sum(count), 0) FROM tallies "
        "WHERE user = value AND key = ? AND day >= ? AND day < ?), value FROM json_each(?)",
        {statistic.Key, monday, monday + 7, Concat('[', Join(rankedIds, ","), ']')});
    std::vector<RankedScore> scores;
    for (auto& row : rows) scores.push_back({row[0].To<int>(), row[1].To<int>()});
    std::ranges::stable_sort(scores, std::greater(),
        [&](auto& entry) { return std::pair(entry.score, entry.userId == call.userId); });
    return scores;
}

// The ranking by one statistic. Players at the top and near the caller have their names. Those in between
// have only their scores, from which clients tell the caller's rank.
Ref<SocialLeaderBoard> MakeLeaderboard(Call& call, const std::set<int>& rankedIds, PlayersById& playersById,
    const Statistic& statistic, int monday) {
    static constexpr ptrdiff_t NamedTopPlaces = 100, NamedNeighbours = 50;
    auto board = Make<SocialLeaderBoard>();
    board->Title = statistic.Title;
    board->Kpi = statistic.Key;
    board->KpiDescription = Concat(statistic.Title, "_TEXT");
    board->DeepLink = "NEW_GAME";
    auto scores = ScoresOf(call, rankedIds, statistic, monday);
    auto findOwnPlace = [&] {
        return std::ranges::find(scores, call.userId, &RankedScore::userId) - scores.begin();
    };
    scores.resize(
        size_t(std::min(std::ssize(scores), std::max(NamedTopPlaces, findOwnPlace() + NamedNeighbours))));
    std::vector<int> people;
    for (auto& entry : scores) people.push_back(entry.userId);
    // Players who have blocked the caller, or whom the caller has blocked, aren't shown.
    const auto blockedIds = FindBlockedEitherWay(call.database, call.userId, people);
    std::erase_if(scores, [&](auto& entry) { return blockedIds.contains(entry.userId); });
    const auto ownPlace = findOwnPlace();
    for (ptrdiff_t place = 0; place < std::ssize(scores); ++place) {
        const auto [score, userId] = scores[size_t(place)];
        const bool isNamed = place < NamedTopPlaces || std::abs(place - ownPlace) < NamedNeighbours;
        if (isNamed && !playersById.contains(userId)) {
            const auto profile = FindBriefProfile(call.database, userId);
            playersById[userId] = profile ? PublicProfile(call, *profile) : nullptr;
        }
        // The player's profile doesn't exist any more.
        if (isNamed && !playersById[userId]) continue;
        auto& item = *board->Items.emplace_back(Make<SocialLeaderBoardItem>());
        if (isNamed) item.User = playersById[userId];
        item.Score = score;
    }
    return board;
}

template <int weeksAgo>
Ref<Response> ShowRankings(Call& call) {
    const int today = DayNumber();
    const int monday = today - today % 7 - weeksAgo * 7;
    const auto rankedIds = FindRankedPlayers(call, monday);
    auto answer = Make<SocialLeaderboardResponse>();
    PlayersById players;
    answer->Main = MakeLeaderboard(call, rankedIds, players, PointsStatistic, monday);
    answer->LiveOps = MakeLeaderboard(call, rankedIds, players, WinsStatistic, monday);
    answer->Start = StartOfDay(monday);
    answer->End = StartOfDay(monday + 7);
    answer->LastRefresh = Now();
    return Response::Success<SocialLeaderboardResponse>(answer);
}

}

Routes LeaderboardRoutes() {
    return {
        {Api::GetWeeklyBoards, ShowRankings<0>},
        {Api::GetLastWeeklyBoards, ShowRankings<1>},
    };
}

}
