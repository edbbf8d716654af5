#include <gtest/gtest.h>

#include "metagame/api/records/inventory.h"
#include "modes/api/records/arena.h"
#include "platform/foundation/api/records/game_lists.h"
#include "platform/foundation/api/records/session.h"
#include "platform/foundation/common_service_factory.h"
#include "rules/modes/self_play/self_play.h"
#include "rules/modes/testing.h"
#include "rules/play/api/records/game.h"
#include "rules/play/api/records/game_over_actions.h"
#include "rules/play/api/records/game_requests.h"
#include "rules/play/api/records/showdown_parcels.h"
#include "rules/play/api/records/turn_actions.h"
#include "rules/words/bots/bot_move_helper.h"
#include "rules/words/word_dictionary_factory.h"
#include "server/core/testing.h"
#include "server/games/opponents.h"
#include "social/api/records/players.h"
#include "social/api/records/profile.h"

using namespace Lexaro;
using namespace Lexaro::Server::Testing;

TEST(Opponents, EachDifficultyHasItsOwnPracticePartner) {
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
        EXPECT_EQ(std::ranges::count(running, Lexaro::GameMode::MODERN, &GameDetailDto::GameMode), 1)
            << strength;
    }
    EXPECT_EQ(met.size(), 6u);
}

TEST(Opponents, ThinkForSomeSecondsAndMatchesPayAtTheEnd) {
    CommonServiceFactory::Register<IWordDictionaryFactory, WordDictionaryFactory>();
    for (auto mode : {Lexaro::GameMode::MODERN, Lexaro::GameMode::EXPRESS}) {
        SCOPED_TRACE(EnumName(mode));
        TestServer server;
        server.Set(
            "clock=2024-01-31T12:00:00Z&setting=opponents-seconds-a-word:[5,5]&setting=match-prizes-at-its-end:true");
        Client client(server);
        const int userId = client.Register("Alma")->Id;
        LexaroGameCreateRequest request;
        request.Locale = GameLocale::English_US;
        request.GameMode = mode;
        auto game = client.Post<GameDetailDto>("hxgame", request);
        ASSERT_TRUE(game);
        const std::string route = "hxgame/" + game->GameId.Str();
        auto take = [&](Ref<ActionBase> action, int by) {
            action->UserId = by;
            action->Id = Guid::New().ToString();
            ProcessEventsRequest turn;
            turn.Actions = {action};
            game = client.Post<GameDetailDto>(route, turn);
        };
        auto stars = [&] {
            auto owned =
                client.Get<LexaroInventoryResponse>("inventory/me/inventory/lexaro")->OwnedItems.Get("Stars");
            return owned ? owned->Count : 0;
        };

        auto word = Make<PlayTilesAction>();
        word->Tiles = BotMoveHelper::SuggestCurrentPlayerMaxMove(*game);
        take(word, userId);
        const int scored = game->Player(userId)->Score;
        EXPECT_GT(scored, 0);
        EXPECT_NE(game->CurrentPlayerId, userId);

        server.Set("clock=2024-01-31T12:00:04Z");
        EXPECT_NE(client.Get<GameDetailDto>(route)->CurrentPlayerId, userId);
        server.Set("clock=2024-01-31T12:00:06Z");
        EXPECT_EQ(client.Get<GameDetailDto>(route)->CurrentPlayerId, userId);

        EXPECT_EQ(stars(), 0);
        // The user of a ResignAction is the winner.
        take(Make<ResignAction>(), game->Players.at(1)->UserId);
        EXPECT_TRUE(game->IsGameOver());
        EXPECT_EQ(stars(), scored);
    }
}

TEST(Opponents, DoNotLoseOnTimeWhileTheServerIsIdle) {
    CommonServiceFactory::Register<IWordDictionaryFactory, WordDictionaryFactory>();
    TestServer server;
    server.Set("clock=2024-01-31T12:00:00Z&setting=opponents-seconds-a-word:[5,5]");
    Client client(server);
    const int userId = client.Register("Alma")->Id;
    LexaroGameCreateRequest request;
    request.Locale = GameLocale::English_US;
    request.GameMode = Lexaro::GameMode::BLITZ;
    auto game = client.Post<GameDetailDto>("hxgame", request);
    ASSERT_TRUE(game);
    const std::string route = "hxgame/" + game->GameId.Str();
    auto word = Make<PlayTilesAction>();
    word->Tiles = BotMoveHelper::SuggestCurrentPlayerMaxMove(*game);
    word->UserId = userId;
    word->Id = Guid::New().ToString();
    ProcessEventsRequest turn;
    turn.Actions = {word};
    ASSERT_NE(client.Post<GameDetailDto>(route, turn)->CurrentPlayerId, userId);

    server.Set("clock=2024-01-31T13:00:00Z");
    game = client.Get<GameDetailDto>(route);
    EXPECT_FALSE(game->IsGameOver());
    EXPECT_EQ(game->CurrentPlayerId, userId);

    server.Set("clock=2024-01-31T14:00:00Z");
    EXPECT_TRUE(client.Get<GameDetailDto>(route)->IsGameOver()) << "Alma's own time has run out";
}

namespace {

// A server with one player.
struct Alma : TestServer, Client {
    Alma() : Client(static_cast<TestServer&>(*this)), userId(Register("Alma")->Id) {}

    const int userId;

    // The player's running matches, as the client gets them when it opens.
    std::vector<Ref<GameDetailDto>> Running() {
        Post<OpenResponse>("device/open", OpenRequest());
        auto games = Post<HarbixGamesListResponse>("hxgame/list", LexaroGameListRequest())->Games;
        std::erase_if(games, [](auto& game) { return game->IsGameOver(); });
        return games;
    }
    Ref<GameDetailDto> Begin(StartContext context = {}, std::optional<int> against = {}) {
        LexaroGameCreateRequest request;
        request.Locale = GameLocale::English_US;
        request.GameMode = Lexaro::GameMode::MODERN;
        request.StartContext = context;
        auto opponent = Make<LexaroGameCreateOpponent>();
        opponent->OpponentUserId = against;
        if (against) request.SetOpponents({opponent});
        return Post<GameDetailDto>("hxgame", request);
    }
    // The user id of a computer player for practice.
    int Partner() {
        const auto bots = Get<BotGetResponse>("bots")->Bots;
        auto identityOf = [](auto& bot) { return bot->Identity; };
        return (*std::ranges::find(bots, BotIdentity::PRACTICE, identityOf))->UserId;
    }
    void GiveUp(const GameDetailDto& game, const Ref<GameOverAction>& over = Make<ResignAction>()) {
        over->UserId = Other(game);  // the winner
        over->Id = Guid::New().ToString();
        ProcessEventsRequest turn;
        turn.Actions = {over};
        EXPECT_TRUE(Post<GameDetailDto>("hxgame/" + game.GameId.Str(), turn)->IsGameOver());
    }
    int Other(const GameDetailDto& game) const {
        return game.Players.at(game.Players.at(0)->UserId == userId ? 1 : 0)->UserId;
    }
};

}

TEST(Opponents, ChallengeAPlayerWhoComesBackHoursLater) {
    CommonServiceFactory::Register<IWordDictionaryFactory, WordDictionaryFactory>();
    Alma alma;
    alma.Set("clock=2024-01-31T12:00:00Z&setting=hours-before-a-challenge:8");
    const int partner = alma.Partner();
    alma.Begin({}, partner);  // the next practice match replaces this one, so it never ends
    alma.GiveUp(*alma.Begin({}, partner));
    const auto game = alma.Begin();
    EXPECT_EQ(alma.Running().size(), 1u);
    alma.GiveUp(*game);

    EXPECT_EQ(alma.Running().size(), 0u);
    SetDefaultGameModeRequest plain;
    plain.GameMode = Lexaro::GameMode::CLASSIC;
    alma.Failure(HttpMethod::Put, "me/defaultgamemode", Server::Pack(plain));
    alma.Set("clock=2024-01-31T21:00:00Z");
    // The last opponent challenges Alma once. She declines after her second look.
    for (int time : {1, 2}) {
        const auto waiting = alma.Running();
        ASSERT_EQ(waiting.size(), 1u) << time;
        EXPECT_EQ(waiting[0]->GameMode, Lexaro::GameMode::CLASSIC);
        EXPECT_EQ(waiting[0]->CurrentPlayerId, alma.userId);
        EXPECT_GT(waiting[0]->Player(alma.Other(*waiting[0]))->Score, 0);
        if (time == 2) alma.GiveUp(*waiting[0], Make<RejectGameAction>());
    }
    alma.Set("clock=2024-02-01T21:00:00Z");
    EXPECT_TRUE(alma.Running().empty()) << "Alma has declined the last challenge";
}

TEST(Opponents, ANewPracticeGameKeepsAGroupMatchRunning) {
    Alma alma;
    const int partner = alma.Partner();
    LexaroGameCreateRequest::OpponentList others;
    for (int userId : {partner, -1}) {
        others.emplace_back(Make<LexaroGameCreateOpponent>())->OpponentUserId = userId;
    }
    LexaroGameCreateRequest ofThree;
    ofThree.GameMode = Lexaro::GameMode::MODERN;
    ofThree.SetOpponents(others);

    alma.Begin({}, partner);
    ASSERT_TRUE(alma.Post<GameDetailDto>("hxgame", ofThree));
    EXPECT_EQ(alma.Running().size(), 2u);
    alma.Begin({}, partner);
    EXPECT_EQ(alma.Running().size(), 2u);
}

TEST(Opponents, AskForNoRematchIfANewPlayerResigns) {
    CommonServiceFactory::Register<IWordDictionaryFactory, WordDictionaryFactory>();
    Alma alma;
    alma.GiveUp(*alma.Begin(StartContext::FTUEForcedBotPlayGameV2));
    const auto challenges = alma.Running();
    ASSERT_EQ(challenges.size(), 1u);

    const int challenger = alma.Other(*challenges[0]);
    const auto week = alma.Get<SocialLeaderboardResponse>("socialleaderboard/current")->Main->Items;
    const auto placed = std::ranges::find(week, challenger, [](auto& item) { return item->User->UserId; });
    ASSERT_NE(placed, week.end());
    EXPECT_EQ((*placed)->Score, challenges[0]->Player(challenger)->Score)
        << "The challenger's first word counts like the others";

    alma.GiveUp(*challenges[0]);
    EXPECT_TRUE(alma.Running().empty());
}

TEST(Opponents, PickedAtRandomMatchThePlayersSkill) {
    TestServer server;
    for (int level : {1, 40}) {
        Client client(server);
        client.Register(Concat("Alma", level));
        client.ReachLevel(level);
        LexaroGameCreateRequest request;
        request.GameMode = Lexaro::GameMode::MODERN;
        for (int running = 0; running < 9; ++running) {
            const int rival = client.Post<GameDetailDto>("hxgame", request)->Players.at(1)->UserId;
            EXPECT_LT(client.Get<ProfileResponse>(Concat("profile/get/", rival))
                          ->Profile->Stats->UserStats.Get("Elo"),
                300)
                << running;
        }
    }
}

TEST(Opponents, AreOnlineForPlayersOfTheHighestLevel) {
    TestServer server;
    server.Set("clock=2024-01-31T12:00:00Z");
    Client client(server);
    client.Register("Alma");
    client.ReachLevel(200);
    const auto bots = client.Get<BotGetResponse>("bots")->Bots;
    for (auto& bot : bots) {
        EXPECT_GT(client.Get<ProfileResponse>(Concat("profile/get/", bot->UserId))->Profile->LastSeen,
            DateTime(2024, 1, 31, 11, 59))
            << bot->UserId;
    }
}

TEST(Opponents, PickedAtRandomVaryAndNeverComeTwiceInARow) {
    // Amina plays like a beginner, and Priya far better.
    static constexpr int amina = 12, priya = 19;
    Alma alma;
    std::map<int, int> met;
    for (int last = 0, i = 0; i < 40; ++i) {
        const auto game = alma.Begin();
        const int rival = alma.Other(*game);
        EXPECT_NE(last, rival);
        last = rival;
        ++met[rival];
        alma.GiveUp(*game);
        alma.Get<GameDetailDto>(Concat("hxgame/", game->GameId, "/showgameresults"));
    }

    EXPECT_GE(met.size(), 6u);
    EXPECT_GT(met[amina], met[priya]);
}

// Before a match, players read in the opponent's profile how many points a word brings on average.
TEST(Opponents, MakeAsManyPointsAWordAsTheirProfilesSay) {
    RegisterRules();
    TestServer server;
    Client client(server);
    client.Register("Alma");
    for (int userId : {31, 18, 20}) {
        auto& skill = Server::SkillOf(userId);
        const Text mind = skill.Mind.Empty() ? skill.AsPerson() : skill.Mind;
        const std::array opponents{MakeMind("person 0.6"), MakeMind(mind)};
        double points = 0, words = 0;
        for (int seed = 1; seed <= 4; ++seed) {
            const auto game = SelfPlay::Play("classic", GameLocale::English_US, seed, opponents).game;
            for (auto& action : GetParcelOrFail<GameRulesDataParcel>(game->Data)->Actions) {
                auto play = action.As<PlayTilesAction>();
                if (play && play->UserId == game->Players[1]->UserId) {
                    points += play->Score();
                    ++words;
                }
            }
        }

        const auto profile = client.Get<ProfileResponse>(Concat("profile/get/", userId))->Profile;
        EXPECT_NEAR(profile->Stats->UserStats.Get("Words.AverageScore"), points / words, 2.5)
            << profile->Name;
    }
}

TEST(Opponents, PassIfTheGameHasNoBoard) {
    GameDetailDto game;
    game.CurrentPlayerId = 31;
    game.Players = {Make<PlayerStateBase>()};
    game.Players[0]->UserId = 31;
    game.Data = {Make<ShowdownDataParcel>()};  // has no board
    EXPECT_TRUE(Server::ChooseAction(game).Is<PassTurnAction>());
    Server::NoteEnd(game);
}

TEST(Opponents, AreRefusedWithoutASkillOrWithAMisspeltMind) {
    auto attempt = [](const char* file) { Server::TrySkills(*FromJson<Server::Cast>(file, true)); };
    EXPECT_NO_THROW(attempt(R"({"Opponents": [{"Skill": {"Choice": 1, "Mind": "phased-grandmaster"}}]})"));
    for (auto* slip :
        {R"({"Opponents": [{}]})", R"({"Residents": [{"Skill": {"Mind": "phased-grandmster"}}]})",
            R"({"Difficulties": {"HARD": null}})"}) {
        EXPECT_THROW(attempt(slip), Exception) << slip;
    }
}
