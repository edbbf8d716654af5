// Games against other players: classic ones, and modern ones with boosts.
#include "rules/play/api/records/game_requests.h"
#include "server/games/board_games.h"
#include "server/games/mode.h"
#include "server/social/chat.h"

namespace Lexaro::Server {

// The limit that both kinds of game here pass to FindPlayers. Coached games and challenge games
// pass 2.
static constexpr size_t MaxPlayers = 4;

static Ref<Response> CreateClassic(Call& call, const LexaroGameCreateRequest& request) {
    auto game = NewBoardGame(request, FindPlayers(call, request, MaxPlayers), GameMode::CLASSIC);
    BeginGame(call, game);
    // The result of saving is the response, so whatever BeginGame does to the game has to happen
    // before.
    return SaveNewGame(call, game);
}

static Ref<Response> CreateModern(Call& call, const LexaroGameCreateRequest& request) {
    auto game = NewModernGame(request, FindPlayers(call, request, MaxPlayers));
    BeginGame(call, game);
    return SaveNewGame(call, game);
}

// Serves both modes below. The result is posted last, from the game as the payment has left it.
static void PayAndPostResult(Call& call, GameDetailDto& game) {
    PayForTurnsAndWin(call, game);
    PostResultInChat(call.database, game);
}

// Timeouts are ignored here, whereas ChallengeGames ends the turn.
const Mode ClassicGames{
    .GameMode = GameMode::CLASSIC,
    .Host = BoardGames,
    .LockKey = nullptr,
    .Create = CreateClassic,
    .AdmitAction = AdmitBoardAction<Posted::OnBoards>,
    .HandleTimeout = IgnoreTimeout,
    .UpdateProgress = DoNothing,
    .PayPlayers = PayAndPostResult,
};

// Differs from ClassicGames only in its GameMode, in Create and in the Posted value for
// AdmitBoardAction.
const Mode ModernGames{
    .GameMode = GameMode::MODERN,
    .Host = BoardGames,
    .LockKey = nullptr,
    .Create = CreateModern,
    .AdmitAction = AdmitBoardAction<Posted::WithBoosts>,
    .HandleTimeout = IgnoreTimeout,
    .UpdateProgress = DoNothing,
    .PayPlayers = PayAndPostResult,
};

}
