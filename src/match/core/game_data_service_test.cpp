#include "match/core/game_data_service.h"

#include <gtest/gtest.h>

#include "engine/device.h"
#include "framework/assets/api/testing.h"
#include "match/core/game_service.h"
#include "metagame/api/testing.h"
#include "platform/foundation/api/records/game_lists.h"
#include "platform/foundation/data_event_service.h"
#include "platform/foundation/testing.h"
#include "platform/games/api/game_events.h"
#include "platform/games/api/records/game_routes.h"
#include "platform/network/api/pusher_service.h"
#include "platform/network/testing.h"
#include "platform/services/user_service.h"
#include "rules/play/api/records/classic_parcels.h"
#include "rules/play/api/records/game.h"
#include "rules/play/api/records/turn_actions.h"

using namespace Lexaro;
using Kindrel::Testing::PretendServer;
using Kindrel::Testing::TestClock;

namespace {

struct GameData : testing::Test {
    static constexpr int me = 7, other = 8;
    PretendServer server;
    Ref<TestClock> clock = Make<TestClock>(DateTime(2050, 1, 1, 12, 0, 0, 0, DateTimeKind::Utc));
    Ref<GameDataService> games;

    GameData() {
        CommonServiceFactory::Register<IClock>(clock);
        CommonServiceFactory::Register<IDataEventService, DataEventService>();
        CommonServiceFactory::Register<ILexaroProfileService, QuietProfile>();
        CommonServiceFactory::Register<ILocalizationService, PlainTexts>();
        CommonServiceFactory::Register<ILexaroPlayerService, QuietPlayers>();
        CommonServiceFactory::Register<IBotService, QuietBots>();
        CommonServiceFactory::Register<ILexaroGameService, LexaroGameService>();
        clock->Update();
        auto user = Make<DeviceUserDto>();
        user->Id = me;
        Service<UserService>()->User = user;
        std::filesystem::remove_all(Engine::Device::DataFolder());
        Start();
    }
    ~GameData() override { games = nullptr; }
    // Starts the service, as when the client starts.
    void Start() {
        CommonServiceFactory::Register<DiskBasedCache, DiskBasedCache>();
        games = Make<GameDataService>();
        bool ready = false;
        games->Initialize([&] { ready = true; });
        server.Run([&] { return ready; });
    }
    // Lets time go by.
    void Pass(double seconds) {
        clock->now = clock->now.AddSeconds(seconds);
        clock->Update();
    }

    static Ref<GameDetailDto> Game(const Text& id, int version, const std::vector<Text>& moves = {}) {
        auto game = Make<GameDetailDto>();
        game->GameId = id;
        game->Version = version;
        game->GameType = GameType::LEXARO;
        game->Status = GameStatus::Playing;
        game->CurrentPlayerId = me;
        auto classic = Make<ClassicLexaroDataParcel>();
        for (int userId : {me, other}) {
            game->Players.push_back(Make<PlayerStateBase>());
            game->Players.back()->UserId = userId;
        }
        for (auto& move : moves) classic->Actions.push_back(Move(move));
        game->Data.push_back(classic);
        return game;
    }
    // A move of the player. Its kind doesn't matter here.
    static Ref<ActionBase> Move(const Text& id) {
        auto move = Make<PassTurnAction>();
        move->Id = id;
        move->UserId = me;
        return move;
    }
    static Ref<ProcessEventsRequest> Turn(const Text& id) {
        auto turn = Make<ProcessEventsRequest>();
        turn->Actions = {Move(id)};
        return turn;
    }
    static Ref<Response> Answer(Ref<GameDetailDto> game) { return Response::Success<GameDetailDto>(game); }

    // The ids and versions of the listed games.
    std::string Listed() const {
        std::string list;
        for (auto& game : games->Games()) list += Concat(game->GameId, game->Version, ' ');
        return list;
    }
    // How many requests the server has received for this route.
    int Asked(std::string_view route) const { return int(std::ranges::count(server.Routes(), route)); }
};

}

TEST_F(GameData, TheGameListFollowsTheServersList) {
    // From now on, the server answers requests for the list with these games.
    auto answerList = [this](std::vector<Ref<GameDetailDto>> listed, std::vector<Text> removedIds = {}) {
        auto list = Make<HarbixGamesListResponse>();
        list->Games = std::move(listed);
        list->RemovedGameIds = std::move(removedIds);
        server.Answer("hxgame/list", Response::Success<HarbixGamesListResponse>(list));
    };
    auto decline = [](Ref<GameDetailDto> game) {
        game->Status = GameStatus::Rejected;
        return game;
    };
    int updates = 0;
    auto finished =
        DomainEvents::RegisterDomainEventHandler<GamesListUpdatedEvent>([&](auto&) { ++updates; });
    std::string heard;  // the ids of the updated games, then those of the opponents
    auto updated = DomainEvents::RegisterDomainEventHandler<GamesUpdatedEvent>([&](auto& event) {
        for (auto& id : event.GameIds) heard += id.Str();
        for (int opponent : event.Opponents) heard += Concat(' ', opponent);
    });

    answerList({Game("a", 1), Game("b", 1), decline(Game("declined", 1))});
    games->Refresh();
    games->Refresh();  // sends nothing, because the first request is on its way
    server.Run([&] { return updates == 1; });
    EXPECT_EQ(Listed(), "a1 b1 ");
    EXPECT_EQ(heard, "ab 8");
    // The declined game isn't listed, and the client reports its result as seen.
    server.Run([&] { return Asked("hxgame/declined/showgameresults") == 1; });
    EXPECT_EQ(Asked("hxgame/list"), 1);

    answerList({Game("a", 3), Game("c", 1)}, {"b"});
    games->Refresh();
    server.Run([&] { return updates == 2; });
    EXPECT_EQ(Listed(), "a3 c1 ");

    // The client knows a newer version of the game, so it ignores this one.
    answerList({Game("a", 2)});
    games->Refresh();
    server.Run([&] { return updates == 3; });
    EXPECT_EQ(Listed(), "a3 c1 ");

    // After a new start, the list comes from the disk. The game was declined while the client wasn't running.
    Start();
    EXPECT_EQ(Listed(), "a3 c1 ");
    answerList({decline(Game("a", 4))});
    games->Refresh();
    // The server may have made its list before this news, so the client asks for the list again.
    DomainEvents::Raise(NewsMissedEvent{});
    server.Run([&] { return updates == 5; });
    EXPECT_EQ(Listed(), "c1 ");
}

TEST_F(GameData, AMissingGameListIsRequestedAgain) {
    server.Fail({server.Silence()});
    games->Refresh();
    Pass(4);
    games->Refresh();  // does nothing, because the answer may still come
    Pass(2);
    server.Run([&] { return server.Calls().size() == 1; });
    games->Refresh();
    server.Run([&] { return server.Calls().size() == 2; });
}

TEST_F(GameData, AMoveIsSavedBeforeItIsSent) {
    server.Fail({server.Silence()});
    games->PlayTurn(Game("a", 1, {"m1"}), Turn("m1"), nullptr);
    EXPECT_TRUE(games->HasPendingAction("a"));
    server.Run([&] { return !server.Calls().empty(); });
    PretendServer::Network()->Reset();  // the program is killed here

    Start();
    EXPECT_TRUE(games->HasPendingAction("a"));
    EXPECT_EQ(GetParcel<ClassicLexaroDataParcel>(games->GetGameById("a")->Data)->TurnCount(), 1);
    server.Answer("hxgame/a", Answer(Game("a", 2, {"m1"})));
    games->Refresh();
    server.Run([&] { return !games->HasAnyPendingAction(); });
    EXPECT_EQ(Listed(), "a2 ");
    Start();
    EXPECT_FALSE(games->HasAnyPendingAction());
}

TEST_F(GameData, MovesPlayedDuringARequestAreSentNext) {
    std::string heard;  // the answers and events in their order
    auto hear = [&](const char* name) {
        return [&heard, name](const Ref<ResponseOf<GameDetailDto>>& answer) {
            heard += Concat(name, answer->IsSuccess, ' ');
        };
    };
    auto posted = DomainEvents::RegisterDomainEventHandler<GamePostedEvent>(
        [&](auto& event) { heard += "posted " + event.GameId.Str() + ' '; });
    server.Answer("hxgame/a", Answer(Game("a", 2, {"m1", "m2"})));

    games->PlayTurn(Game("a", 1, {"m1"}), Turn("m1"), hear("first"));
    games->PlayTurn(Game("a", 1, {"m1", "m2"}), Turn("m2"), hear("second"));
    games->GetGameFromServer("a", hear("fetched"), false);
    server.Run([&] { return !games->HasAnyPendingAction(); });

    EXPECT_EQ(heard, "posted a fetchedTrue firstTrue secondTrue ");
    EXPECT_EQ(Asked("hxgame/a"), 2);
}

TEST_F(GameData, TheServersErrorDecidesHowOftenAMoveIsSent) {
    auto failure = [](int code) { return Response::Failure<GameDetailDto>(Make<Error>(code, "", 400)); };
    struct {
        const char* what;
        Ref<Response> answer;
        int sends;  // 0 if the client never gives up
    } cases[] = {
        {"not on turn", failure(6001), 1},
        {"over", failure(6003), 1},
        {"tiles that the player doesn't have", failure(-11001), 1},
        {"some failure", failure(5001), 4},
        {"the record lacks the move", Answer(Game("a", 2)), 4},
        {"no such game", failure(-3), 4},
        {"broken", failure(-1), 0},
        {"unknown session", failure(4102), 0},
        {"maintenance", failure(-10), 0},
        {"lost", failure(-15), 0},
    };
    for (auto& [what, answer, sends] : cases) {
        SCOPED_TRACE(what);
        const bool givesUp = sends > 0;
        server.Answer("hxgame/a", answer);
        games->PlayTurn(Game("a", 1, {"m1"}), Turn("m1"), nullptr);
        int sent = 0;
        // The waiting time grows by two seconds with each attempt.
        while (games->HasPendingAction("a") && sent < 8) {
            server.Run([&] { return !games->HasProcessingAction("a"); });
            ++sent;
            if (!games->HasPendingAction("a")) break;
            EXPECT_FALSE(games->HasProcessingAction("a"));
            Pass(2 * (sent - 1) + 0.01);
            EXPECT_TRUE(games->HasProcessingAction("a"));
        }
        EXPECT_EQ(sent, givesUp ? sends : 8);
        if (givesUp) continue;
        // The server has recovered, and accepts the move.
        server.Answer("hxgame/a", Answer(Game("a", 3, {"m1"})));
        server.Run([&] {
            Pass(60);
            return !games->HasPendingAction("a");
        });
    }
}

TEST_F(GameData, MovesAreDroppedOnlyIfTheyAloneCauseErrors) {
    const auto answering = [](const Response& answer) -> PretendServer::Http {
        return [body = Serializers().Serialize(answer)](auto&, auto& response) {
            response.set_content(std::string(AsChars(body)), "application/x-protobuf");
        };
    };
    const auto failure = answering(*Response::Failure<GameDetailDto>(Make<Error>(-1, "", 500)));
    const auto withoutMove = answering(*Answer(Game("a", 2)));
    // After eleven breakdowns in a row, the client asks for the game alone to find out what is broken. If
    // that works, it sends the moves once more before it gives them up.
    using Faults = std::vector<PretendServer::Http>;
    Faults justRecovered(11, failure), broken(11, failure);
    justRecovered.push_back(withoutMove);
    broken.insert(broken.end(), {withoutMove, failure, withoutMove});

    std::optional<MovesFate> fate;
    auto posted =
        DomainEvents::RegisterDomainEventHandler<GamePostedEvent>([&](auto& event) { fate = event.Fate; });
    server.Answer("hxgame/a", Answer(Game("a", 3, {"m1"})));

    for (auto& [faults, expected] : {std::pair(Faults(40, failure), MovesFate::TAKEN),
             {justRecovered, MovesFate::TAKEN}, {broken, MovesFate::LOST}}) {
        fate.reset();
        server.Fail(faults);
        games->PlayTurn(Game("a", 1, {"m1"}), Turn("m1"), nullptr);
        server.Run([&] {
            Pass(60);
            return fate.has_value();
        });
        EXPECT_EQ(*fate, expected);
    }
}

TEST_F(GameData, NewsDuringARequestCausesAnotherRequest) {
    GameUpdateDomainEvent opponentHasAnswered;
    opponentHasAnswered.GameId = "a";
    server.Answer("hxgame/a", Answer(Game("a", 2, {"m1"})));
    auto expectAsked = [&](int times) {
        int frames = 0;
        server.Run([&] { return Asked("hxgame/a") == times || ++frames == 5000; });
        EXPECT_EQ(Asked("hxgame/a"), times);
    };

    games->GetGameFromServer("a", nullptr, false);
    DomainEvents::Raise(opponentHasAnswered);
    expectAsked(2);

    games->PlayTurn(Game("a", 2, {"m1"}), Turn("m1"), nullptr);
    DomainEvents::Raise(opponentHasAnswered);
    expectAsked(4);
}

TEST_F(GameData, ANewGameIsListedBeforeTheCallerIsTold) {
    server.Answer("hxgame", Answer(Game("new", 1)));
    auto request = Make<LexaroGameCreateRequest>();
    bool created = false;
    games->CreateGame(request, [&](const auto& answer) {
        created = answer->IsSuccess;
        EXPECT_EQ(Listed(), "new1 ");
    });
    server.Run([&] { return created; });
    EXPECT_EQ(request->Locale, GameLocale::English_US);
}

TEST_F(GameData, AnOutdatedAnswerDoesNotReplaceANewerGame) {
    // The opponent moves at once. So the client gets this record before the answer to its own request.
    server.Answer("hxgame/new", Answer(Game("new", 3)));
    games->GetGameFromServer("new", nullptr, false);
    server.Run([&] { return Listed() == "new3 "; });

    server.Answer("hxgame", Answer(Game("new", 1)));
    int version = 0;
    games->CreateGame(
        Make<LexaroGameCreateRequest>(), [&](const auto& answer) { version = answer->Data->Version; });
    server.Run([&] { return version > 0; });
    EXPECT_EQ(version, 3);
    EXPECT_EQ(Listed(), "new3 ");
}

TEST_F(GameData, TheServerIsToldOfASeenResultAfterTheLastMoves) {
    auto over = Game("a", 2, {"m1"});
    over->Status = GameStatus::Won;
    const auto self = GetParcel<ClassicLexaroDataParcel>(over->Data)
                          ->Players.emplace_back(Make<LexaroPlayerStateDataParcel>());
    self->UserId = me;
    const std::string shown = Api::ShowGameResults(Text("a")).Endpoint.Str();

    // The server refuses the last move, or accepts it.
    for (bool counts : {false, true}) {
        server.Answer(
            "hxgame/a", counts ? Answer(over) : Response::Failure<GameDetailDto>(Make<Error>(6001, "", 400)));
        games->PlayTurn(DeepCopy(over), Turn("m1"), nullptr);
        std::optional<bool> isSeen;
        games->OnGameResultsShown("a", [&](const auto& answer) { isSeen = answer->IsSuccess; });
        EXPECT_TRUE(
            GetParcel<ClassicLexaroDataParcel>(games->GetGameById("a")->Data)->Players.at(0)->SeenGameResults)
            << "The result counts as seen at once, even without a connection";
        server.Run([&] { return isSeen.has_value(); });
        EXPECT_EQ(*isSeen, counts);
        EXPECT_EQ(Asked(shown), counts)
            << "The server isn't told if the match goes on, because the match would leave the list";
    }
    EXPECT_EQ(Listed(), "");
}
