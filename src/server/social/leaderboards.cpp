// The rankings of this week and last week. They compare a player with friends, with current opponents, and
// with earlier opponents who have played in that week, too.
#include "modes/api/records/arena.h"
#include "platform/foundation/clock.h"
#include "rules/play/api/records/game.h"
#include "server/core/call.h"
#include "server/games/game_store.h"
#include "server/modes/calendar.h"
#include "server/players/accounts.h"
#include "server/players/players.h"
#include "server/social/blocks.h"
#include "social/api/records/invite_routes.h"

namespace Lexaro::Server {

namespace {

struct Statistic {
    const char *Title, *Key;
};
constexpr Statistic Points{"BOARDS_POINTS", "Words.TotalScore"}, Wins{"BOARDS_WINS", "Wins"};

// The players in the rankings of the week.
std::set<int> Circle(Call& call, const Round& week) {
    std::set<int> circle{call.userId};
    for (auto& row : call.database.Run("SELECT other FROM favorites WHERE user = ?", {call.userId})) {
        circle.insert(row[0].To<int>());
    }
    for (int peer : GameStore(call.database).Opponents(call.userId)) circle.insert(peer);
    const auto rows = call.database.Run(
        "SELECT user FROM (SELECT DISTINCT b.user FROM seats a JOIN seats b USING (game_id) "
        "WHERE a.user = ?) p WHERE EXISTS (SELECT 1 FROM tallies t "
        "WHERE t.user = p.user AND t.key = ? AND t.day >= ? AND t.day < ?)",
        {call.userId, Points.Key, week.Start.Ticks() / TimeSpan::PerDay,
            week.End.Ticks() / TimeSpan::PerDay});
    for (auto& row : rows) {
        circle.insert(row[0].To<int>());
    }
    return circle;
}

// The players in the rankings, by id. Both rankings show mostly the same players, so they share them.
using Players = std::map<int, Ref<BasePlayer>>;

struct RankedScore {
    int score = 0;
    int userId = 0;
};

// What the players have scored in the week, the highest score first. With equal scores, the caller comes
// first.
std::vector<RankedScore> ScoresOf(
    Call& call, const std::set<int>& circle, const Statistic& statistic, const Round& week) {
    const auto rows = call.database.Run(
        "SELECT (SELECT ifnull(sum(count), 0) FROM tallies "
        "WHERE user = value AND key = ? AND day >= ? AND day < ?), value FROM json_each(?)",
        {statistic.Key, week.Start.Ticks() / TimeSpan::PerDay, week.End.Ticks() / TimeSpan::PerDay,
            Concat('[', Join(circle, ","), ']')});
    std::vector<RankedScore> scores;
    for (auto& row : rows) scores.push_back({row[0].To<int>(), row[1].To<int>()});
    std::ranges::stable_sort(scores, std::greater(),
        [&](auto& entry) { return std::pair(entry.score, entry.userId == call.userId); });
    return scores;
}

// The ranking by one statistic. Players at the top and near the caller have their names. Those in between
// have only their scores, from which clients tell the caller's rank.
Ref<SocialLeaderBoard> Board(
    Call& call, const std::set<int>& circle, Players& known, const Statistic& statistic, const Round& week) {
    static constexpr ptrdiff_t Best = 100, Near = 50;
    auto board = Make<SocialLeaderBoard>();
    board->Title = statistic.Title;
    board->Kpi = statistic.Key;
    board->KpiDescription = Concat(statistic.Title, "_TEXT");
    board->DeepLink = "NEW_GAME";
    auto scores = ScoresOf(call, circle, statistic, week);
    auto ownPlace = [&] {
        return std::ranges::find(scores, call.userId, &RankedScore::userId) - scores.begin();
    };
    scores.resize(size_t(std::min(std::ssize(scores), std::max(Best, ownPlace() + Near))));
    std::vector<int> people;
    for (auto& entry : scores) people.push_back(entry.userId);
    // Players who have blocked the caller, or whom the caller has blocked, aren't shown.
    const auto apart = FindApart(call.database, call.userId, people);
    std::erase_if(scores, [&](auto& entry) { return apart.contains(entry.userId); });
    const auto own = ownPlace();
    for (ptrdiff_t place = 0; place < std::ssize(scores); ++place) {
        const auto [score, userId] = scores[size_t(place)];
        const bool isNamed = place < Best || std::abs(place - own) < Near;
        if (isNamed && !known.contains(userId)) {
            const auto profile = FindBrief(call.database, userId);
            known[userId] = profile ? PublicPart(call, *profile) : nullptr;
        }
        // The player's profile doesn't exist any more.
        if (isNamed && !known[userId]) continue;
        auto& item = *board->Items.emplace_back(Make<SocialLeaderBoardItem>());
        if (isNamed) item.User = known[userId];
        item.Score = score;
    }
    return board;
}

template <int weeksAgo>
Ref<Response> Rank(Call& call) {
    const Calendar weeks;
    const Round week = weeks.Numbered(weeks.Current().Number - weeksAgo);
    const auto circle = Circle(call, week);
    auto answer = Make<SocialLeaderboardResponse>();
    Players players;
    answer->Main = Board(call, circle, players, Points, week);
    answer->LiveOps = Board(call, circle, players, Wins, week);
    answer->Start = week.Start;
    answer->End = week.End;
    answer->LastRefresh = Now();
    return Response::Success<SocialLeaderboardResponse>(answer);
}

}

Routes LeaderboardRoutes() {
    return {
        {Api::GetWeeklyBoards, Rank<0>},
        {Api::GetLastWeeklyBoards, Rank<1>},
    };
}

}
