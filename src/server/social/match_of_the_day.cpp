#include "server/social/match_of_the_day.h"

#include "base/numbers.h"
#include "metagame/api/records/reward_inbox.h"
#include "platform/foundation/api/records/game_lists.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/game_day.h"
#include "rules/play/api/records/game.h"
#include "rules/play/api/records/game_requests.h"
#include "rules/play/stats_events.h"
#include "server/core/content.h"
#include "server/games/game_store.h"
#include "server/players/statistics.h"
#include "server/social/inbox.h"
#include "social/api/records/friends.h"
#include "social/api/records/invites.h"
#include "social/api/records/settings.h"

namespace Lexaro::Server {

static const Content<LexaroRewardInboxEntryModel> matchOfTheDayPrize{"match_of_the_day.json"};

static int FindDrawnOpponent(Call& call, int userId, int day) {
    const auto rows =
        call.database.Run("SELECT other FROM match_days WHERE user = ? AND day = ?", {userId, day});
    return rows.empty() ? 0 : rows[0][0].To<int>();
}

int FindOpponentOfTheDay(Call& call) {
    return FindDrawnOpponent(call, call.userId, DayNumber());
}

// Whether the caller is playing a game with this player, and nobody else.
static bool IsPlayingWith(Call& call, int other) {
    const GameStore games(call.database);
    return std::ranges::any_of(
        games.FindShared(call.userId, other, /*includeLeftGames=*/false), [&](auto& id) {
            const auto game = games.Find(id);
            return game && !game->IsGameOver() && !game->IsMultiplayer();
        });
}

// Draws one of the players whose Elo ratings are closest to the caller's. They take turns from day to day.
static void DrawOpponent(Call& call, const std::vector<Ref<BasePlayer>>& candidates, int day) {
    static constexpr size_t MaxRivals = 5;
    std::vector<int> rivals;
    for (auto& player : candidates) {
        if (!IsPlayingWith(call, player->UserId)) rivals.push_back(player->UserId);
    }
    if (rivals.empty()) return;
    rivals = NearestInElo(call.database, call.userId, std::move(rivals), MaxRivals);
    // The order by Elo rating changes with each match, so the players take turns in the order of their ids.
    std::ranges::sort(rivals);
    call.database.Run("INSERT INTO match_days (user, day, other) VALUES (?, ?, ?)",
        {call.userId, day, rivals[size_t(call.userId + day) % rivals.size()]});
}

Ref<FriendsModuleUser> OfferMatchOfTheDay(Call& call, const std::vector<Ref<BasePlayer>>& candidates) {
    const int day = DayNumber();
    if (!FindDrawnOpponent(call, call.userId, day)) DrawOpponent(call, candidates, day);
    const auto chosen = std::ranges::find(
        candidates, FindDrawnOpponent(call, call.userId, day), [](auto& player) { return player->UserId; });
    const auto startedMatches = call.database.Run(
        "SELECT 1 FROM match_days WHERE user = ? AND day = ? AND game IS NOT NULL", {call.userId, day});
    if (chosen == candidates.end() || !startedMatches.empty() || IsPlayingWith(call, (*chosen)->UserId)) {
        return nullptr;
    }

    auto match = Make<FriendsModuleUser>();
    match->User = *chosen;
    match->Source = FriendSource::MATCH_OF_THE_DAY;
    match->Reason = MatchReason::MATCH_OF_THE_DAY;
    match->Expiration = StartOfDay(day + 1);
    match->Rewards.assign(matchOfTheDayPrize->Rewards.begin(), matchOfTheDayPrize->Rewards.end());
    return match;
}

bool IsOfAnotherDay(Call& call, const LexaroGameCreateRequest& request) {
    const auto opponents = request.Opponents();
    const int requestedId = opponents.size() == 1 ? opponents[0]->OpponentUserId.value_or(0) : 0;
    return request.StartContext == StartContext::MatchOfTheDay && requestedId > 0 &&
        requestedId != FindOpponentOfTheDay(call);
}

// The game counts for the day on which it was started, even if it ends much later.
void RecordMatchOfTheDay(Call& call, const GameDetailDto& game) {
    if (game.StartContext != StartContext::MatchOfTheDay || game.Players.size() != 2) return;
    const auto& challenger = *game.Players[0];
    const auto& other = *game.Players[1];
    const int day = DayNumber(game.StartDate);
    if (FindDrawnOpponent(call, challenger.UserId, day) != other.UserId) return;
    call.database.Run("UPDATE match_days SET game = ? WHERE user = ? AND day = ? AND game IS NULL",
        {game.GameId, challenger.UserId, day});
    // The other player has declined, or the game was cancelled. The challenger may start another one on that
    // day.
    if (game.Status == GameStatus::Rejected || TurnBasedGameEndEvent::IsCancelled(game)) {
        call.database.Run(
            "UPDATE match_days SET game = NULL WHERE user = ? AND day = ? AND game = ? AND NOT won",
            {challenger.UserId, day, game.GameId});
        return;
    }
    if (challenger.Score < Settings::MatchOfTheDayPoints()) return;
    const auto newWins = call.database.Run(
        "UPDATE match_days SET won = 1 WHERE user = ? AND day = ? AND game = ? AND NOT won RETURNING day",
        {challenger.UserId, day, game.GameId});
    // The player has the prize already, or another game was the match of that day.
    if (newWins.empty()) return;
    const auto prize = matchOfTheDayPrize.Copy();
    prize->RewardId = "match-of-the-day-" + game.GameId;
    PostToInbox(call.database, challenger.UserId, *prize);
    MatchOfTheDayIncentivizedDomainEvent granted;
    granted.RewardInboxId = prize->RewardId;
    granted.OpponentId = other.UserId;
    call.push.Send(challenger.UserId, granted);
}

}
