#include "server/games/newcomers.h"

#include "platform/foundation/api/enums/game_lists.h"
#include "platform/foundation/api/records/game_lists.h"
#include "platform/foundation/clock.h"
#include "rules/board/mode_rules.h"
#include "rules/play/api/records/classic_parcels.h"
#include "rules/play/api/records/game_requests.h"
#include "rules/play/api/records/turn_actions.h"
#include "rules/play/game_progress_manager.h"
#include "server/games/board_games.h"
#include "server/games/boosts.h"
#include "server/games/game_store.h"
#include "server/games/opponents.h"
#include "server/games/settings.h"
#include "server/players/accounts.h"
#include "server/players/statistics.h"
#include "server/social/blocks.h"

namespace Lexaro::Server {

static constexpr int TurnsBeforeChallenge = 2;  // from then on the player can leave the first match

bool IsForNewcomer(StartContext context) {
    return context == StartContext::FTUEForcedBotPlayGame || context == StartContext::FTUEForcedBotPlayGameV2;
}

// Starts a match against the player. The challenger lays the first word, so the player has one to answer.
static void StartChallenge(
    Call& call, const Opponent& challenger, const GameDetailDto& previousGame, StartContext context) {
    if (HasBlocked(call.database, call.userId, challenger.UserId)) return;
    LexaroGameCreateRequest request;
    request.Locale = *previousGame.GameLocale();
    request.StartContext = context;
    // The client recognises the rematch by this id, opens it, and doesn't ask for another.
    if (context == StartContext::BotInitiatedRematch) request.GameIdToRematch = previousGame.GameId;
    const std::vector players{challenger.UserId, call.userId};
    const bool isStreamlined =
        ModeRules::IsStreamline(FindBriefProfile(call.database, call.userId)->DefaultGameMode);
    auto game =
        isStreamlined ? NewBoardGame(request, players, GameMode::CLASSIC) : NewModernGame(request, players);
    BeginGame(call, game);
    HxGameProgressManager manager(game);
    manager.Init(DictionaryManager::ForLocale(request.Locale));
    manager.ProcessAction(ChooseAction(*game));
    UpdateStatistics(call.database, *game);
    UpdateInvitationStatus(*game);
    PrepareBoosts(*game);
    const GameStore games(call.database);
    games.Save(*game);
    games.AddPlayers(*game);

    GameUpdateDomainEvent update;
    update.SenderId = challenger.UserId;
    update.GameId = game->GameId;
    update.NextTurn = true;
    call.push.Send(call.userId, update);
}

static int CountPlayedWords(const GameDetailDto& game, int userId) {
    auto& actions = GetParcelOrFail<GameRulesDataParcel>(game.Data)->Actions;
    return int(std::ranges::count_if(actions,
        [&](auto& action) { return action->UserId == userId && action.template Is<PlayTilesAction>(); }));
}

void ChallengeNewcomerIfDue(Call& call, const GameDetailDto& game) {
    if (!IsForNewcomer(game.StartContext)) return;
    auto challenger = std::ranges::find(
        Opponents(), BotIdentity::FIRST_CHALLENGER, [](auto& opponent) { return opponent->Identity; });
    if (challenger == Opponents().end()) return;
    const size_t sharedGameCount =
        GameStore(call.database).FindShared(call.userId, (*challenger)->UserId).size();
    if (game.StartContext == StartContext::FTUEForcedBotPlayGame) {
        // A player who has resigned or declined gets no rematch.
        const bool wasPlayedOut = game.IsGameOver() && game.IsActiveGame();
        if (wasPlayedOut && sharedGameCount == 1) {
            StartChallenge(call, **challenger, game, StartContext::BotInitiatedRematch);
        }
    } else if (sharedGameCount == 0 &&
        (game.IsGameOver() || CountPlayedWords(game, call.userId) >= TurnsBeforeChallenge)) {
        StartChallenge(call, **challenger, game, StartContext::FTUEForcedBotPlayGame);
    }
}

// The computer player of the last match challenges the player again, unless the player declined that match.
void ChallengeReturningPlayer(Call& call) {
    const double hours = Settings::HoursBeforeAChallenge();
    if (hours <= 0) return;
    auto isOrdinaryGame = [](const GameDetailDto& game) {
        return game.Players.size() == 2 && ModeRules::IsOrdinary(game.GameMode);
    };
    const GameStore games(call.database);
    if (games.FindOpen(call.userId, [&](auto& game) { return isOrdinaryGame(game) && !game.IsGameOver(); })) {
        return;
    }
    // The computer player who may challenge the player again, or null. Practice partners challenge nobody.
    auto findChallenger = [&](const GameDetailDto& game) {
        const bool isFirst = game.Players[0]->UserId == call.userId;
        const Opponent* opponent = FindOpponent(game.Players[isFirst ? 1 : 0]->UserId);
        return opponent && opponent->Strength.Empty() ? opponent : nullptr;
    };
    static constexpr int MaxGames = 100;  // the latest games may all be of other modes
    const auto lastGame = games.FindLast(call.userId, MaxGames,
        [&](auto& game) { return isOrdinaryGame(game) && game.IsGameOver() && findChallenger(game); });
    const DateTime latestTurnDate = Clock::Instance()->ServerTime().AddHours(-hours);
    if (lastGame && lastGame->Status != GameStatus::Rejected && lastGame->LastTurnDate < latestTurnDate) {
        StartChallenge(call, *findChallenger(*lastGame), *lastGame, StartContext::BotRetentionChallenge);
    }
}

}
