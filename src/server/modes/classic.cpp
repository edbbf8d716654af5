// Games against other players: classic ones, and modern ones with boosts.
#include "rules/play/api/records/game_requests.h"
#include "server/games/board_games.h"
#include "server/games/mode.h"
#include "server/social/chat.h"

namespace Lexaro::Server {

static constexpr size_t MostPlayers = 4;

static Ref<Response> CreateClassic(Call& call, const LexaroGameCreateRequest& request) {
    auto game = NewBoardGame(request, FindPlayers(call, request, MostPlayers), GameMode::CLASSIC);
    BeginGame(call, game);
    return KeepGame(call, game);
}

static Ref<Response> CreateModern(Call& call, const LexaroGameCreateRequest& request) {
    auto game = NewModernGame(request, FindPlayers(call, request, MostPlayers));
    BeginGame(call, game);
    return KeepGame(call, game);
}

static void PayAndTellChat(Call& call, GameDetailDto& game) {
    PayWithBox(call, game);
    NoteResultInChat(call.database, game);
}

const Mode ClassicGames{
    .GameMode = GameMode::CLASSIC,
    .KeptBy = BoardGames,
    .Lock = nullptr,
    .Create = CreateClassic,
    .WhyRefused = WhyRefusedOnBoard<Posted::OnBoards>,
    .RunOut = NeverRunsOut,
    .Follow = NothingFollows,
    .Pay = PayAndTellChat,
};

const Mode ModernGames{
    .GameMode = GameMode::MODERN,
    .KeptBy = BoardGames,
    .Lock = nullptr,
    .Create = CreateModern,
    .WhyRefused = WhyRefusedOnBoard<Posted::WithBoosts>,
    .RunOut = NeverRunsOut,
    .Follow = NothingFollows,
    .Pay = PayAndTellChat,
};

}
