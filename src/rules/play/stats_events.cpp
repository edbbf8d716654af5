/*
 * Translates the start of a game, a turn and the end of a game into increases of one user's
 * statistics. Each constructor fills StatUpdates from the game or action that it gets, and an
 * event may end up with few entries or none. The end event shares its rule for short games with
 * the static functions, which tell other code whether a resignation counts and who has won.
 */
#include "rules/play/stats_events.h"

#include "platform/foundation/api/records/game_lists.h"
#include "rules/board/mode_rules.h"
#include "rules/play/api/records/data_parcel.h"
#include "rules/play/api/records/turn_actions.h"

namespace Lexaro {

TurnBasedGameStartEvent::TurnBasedGameStartEvent(const GameDetailDto& game, int userId) {
    UserId = userId;
    bool isFirstPlayer = !game.Players.empty() && game.Players[0]->UserId == userId;
    // The flag is stored as a number: 1 for the player in the first seat, 0 for others, so a game
    // with two players is counted once.
    StatUpdates.Set("TurnBased.Start", isFirstPlayer);
    auto header = GetParcel<GameHeaderDataParcel>(game.Data);
    // Only a game that names a previous game goes on to the rematch statistics.
    if (!header || header->LastGameId.Empty()) return;
    if (isFirstPlayer) {
        StatUpdates.Set("RematchesAccepted", 1);
    } else {
        StatUpdates.Set("RematchesAvailable", -1);
    }
}

GameTurnTakenEvent::GameTurnTakenEvent(const ActionBase& action) {
    UserId = action.UserId;
    StatUpdates.Set("TurnBased.TurnsTaken", 1);
    // The score is added only for completed turns other than passes and swaps. Other actions still
    // count as a turn taken.
    auto* turn = dynamic_cast<const CompleteTurnActionBase*>(&action);
    if (turn && turn->TurnType() != TurnActionType::Pass && turn->TurnType() != TurnActionType::SwapLetters) {
        StatUpdates.Set("TotalScore", action.Score());
    }
}

// Without a rules parcel the answer is false, so such a game is treated as too short. With 3 turns
// played, the result is false for no turns to come and true for one.
static bool HasTurnsToCount(const GameDetailDto& game, int turnsToCome) {
    static constexpr int MinTurns = 4;
    auto rules = GetParcel<GameRulesDataParcel>(game.Data);
    return rules && rules->TurnCount() + turnsToCome >= MinTurns;
}

bool TurnBasedGameEndEvent::IsQualified(const GameDetailDto& game) {
    return HasTurnsToCount(game, /*turnsToCome=*/0);
}

bool TurnBasedGameEndEvent::CanResigningCount(const GameDetailDto& game, int userId) {
    const bool isOpponentOnTurn = game.CurrentPlayerId != userId;
    return HasTurnsToCount(game, /*turnsToCome=*/isOpponentOnTurn ? 1 : 0);
}

bool TurnBasedGameEndEvent::IsCancelled(const GameDetailDto& game) {
    // A short resigned game isn't cancelled if its mode treats a forfeit as a loss. WinnerOf then
    // returns WinningPlayerId.
    return game.Status == GameStatus::Resigned && !ModeRules::IsForfeitLoss(game.GameMode) &&
        !IsQualified(game);
}

int TurnBasedGameEndEvent::WinnerOf(const GameDetailDto& game) {
    return game.Status == GameStatus::Rejected || IsCancelled(game) ? 0 : game.WinningPlayerId;
}

TurnBasedGameEndEvent::TurnBasedGameEndEvent(const GameDetailDto& game, int userId) {
    UserId = userId;
    auto rules = GetParcel<GameRulesDataParcel>(game.Data);
    auto seat = std::ranges::find(game.Players, userId, [](auto& player) { return player->UserId; });
    // The user must be both in the game's list and in that of the rules parcel. Otherwise the
    // event keeps its UserId but has no updates.
    if (!rules || seat == game.Players.end() ||
        std::ranges::none_of(rules->Players, [&](auto& player) { return player->UserId == userId; })) {
        return;
    }
    const bool isRejected = game.Status == GameStatus::Rejected;
    const bool isResigned = game.Status == GameStatus::Resigned;
    const bool isCounted = !isRejected && (!isResigned || IsQualified(game));
    if (isCounted) StatUpdates.Set("GamesPlayed", 1);

    const int score = (*seat)->Score;
    StatUpdates.Set("Game.PlayedGamesTotalScore", score);
    static constexpr std::pair<int, const char*> buckets[] = {{200, "TwoHundred"}, {250, "TwoHundredFifty"},
        {300, "ThreeHundred"}, {400, "FourHundred"}, {500, "FiveHundred"}, {600, "SixHundred"}};
    // The buckets are cumulative and their limits are exclusive. A score of 300 sets the first
    // two, and 301 also sets "ThreeHundred".
    for (auto [above, name] : buckets) {
        if (score > above) StatUpdates.Set(Concat("Game.ScoreBuckets.", name), 1);
    }

    // Every status other than rejected and resigned passes this test, so the event must be created
    // only once the game is over.
    if (!isRejected && !isResigned) StatUpdates.Set("GamesCompleted", 1);
    const bool hasResigned = isResigned && game.ResigningPlayerId == userId;
    if (hasResigned && isCounted) StatUpdates.Set("Resigns", 1);
    // In a resigned game that counts, the player who resigned gets "Resigns" but no "Losses". The
    // other player gets the win.
    if (game.Status == GameStatus::Won || (isResigned && isCounted && !hasResigned)) {
        StatUpdates.Set(game.WinningPlayerId == userId ? "Wins" : "Losses", 1);
    }
    if (game.Status == GameStatus::Tied) StatUpdates.Set("Ties", 1);
}

}
