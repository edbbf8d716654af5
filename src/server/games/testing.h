// A fixture for tests in which players lay words:
//
//   struct LongWords : PlayingTest {};
//
//   TEST_F(LongWords, PayOnSundays) {
//       const Player ann(server, "Annabel");
//       server.Set("clock=2027-03-14T12:00:00Z");
//       auto game = PlayBestWord(ann, BeginMatch(ann));
#pragma once
#include <gtest/gtest.h>

#include "platform/foundation/common_service_factory.h"
#include "rules/play/api/records/game.h"
#include "rules/play/api/records/game_over_actions.h"
#include "rules/play/api/records/game_requests.h"
#include "rules/play/api/records/player_actions.h"
#include "rules/words/word_dictionary_factory.h"
#include "server/core/match_testing.h"

namespace Lexaro::Server::Testing {

struct PlayingTest : testing::Test {
    PlayingTest() {
        CommonServiceFactory::Register<IWordDictionaryFactory, WordDictionaryFactory>();
        server.Set("clock=2027-03-10T12:00:00Z&seed=5&setting=opponents-seconds-a-word:[0,0]");
    }

    static Ref<GameDetailDto> BeginMatch(const Client& client, std::vector<int> opponents = {},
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
    static Ref<GameDetailDto> PlayBestWord(const Client& client, const Ref<GameDetailDto>& game) {
        return SendTurn(client, *game, BestTurn(*game));
    }
    static Ref<GameDetailDto> Resign(const Client& client, const GameDetailDto& game, int winnerId) {
        return Post(client, game, winnerId, Make<ResignAction>());
    }
    // `userId` is the player who acts. If the action ends the match, it is the winner.
    static Ref<GameDetailDto> Post(
        const Client& client, const GameDetailDto& game, int userId, Ref<ActionBase> action) {
        action->UserId = userId;
        action->Id = Guid::New().ToString();
        ProcessEventsRequest turn;
        turn.Actions = {action};
        return SendTurn(client, game, turn);
    }
    // Sends the turn. Returns the match as it is then, or null if the server has refused the turn.
    static Ref<GameDetailDto> SendTurn(
        const Client& client, const GameDetailDto& game, const ProcessEventsRequest& turn) {
        const std::string route = "hxgame/" + game.GameId.Str();
        return client.Post<GameDetailDto>(route, turn) ? client.Get<GameDetailDto>(route) : nullptr;
    }

    TestServer server;
};

}
