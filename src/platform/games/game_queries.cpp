/*
 * Answers questions about the player's games by going through the list that IGameDataService
 * holds. The searches differ in their condition alone: First stops at the first match and gives
 * null without one, and Where collects the matches in list order. Nothing is fetched from the
 * server here.
 */
#include "platform/games/game_queries.h"

#include "platform/foundation/api/records/game_lists.h"
#include "platform/games/api/game_data_service.h"
#include "platform/services/user_service.h"
#include "rules/play/api/records/classic_parcels.h"

namespace Lexaro {

namespace {

using GameList = IGameDataService::GameList;

template <class Condition>
GameList Where(const GameList& games, const Condition& condition) {
    GameList found;
    std::ranges::copy_if(games, std::back_inserter(found), condition);
    return found;
}

template <class Condition>
Ref<GameDetailDto> First(const GameList& games, const Condition& condition) {
    auto found = std::ranges::find_if(games, condition);
    return found == games.end() ? nullptr : *found;
}

}

int OwnUserId() {
    auto user = Service<UserService>()->User;
    return user ? user->Id : 0;
}

Ref<GameDetailDto> IGameDataService::GetGameById(const Text& gameId) const {
    return First(Games(), [&](auto& game) { return game->GameId == gameId; });
}

Ref<GameDetailDto> GetRematchOf(const Text& gameId) {
    return First(Service<IGameDataService>()->Games(), [&](auto& game) {
        // A game without a header parcel can't name its predecessor and is passed over, as is a
        // rematch that has ended.
        auto header = GetParcel<GameHeaderDataParcel>(game->Data);
        return header && header->LastGameId == gameId && !game->IsGameOver();
    });
}

GameList IGameDataService::GetGamesForGameMode(GameMode mode, bool onlyActive) const {
    return Where(
        Games(), [&](auto& game) { return game->GameMode == mode && !(onlyActive && game->IsGameOver()); });
}

Ref<GameDetailDto> IGameDataService::GetActiveGameWithPlayer(int userId) const {
    return First(Games(), [&](auto& game) { return !game->IsGameOver() && game->Player(userId); });
}

bool IGameDataService::ShouldShowMatchSummary(const GameDetailDto& game) {
    constexpr int maxTurnsWithoutSummary = 2;
    if (game.Status == GameStatus{}) return false;
    // A game that the player resigned is the special case: its summary needs more than two turns,
    // so 2 turns give false and 3 give true. Without the classic parcel there is no turn count,
    // and the answer is false.
    if (game.Status != GameStatus::Resigned || game.ResigningPlayerId != OwnUserId()) return true;
    auto classic = GetParcel<ClassicLexaroDataParcel>(game.Data);
    return classic && classic->TurnCount() > maxTurnsWithoutSummary;
}

}
