// A fixture for tests in which players lay words:
//
//   struct LongWords : PlayingTest {};
//
//   TEST_F(LongWords, PayOnSundays) {
//       Client ann(server);
//       ann.Register();
//       server.Set("clock=2027-03-14T12:00:00Z");
//       auto game = Play(ann, Begin(ann));
#pragma once
#include <gtest/gtest.h>

#include "platform/foundation/common_service_factory.h"
#include "rules/play/api/records/game.h"
#include "rules/play/api/records/game_requests.h"
#include "rules/play/api/records/player_actions.h"
#include "rules/play/api/records/turn_actions.h"
#include "rules/words/bots/bot_move_helper.h"
#include "rules/words/word_dictionary_factory.h"
#include "server/core/testing.h"

namespace Lexaro::Server::Testing {

struct PlayingTest : testing::Test {
    PlayingTest() {
        CommonServiceFactory::Register<IWordDictionaryFactory, WordDictionaryFactory>();
        server.Set("clock=2027-03-10T12:00:00Z&seed=5&setting=opponents-seconds-a-word:[0,0]");
    }

    static Ref<GameDetailDto> Begin(const Client& client, std::vector<int> opponents = {},
        std::optional<::Lexaro::GameMode> mode = {}, ::Lexaro::StartContext context = {}) {
        LexaroGameCreateRequest request;
        request.GameMode = mode;
        request.StartContext = context;
        request.Locale = GameLocale::English_US;
        LexaroGameCreateRequest::OpponentList others;
        for (int userId : opponents) {
            others.emplace_back(Make<LexaroGameCreateOpponent>())->OpponentUserId = userId;
        }
        if (!others.empty()) request.SetOpponents(others);
        return client.Post<GameDetailDto>("hxgame", request);
    }
    // Plays the best word, or passes. Returns the match after the computer players have answered.
    static Ref<GameDetailDto> Play(const Client& client, const Ref<GameDetailDto>& game) {
        auto play = Make<PlayTilesAction>();
        play->Tiles = BotMoveHelper::SuggestCurrentPlayerMaxMove(*game);
        return Post(client, *game, game->CurrentPlayerId,
            play->Tiles.empty() ? Ref<ActionBase>(Make<PassTurnAction>()) : play);
    }
    static Ref<GameDetailDto> Post(
        const Client& client, const GameDetailDto& game, int userId, Ref<ActionBase> action) {
        action->UserId = userId;
        action->Id = Guid::New().ToString();
        ProcessEventsRequest turn;
        turn.Actions = {action};
        return Take(client, game, turn);
    }
    // Sends the turn. Returns the match as it is then, or null if the server has refused the turn.
    static Ref<GameDetailDto> Take(
        const Client& client, const GameDetailDto& game, const ProcessEventsRequest& turn) {
        const std::string route = "hxgame/" + game.GameId.Str();
        return client.Post<GameDetailDto>(route, turn) ? client.Get<GameDetailDto>(route) : nullptr;
    }

    TestServer server;
};

}
