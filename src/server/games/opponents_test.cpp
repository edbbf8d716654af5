#include <gtest/gtest.h>

#include "platform/foundation/api/records/game_lists.h"
#include "rules/play/api/records/game.h"
#include "rules/play/api/records/game_requests.h"
#include "server/core/testing.h"
#include "social/api/records/profile.h"

using namespace Lexaro;
using namespace Lexaro::Server::Testing;

TEST(Opponents, EachStrengthHasAPartnerOfItsOwnAndThereIsOneGameOfPracticeAtATime) {
    TestServer server;
    Client client(server);
    client.Register("Alma");
    auto partners = client.Get<BotGetResponse>("bots")->Bots;
    std::erase_if(partners, [](auto& bot) { return bot->Identity != BotIdentity::PRACTICE; });
    ASSERT_GE(partners.size(), 6u);

    std::set<int> met;
    for (auto* strength : {"BEGINNER", "EASY", "MEDIUM", "HARD", "MASTER", "GRANDMASTER"}) {
        LexaroGameCreateRequest request;
        request.GameMode = Lexaro::GameMode::MODERN;
        request.DifficultyKey = strength;
        auto opponent = Make<LexaroGameCreateOpponent>();
        opponent->OpponentUserId = partners[0]->UserId;
        request.SetOpponents({opponent});
        auto game = client.Post<GameDetailDto>("hxgame", request);
        ASSERT_TRUE(game) << strength;
        met.insert(game->Players.at(1)->UserId);
        LexaroGameListRequest all;
        auto running = client.Post<HarbixGamesListResponse>("hxgame/list", all)->Games;
        EXPECT_EQ(std::ranges::count(running, Lexaro::GameMode::MODERN, &GameDetailDto::GameMode), 1) << strength;
    }
    EXPECT_EQ(met.size(), 6u);
}
