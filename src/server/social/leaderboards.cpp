// How a player's circle has done this week and the last: his friends, those with whom he is playing, and of those with whom he has
// played who did that week, too.
#include "modes/api/records/arena.h"
#include "platform/foundation/clock.h"
#include "rules/play/api/records/game.h"
#include "server/core/call.h"
#include "server/games/game_store.h"
#include "server/modes/calendar.h"
#include "server/players/accounts.h"
#include "server/players/players.h"
#include "social/api/records/invite_routes.h"

namespace Lexaro::Server {

namespace {

struct Statistic {
    const char *Title, *Key;
};
constexpr Statistic Points{"BOARDS_POINTS", "Words.TotalScore"}, Wins{"BOARDS_WINS", "Wins"};

std::set<int> Circle(Call& call, const Round& week) {
    std::set<int> circle{call.userId};
    for (auto& row : call.database.Run("SELECT other FROM favorites WHERE user = ?", {call.userId})) circle.insert(row[0].To<int>());
    for (int peer : GameStore(call.database).Opponents(call.userId)) circle.insert(peer);
    for (auto& row : call.database.Run("SELECT user FROM (SELECT DISTINCT b.user FROM seats a JOIN seats b USING (game_id) WHERE a.user = ?) p "
                                       "WHERE EXISTS (SELECT 1 FROM tallies t WHERE t.user = p.user AND t.key = ? AND t.day >= ? AND t.day < ?)",
                                       {call.userId, Points.Key, week.Start.Ticks() / TimeSpan::PerDay, week.End.Ticks() / TimeSpan::PerDay})) {
        circle.insert(row[0].To<int>());
    }
    return circle;
}

using Players = std::map<int, Ref<BasePlayer>>;  // who stands on one board stands on the other, too

Ref<SocialLeaderBoard> Board(Call& call, const std::set<int>& circle, Players& known, const Statistic& statistic, const Round& week) {
    static constexpr size_t MostBelow = 100;
    auto board = Make<SocialLeaderBoard>();
    board->Title = statistic.Title;
    board->Kpi = statistic.Key;
    board->KpiDescription = Concat(statistic.Title, "_TEXT");
    board->DeepLink = "NEW_GAME";
    std::vector<std::pair<int, int>> scores;
    for (auto& row : call.database.Run("SELECT (SELECT ifnull(sum(count), 0) FROM tallies WHERE user = value AND key = ? AND day >= ? AND day < ?), value FROM json_each(?)",
                                       {statistic.Key, week.Start.Ticks() / TimeSpan::PerDay, week.End.Ticks() / TimeSpan::PerDay, Concat('[', Join(circle, ","), ']')})) {
        scores.emplace_back(row[0].To<int>(), row[1].To<int>());
    }
    std::ranges::stable_sort(scores, std::greater(), [&](auto& entry) { return std::pair(entry.first, entry.second == call.userId); });
    const auto own = std::ranges::find(scores, call.userId, &std::pair<int, int>::second);
    scores.resize(std::min(scores.size(), size_t(own - scores.begin()) + MostBelow));  // a place is told by who stands above
    for (auto [score, userId] : scores) {
        auto [player, isNew] = known.try_emplace(userId);
        const auto profile = isNew ? FindBrief(call.database, userId) : nullptr;
        if (profile) player->second = PublicPart(call, *profile);
        if (!player->second || player->second->IsBlocked || player->second->HasBlockedMe) continue;
        auto& item = *board->Items.emplace_back(Make<SocialLeaderBoardItem>());
        item.User = player->second;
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
