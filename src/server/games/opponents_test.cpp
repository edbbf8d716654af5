/*
 * Tests the computer players from two sides. Most tests act as a client: they send requests to a
 * TestServer, move its clock instead of waiting, and look at the games and profiles that come
 * back. The others call ChooseAction, SkillOf or CheckCast directly, without asking the server for
 * a match. The struct Alma joins a server and one player for the tests that begin, list and give
 * up several matches. Tests in which words are played register the dictionaries or rules first.
 */
#include <gtest/gtest.h>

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
#include "rules/play/game_progress_manager.h"
#include "rules/words/word_dictionary_factory.h"
#include "server/core/match_testing.h"
#include "server/games/board_games.h"
#include "server/games/opponents.h"
#include "server/players/accounts.h"
#include "server/players/statistics.h"
#include "social/api/records/players.h"
#include "social/api/records/profile.h"

using namespace Lexaro;
using namespace Lexaro::Server::Testing;

TEST(Opponents, EachDifficultyHasItsOwnPracticePartner) {
    TestServer server;
    const Player alma(server, "Alma");
    auto partners = alma.Get<BotGetResponse>("bots")->Bots;
    std::erase_if(partners, [](auto& bot) { return bot->Identity != BotIdentity::PRACTICE; });
    ASSERT_GE(partners.size(), 6u);

    std::set<int> opponents;
    for (auto* strength : {"BEGINNER", "EASY", "MEDIUM", "HARD", "MASTER", "GRANDMASTER"}) {
        LexaroGameCreateRequest request;
        request.GameMode = Lexaro::GameMode::MODERN;
        request.DifficultyKey = strength;
        auto opponent = Make<LexaroGameCreateOpponent>();
        // Each request names the same partner, so six different opponents at the end show that
        // DifficultyKey decides who plays.
        opponent->OpponentUserId = partners[0]->UserId;
        request.SetOpponents({opponent});
        auto game = alma.Post<GameDetailDto>("hxgame", request);
        ASSERT_TRUE(game) << strength;
        opponents.insert(game->Players.at(1)->UserId);
        // The list is read after each new game, so a practice match that is left over shows at the
        // difficulty where it happens.
        auto games = alma.Post<HarbixGamesListResponse>("hxgame/list", LexaroGameListRequest())->Games;
        EXPECT_EQ(std::ranges::count(games, Lexaro::GameMode::MODERN, &GameDetailDto::GameMode), 1)
            << strength << ": A new practice game replaces the last one";
    }
    EXPECT_EQ(opponents.size(), 6u);
}

TEST(Opponents, ThinkForSomeSecondsAndMatchesPayAtTheEnd) {
    CommonServiceFactory::Register<IWordDictionaryFactory, WordDictionaryFactory>();
    for (auto mode : {Lexaro::GameMode::MODERN, Lexaro::GameMode::EXPRESS}) {
        SCOPED_TRACE(EnumName(mode));
        TestServer server;
        // The range from 5 to 5 leaves nothing to chance: the opponent takes exactly five seconds.
        // So it must still be on turn at 12:00:04, and must have played by 12:00:06.
        server.Set(
            "clock=2024-01-31T12:00:00Z&setting=opponents-seconds-a-word:[5,5]&setting=match-prizes-at-its-end:true");
        const Player alma(server, "Alma");
        LexaroGameCreateRequest request;
        request.Locale = GameLocale::English_US;
        request.GameMode = mode;
        auto game = alma.Post<GameDetailDto>("hxgame", request);
        ASSERT_TRUE(game);
        const std::string route = "hxgame/" + game->GameId.Str();

        game = alma.Post<GameDetailDto>(route, BestTurn(*game));
        // Keeps the points of Alma's only word, because the Stars paid at the end must equal them,
        // even though she resigns and loses.
        const int score = game->Player(alma.userId)->Score;
        EXPECT_GT(score, 0);
        EXPECT_NE(game->CurrentPlayerId, alma.userId);

        server.Set("clock=2024-01-31T12:00:04Z");
        EXPECT_NE(alma.Get<GameDetailDto>(route)->CurrentPlayerId, alma.userId);
        server.Set("clock=2024-01-31T12:00:06Z");
        EXPECT_EQ(alma.Get<GameDetailDto>(route)->CurrentPlayerId, alma.userId);

        // Nothing may be paid while the match is running. Without this check, a prize paid after
        // each word would pass as well.
        EXPECT_EQ(alma.OwnedCount("Stars"), 0);
        auto resignation = Make<ResignAction>();
        resignation->UserId = game->Players.at(1)->UserId;  // the winner
        resignation->Id = Guid::New().ToString();
        ProcessEventsRequest end;
        end.Actions = {resignation};
        EXPECT_TRUE(alma.Post<GameDetailDto>(route, end)->IsGameOver());
        EXPECT_EQ(alma.OwnedCount("Stars"), score);
    }
}

TEST(Opponents, DoNotLoseOnTimeWhileTheServerIsIdle) {
    CommonServiceFactory::Register<IWordDictionaryFactory, WordDictionaryFactory>();
    TestServer server;
    server.Set("clock=2024-01-31T12:00:00Z&setting=opponents-seconds-a-word:[5,5]");
    const Player alma(server, "Alma");
    LexaroGameCreateRequest request;
    request.Locale = GameLocale::English_US;
    request.GameMode = Lexaro::GameMode::BLITZ;
    auto game = alma.Post<GameDetailDto>("hxgame", request);
    ASSERT_TRUE(game);
    const std::string route = "hxgame/" + game->GameId.Str();
    ASSERT_NE(alma.Post<GameDetailDto>(route, BestTurn(*game))->CurrentPlayerId, alma.userId);

    // An hour passes without a request for this game. The opponent's word must count as played
    // after its five seconds, not after the hour, or its time would have run out in BLITZ.
    server.Set("clock=2024-01-31T13:00:00Z");
    game = alma.Get<GameDetailDto>(route);
    EXPECT_FALSE(game->IsGameOver());
    EXPECT_EQ(game->CurrentPlayerId, alma.userId);

    server.Set("clock=2024-01-31T14:00:00Z");
    EXPECT_TRUE(alma.Get<GameDetailDto>(route)->IsGameOver()) << "Alma's own time has run out";
}

namespace {

// A server with one player.
struct Alma : TestServer, Player {
    // The server has to be the first base: bases are made in the order of their declaration, and
    // Player already needs a running server to join.
    Alma() : Player(static_cast<TestServer&>(*this), "Alma") {}

    // Opens the client, and returns the player's running matches.
    std::vector<Ref<GameDetailDto>> LoadRunningGames() {
        // Opening the client is what can bring a challenge, so it has to come before the list is
        // fetched. Each call therefore counts as one visit of the player.
        Post<OpenResponse>("device/open", OpenRequest());
        auto games = Post<HarbixGamesListResponse>("hxgame/list", LexaroGameListRequest())->Games;
        // The list can also hold matches that have ended.
        std::erase_if(games, [](auto& game) { return game->IsGameOver(); });
        return games;
    }
    // Without an opponent, the server picks one.
    Ref<GameDetailDto> BeginGame(StartContext context = {}, std::optional<int> opponentId = {}) {
        LexaroGameCreateRequest request;
        request.Locale = GameLocale::English_US;
        request.GameMode = Lexaro::GameMode::MODERN;
        request.StartContext = context;
        auto opponent = Make<LexaroGameCreateOpponent>();
        opponent->OpponentUserId = opponentId;
        // The opponent is sent only if an id was given; otherwise the request has no opponents at
        // all, which is how it asks for a random one.
        if (opponentId) request.SetOpponents({opponent});
        return Post<GameDetailDto>("hxgame", request);
    }
    // The user id of a computer player for practice.
    int PracticePartner() {
        const auto bots = Get<BotGetResponse>("bots")->Bots;
        auto identityOf = [](auto& bot) { return bot->Identity; };
        // Relies on the server having a practice partner, since the result of the search is used
        // without a check.
        return (*std::ranges::find(bots, BotIdentity::PRACTICE, identityOf))->UserId;
    }
    // The default makes a new ResignAction for each call, which matters because the action is
    // changed here. Other ways to end a match can be passed in, such as a RejectGameAction to
    // decline a challenge.
    void GiveUp(const GameDetailDto& game, const Ref<GameOverAction>& over = Make<ResignAction>()) {
        over->UserId = OpponentIn(game);  // the winner
        over->Id = Guid::New().ToString();
        ProcessEventsRequest turn;
        turn.Actions = {over};
        EXPECT_TRUE(Post<GameDetailDto>("hxgame/" + game.GameId.Str(), turn)->IsGameOver());
    }
    // Works only for matches of two. The player can be at either place, so it looks at who is
    // first instead of relying on the order.
    int OpponentIn(const GameDetailDto& game) const {
        return game.Players.at(game.Players.at(0)->UserId == userId ? 1 : 0)->UserId;
    }
};

}

TEST(Opponents, ChallengeAPlayerWhoComesBackHoursLater) {
    CommonServiceFactory::Register<IWordDictionaryFactory, WordDictionaryFactory>();
    Alma alma;
    alma.Set("clock=2024-01-31T12:00:00Z&setting=hours-before-a-challenge:8");
    const int partner = alma.PracticePartner();
    alma.BeginGame({}, partner);  // the next practice match replaces this one, so it never ends
    alma.GiveUp(*alma.BeginGame({}, partner));
    const auto game = alma.BeginGame();
    // Only the match against the random opponent is left: of the two practice matches, the first
    // was replaced and the second given up.
    EXPECT_EQ(alma.LoadRunningGames().size(), 1u);
    alma.GiveUp(*game);

    // No time has passed since the last turn, so opening the client must not bring a challenge
    // yet.
    EXPECT_EQ(alma.LoadRunningGames().size(), 0u);
    SetDefaultGameModeRequest preference;
    // BeginGame asks for MODERN, so a challenge in CLASSIC can only come from this preference and
    // not from the mode of the last match.
    preference.GameMode = Lexaro::GameMode::CLASSIC;
    alma.Send(HttpMethod::Put, "me/defaultgamemode", Server::Pack(preference));
    // Nine hours after the last match, and so past the eight hours of the setting.
    alma.Set("clock=2024-01-31T21:00:00Z");
    // The last opponent challenges Alma once. She declines at her second visit.
    for (int visit : {1, 2}) {
        // The second visit must find the same single challenge, not another one on top of it.
        const auto challenges = alma.LoadRunningGames();
        ASSERT_EQ(challenges.size(), 1u) << visit;
        EXPECT_EQ(challenges[0]->GameMode, Lexaro::GameMode::CLASSIC);
        EXPECT_EQ(challenges[0]->CurrentPlayerId, alma.userId);
        // The challenger has already played its first word, so Alma finds points on the board and
        // is on turn herself.
        EXPECT_GT(challenges[0]->Player(alma.OpponentIn(*challenges[0]))->Score, 0);
        if (visit == 2) alma.GiveUp(*challenges[0], Make<RejectGameAction>());
    }
    // Another 24 hours are well past the eight of the setting, so only the declined challenge can
    // be what keeps a new one away.
    alma.Set("clock=2024-02-01T21:00:00Z");
    EXPECT_TRUE(alma.LoadRunningGames().empty()) << "Alma has declined the last challenge";
}

TEST(Opponents, ANewPracticeGameKeepsAGroupMatchRunning) {
    Alma alma;
    const int partner = alma.PracticePartner();
    LexaroGameCreateRequest::OpponentList others;
    for (int userId : {partner, -1}) {
        others.emplace_back(Make<LexaroGameCreateOpponent>())->OpponentUserId = userId;
    }
    LexaroGameCreateRequest ofThree;
    ofThree.GameMode = Lexaro::GameMode::MODERN;
    ofThree.SetOpponents(others);

    alma.BeginGame({}, partner);
    ASSERT_TRUE(alma.Post<GameDetailDto>("hxgame", ofThree));
    // The practice match and the match of three run side by side: beginning the group match has
    // replaced nothing.
    EXPECT_EQ(alma.LoadRunningGames().size(), 2u);
    alma.BeginGame({}, partner);
    // Still two, because the new practice match took the place of the old one. If the group match
    // were replaced as well, only one would be left.
    EXPECT_EQ(alma.LoadRunningGames().size(), 2u);
}

TEST(Opponents, AskForNoRematchIfANewPlayerResigns) {
    CommonServiceFactory::Register<IWordDictionaryFactory, WordDictionaryFactory>();
    Alma alma;
    alma.GiveUp(*alma.BeginGame(StartContext::FTUEForcedBotPlayGameV2));
    // Resigning the first match doesn't keep the challenge away: it is there as soon as the client
    // opens again.
    const auto challenges = alma.LoadRunningGames();
    ASSERT_EQ(challenges.size(), 1u);

    const int challenger = alma.OpponentIn(*challenges[0]);
    const auto board = alma.Get<SocialLeaderboardResponse>("socialleaderboard/current")->Main->Items;
    const auto entry = std::ranges::find(board, challenger, [](auto& item) { return item->User->UserId; });
    // Stops the test here if the challenger isn't on the board, because the next check reads the
    // entry.
    ASSERT_NE(entry, board.end());
    EXPECT_EQ((*entry)->Score, challenges[0]->Player(challenger)->Score)
        << "The challenger's first word counts like the others";

    alma.GiveUp(*challenges[0]);
    EXPECT_TRUE(alma.LoadRunningGames().empty());
}

TEST(Opponents, StayWeakInANewPlayersFirstMatch) {
    static constexpr int carla = 31, newPlayer = 1000;
    static constexpr int maxScore = 14;  // with Carla's skill, -0.7 (rules/words/bots/person.h)
    RegisterRules();
    LexaroGameCreateRequest request;
    request.Locale = GameLocale::English_US;
    request.StartContext = StartContext::FTUEForcedBotPlayGameV2;
    // One hand could be harmless by luck, so forty are tried. The seed is set before the racks are
    // dealt, which lets a failure be repeated from the number in its message.
    for (int seed = 1; seed <= 40; ++seed) {
        const auto game = Server::NewBoardGame(request, {carla, newPlayer}, Lexaro::GameMode::CLASSIC);
        GetParcelOrFail<GameHeaderDataParcel>(game->Data)->RandomSeed = seed;
        Server::DealRacks(game, request.Locale);
        HxGameProgressManager manager(game);
        manager.Init(DictionaryManager::ForLocale(request.Locale));
        // Asks for the move directly and lets the manager carry it out, because the score changes
        // only when the action is processed.
        manager.ProcessAction(Server::ChooseAction(*game));
        EXPECT_LE(game->Player(carla)->Score, maxScore) << seed;
    }
}

TEST(Opponents, PickedAtRandomMatchThePlayersSkill) {
    TestServer server;
    struct {
        int level, elo;
        int leastRivalElo, mostRivalElo;
    } cases[] = {{1, 0, -400, 300}, {40, 0, -400, 300}, {40, 2000, 0, 400}};
    // The first two cases differ only in level and expect the same range, so the level must not
    // matter. The third differs from the second only in Elo, and its range moves up from -400 to
    // 300 to 0 to 400.
    for (auto& [level, elo, leastRivalElo, mostRivalElo] : cases) {
        SCOPED_TRACE(Concat("level ", level, ", Elo ", elo));
        // Level 40 comes twice, so the name needs the Elo too: Alma40x0 and Alma40x2000 are
        // different players.
        const Player alma(server, Concat("Alma", level, 'x', elo));
        alma.ReachLevel(level);
        {
            // Writes the Elo straight into the server's file. The braces end the use of the
            // database before the next requests go to the server.
            Server::Database database(server.Folder() / "server.db");
            const auto profile = Server::FindProfile(database, alma.userId);
            profile->Stats->UserStats.Set(Server::EloKey, elo);
            Server::SaveProfile(database, *profile);
        }
        LexaroGameCreateRequest request;
        request.GameMode = Lexaro::GameMode::MODERN;
        // None of these matches is ended, so the range must also hold while up to eight others are
        // running.
        for (int running = 0; running < 9; ++running) {
            const int rival = alma.Post<GameDetailDto>("hxgame", request)->Players.at(1)->UserId;
            const auto profile = alma.Get<ProfileResponse>(Concat("profile/get/", rival))->Profile;
            const int rivalElo = profile->Stats->UserStats.Get(Server::EloKey);
            EXPECT_GE(rivalElo, leastRivalElo) << running;
            EXPECT_LE(rivalElo, mostRivalElo) << running;
        }
    }
}

TEST(Opponents, AreOnlineForPlayersOfTheHighestLevel) {
    TestServer server;
    server.Set("clock=2024-01-31T12:00:00Z");
    const Player alma(server, "Alma");
    alma.ReachLevel(200);
    const auto bots = alma.Get<BotGetResponse>("bots")->Bots;
    for (auto& bot : bots) {
        // The clock stands at 12:00, so each of them must have been seen within the last minute.
        EXPECT_GT(alma.Get<ProfileResponse>(Concat("profile/get/", bot->UserId))->Profile->LastSeen,
            DateTime(2024, 1, 31, 11, 59))
            << bot->UserId;
    }
}

TEST(Opponents, PickedAtRandomVaryAndNeverComeTwiceInARow) {
    // Amina plays like a beginner, and Priya far better.
    static constexpr int amina = 12, priya = 19;
    Alma alma;
    std::map<int, int> matchesByRival;
    // No computer player has the id 0, since CheckCast refuses it, so the first comparison holds
    // for any rival.
    int lastRival = 0;
    for (int match = 0; match < 40; ++match) {
        const auto game = alma.BeginGame();
        const int rival = alma.OpponentIn(*game);
        EXPECT_NE(rival, lastRival);
        lastRival = rival;
        ++matchesByRival[rival];
        alma.GiveUp(*game);
        alma.Get<GameDetailDto>(Concat("hxgame/", game->GameId, "/showgameresults"));
    }

    EXPECT_GE(matchesByRival.size(), 6u);
    // Alma is new, so weak rivals should come more often. A rival she never met counts as 0 here,
    // so Amina must come at least once, while Priya may stay away.
    EXPECT_GT(matchesByRival[amina], matchesByRival[priya]);
}

// Before a match, players read in the opponent's profile how many points a word brings on average.
TEST(Opponents, MakeAsManyPointsAWordAsTheirProfilesSay) {
    RegisterRules();
    TestServer server;
    const Player alma(server, "Alma");
    for (int userId : {31, 18, 20}) {
        auto& skill = Server::SkillOf(userId);
        // The same choice as the server makes for a match of two after a player's first games: the
        // player's own mind, or PersonMind() if there is none.
        const Text mind = skill.Mind.Empty() ? skill.PersonMind() : skill.Mind;
        // The second one is measured. The first is the same for all three, so that their averages
        // can be compared.
        const std::array opponents{MakeMind("person 0.6"), MakeMind(mind)};
        double points = 0, words = 0;
        for (int seed = 1; seed <= 12; ++seed) {
            const auto game = SelfPlay::Play("classic", GameLocale::English_US, seed, opponents).game;
            for (auto& action : GetParcelOrFail<GameRulesDataParcel>(game->Data)->Actions) {
                // Only words that were laid count. Passes and other actions are left out, so they
                // don't lower the average.
                auto play = action.As<PlayTilesAction>();
                if (play && play->UserId == game->Players[1]->UserId) {
                    points += play->Score();
                    ++words;
                }
            }
        }

        const auto profile = alma.Get<ProfileResponse>(Concat("profile/get/", userId))->Profile;
        // With 240 points from 12 words the average is 20, and the profile may say 17.5 to 22.5. A
        // skill that is changed so that it leaves this range needs a new number in the profile.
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
    // Whatever goes wrong while a move is chosen must end in a pass and not reach the caller.
    EXPECT_TRUE(Server::ChooseAction(game).Is<PassTurnAction>());
    // There is no other player to compare with, and the call only has to return without throwing.
    Server::LearnFromResult(game);
}

TEST(Opponents, AreRefusedIfSomethingIsMissingMisspeltOrCopied) {
    const char* file = R"({
        "Difficulties": {"HARD": {"Choice": 0.9}}, "Crowd": ["Pip"],
        "Opponents": [{"UserId": 1, "Name": "Mira", "Identity": "PRACTICE", "Strength": "HARD", "Skill": {}}],
        "Residents": [{"UserId": 2, "Name": "Kerem", "Skill": {"Choice": 1, "Mind": "phased-grandmaster"}}]
    })";
    auto attempt = [](const std::string& text) { Server::CheckCast(*FromJson<Server::Cast>(text, true)); };
    // The unchanged text must pass, or the refusals below would prove nothing. It has no rival who
    // is ONLINE_NOW, which only PrepareCast asks for, not CheckCast.
    EXPECT_NO_THROW(attempt(file));

    // Each pair replaces one piece of the good file and breaks one rule. Without its UserId, Kerem
    // has 0, which is refused. In the last pair, EASY is a difficulty that no opponent stands for,
    // so it has 0 partners instead of 1.
    const std::pair<const char*, const char*> slips[] = {
        {R"(, "Skill": {})", ""},
        {"phased-grandmaster", "phased-grandmster"},
        {R"({"Choice": 0.9})", "null"},
        {R"("Choice": 1)", R"("Choice": 45)"},
        {R"("Name": "Kerem")", R"("Name": "")"},
        {R"("UserId": 2, )", ""},
        {R"("UserId": 2)", R"("UserId": 1)"},
        {R"("UserId": 2)", R"("UserId": 101)"},  // Pip's
        {R"("UserId": 2)", R"("UserId": 100000000)"},  // a person's
        {R"("Strength": "HARD")", R"("Strength": "HART")"},
        {R"("Strength": "HARD", )", ""},
        {R"("Name": "Kerem")", R"("Name": "Kerem", "Strength": "HART")"},
        {R"("HARD": {"Choice": 0.9})", R"("HARD": {}, "EASY": {})"},
    };
    for (auto& [right, wrong] : slips) {
        const std::string text = Replace(file, right, wrong);
        // Makes sure that the piece was found. Otherwise, after a change of the file above, a pair
        // could test the good text without anyone noticing why.
        ASSERT_NE(text, file);
        EXPECT_THROW(attempt(text), Exception) << text;
    }
}
