// How a player's circle has done this week and the last: his friends, and the people with whom he is playing.
#include "modes/api/records/arena.h"
#include "platform/foundation/clock.h"
#include "rules/play/api/records/game.h"
#include "server/core/call.h"
#include "server/games/game_store.h"
#include "server/games/opponents.h"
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

std::set<int> Circle(Call& call) {
    std::set<int> circle{call.userId};
    for (auto& row : call.database.Run("SELECT other FROM favorites WHERE user = ?", {call.userId})) circle.insert(row[0].To<int>());
    for (int peer : GameStore(call.database).Opponents(call.userId)) circle.insert(peer);
    std::erase_if(circle, [](int userId) { return FindOpponent(userId) != nullptr; });  // computer players have no week of their own
    return circle;
}

int ScoreOf(Call& call, int userId, const Statistic& statistic, const Round& week) {
    return call.database.Run("SELECT ifnull(sum(count), 0) FROM tallies WHERE user = ? AND key = ? AND day >= ? AND day < ?",
                             {userId, statistic.Key, week.Start.Ticks() / TimeSpan::PerDay, week.End.Ticks() / TimeSpan::PerDay})[0][0].To<int>();
}

Ref<SocialLeaderBoard> Board(Call& call, const std::set<int>& circle, const Statistic& statistic, const Round& week) {
    auto board = Make<SocialLeaderBoard>();
    board->Title = statistic.Title;
    board->Kpi = statistic.Key;
    board->KpiDescription = Concat(statistic.Title, "_TEXT");
    board->DeepLink = "NEW_GAME";
    for (int userId : circle) {
        const auto profile = FindProfile(call.database, userId);
        if (!profile) continue;
        auto& item = *board->Items.emplace_back(Make<SocialLeaderBoardItem>());
        item.User = PublicPart(call, *profile);
        item.Score = ScoreOf(call, userId, statistic, week);
    }
    std::ranges::stable_sort(board->Items, std::greater(), [&](auto& item) { return std::pair(item->Score, item->User->UserId == call.userId); });
    return board;
}

template <int weeksAgo>
Ref<Response> Rank(Call& call) {
    const Calendar weeks;
    const Round week = weeks.Numbered(weeks.Current().Number - weeksAgo);
    const auto circle = Circle(call);
    auto answer = Make<SocialLeaderboardResponse>();
    answer->Main = Board(call, circle, Points, week);
    answer->LiveOps = Board(call, circle, Wins, week);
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
