// Games with stricter rules, which only other clients ask for. Each player has a time limit and an
// overtime that costs points. Words may count until the opponent challenges them. The request's metadata
// selects both rules.
#include "base/enum_names.h"
#include "platform/foundation/api/records/game_lists.h"
#include "platform/foundation/errors.h"
#include "rules/board/api/common_exception.h"
#include "rules/board/game_options.h"
#include "rules/play/api/records/classic_parcels.h"
#include "rules/play/api/records/game_requests.h"
#include "rules/play/api/records/limit_parcels.h"
#include "server/games/board_games.h"
#include "server/games/mode.h"
#include "server/games/opponents.h"
#include "server/modes/blitz.h"

namespace Lexaro::Server {

static constexpr int SecondsToDoubtTheLastWord = 30;

// The rule that the request's metadata has for `key`, or nothing. Throws CommonException for an unknown name.
template <class E>
static std::optional<E> RequestedRule(const LexaroGameCreateRequest& request, const char* key) {
    const Text name = request.Metadata.Get(key);
    if (name.Empty()) return std::nullopt;
    auto kind = ParseEnum<E>(name.View());
    if (!kind) throw CommonException(Errors::Turns::InvalidStateTransition);
    return kind;
}

static void AddChallenges(GameDetailDto& game, TurnChallengeType type) {
    auto challenges = Make<TurnChallengeDataParcel>();
    challenges->TurnChallengeType = type;
    challenges->TurnChallengeGameOverWaitingTimeSeconds = SecondsToDoubtTheLastWord;
    game.Data.push_back(challenges);
    game.Config->Modules.push_back("TurnChallengeGameModule");
    GetParcelOrFail<ClassicLexaroDataParcel>(game.Data)->DoNotValidateWords = type != TurnChallengeType::Void;
}

static void AddOvertime(GameDetailDto& game, OverTimeType type) {
    auto clocks = Make<OverTimeDataParcel>();
    clocks->OverTimeType = type;
    clocks->TimeLimitSeconds = int(GetTimeLimit(type).TotalSeconds());
    game.Data.push_back(clocks);
    game.Config->Modules.push_back("OverTimeGameModule");
}

static Ref<Response> CreateChallengeGame(Call& call, const LexaroGameCreateRequest& request) {
    const auto challenges = RequestedRule<TurnChallengeType>(request, "TurnChallengeType");
    const auto overtime = RequestedRule<OverTimeType>(request, "OverTime");
    const auto players = FindPlayers(call, request, 2);
    auto game = NewBoardGame(request, players, GameMode::LEXARO_DOT_COM);
    // When the clocks run depends on how the players have met.
    game->StartContext =
        FindOpponent(players.back()) ? StartContext::BotChallengeRequested : StartContext::Random;
    GetParcelOrFail<GameHeaderDataParcel>(game->Data)->StartContext = game->StartContext;
    if (challenges) AddChallenges(*game, *challenges);
    if (overtime) AddOvertime(*game, *overtime);
    BeginGame(call, game);
    return SaveNewGame(call, game);
}

const Mode ChallengeGames{
    .GameMode = GameMode::LEXARO_DOT_COM,
    .Host = BoardGames,
    .LockKey = nullptr,
    .Create = CreateChallengeGame,
    .AdmitAction = AdmitTimedAction<Posted::WithChallenges>,
    .HandleTimeout = EndTurnOnTime,
    .UpdateProgress = DoNothing,
    .PayPlayers = PayForTurns,
};

}
