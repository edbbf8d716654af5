/*
 * Checks how GameDataService keeps its games in step with the server: merging lists, saving and
 * resending moves, and telling callers and event handlers. A test scripts the answers of a
 * PretendServer, calls the service, and lets RunUntil work until a condition holds. Calls that
 * follow each other without RunUntil between them therefore meet a request that is still
 * unanswered, and several tests rely on this. Waiting times pass through AdvanceClock, and a
 * further StartClient stands for a restart that goes on from what is on the disk.
 */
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

// googletest builds a new GameData for each test. The registered services and the data folder
// outlive that object, so the constructor sets them up again, and it calls StartClient last, when
// the services and the user are in place.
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
        // Games and moves saved by an earlier test would otherwise be loaded by StartClient and
        // turn up in ListedGames. A missing folder is no error for remove_all.
        std::filesystem::remove_all(Engine::Device::DataFolder());
        StartClient();
    }
    ~GameData() override { games = nullptr; }
    // Starts the service, as when the client starts.
    void StartClient() {
        CommonServiceFactory::Register<DiskBasedCache, DiskBasedCache>();
        // Make runs before the assignment lets go of the old service, so the two exist together
        // for a moment during a restart.
        games = Make<GameDataService>();
        bool isReady = false;
        // The callback writes to a local variable, so StartClient must not return before it has
        // run. RunUntil sees to that.
        games->Initialize([&] { isReady = true; });
        server.RunUntil([&] { return isReady; });
    }
    // Lets time go by.
    void AdvanceClock(double seconds) {
        // A resend that has become due starts within this call: the test of the server's errors
        // expects HasProcessingAction to be true right afterwards, without RunUntil.
        clock->now = clock->now.AddSeconds(seconds);
        clock->Update();
    }

    // Builds a record in which it is the turn of player 7 and each id in moves stands for one
    // action of that player. Game("a", 2, {"m1"}) is version 2 of game a with a single action, m1.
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
    // The move gets the same id as in the game passed along with it, but is a separate object. The
    // id is thus what links the sent move to the one in the server's record.
    static Ref<ProcessEventsRequest> Turn(const Text& id) {
        auto turn = Make<ProcessEventsRequest>();
        turn->Actions = {Move(id)};
        return turn;
    }
    static Ref<Response> Success(Ref<GameDetailDto> game) { return Response::Success<GameDetailDto>(game); }

    // The ids and versions of the listed games.
    std::string ListedGames() const {
        std::string list;
        // Each entry ends in a space, so versions 3 of a and 1 of c give "a3 c1 ". The order of
        // the games counts in the comparisons too.
        for (auto& game : games->Games()) list += Concat(game->GameId, game->Version, ' ');
        return list;
    }
    // How many requests the server has received for this route.
    int CountRequests(std::string_view route) const {
        // Compares whole routes, so "hxgame/a" doesn't count requests for longer routes that begin
        // with it.
        return int(std::ranges::count(server.Routes(), route));
    }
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
    // The connection is declared after the counter that its handler changes, so it is destroyed
    // first.
    auto listConnection =
        DomainEvents::RegisterDomainEventHandler<GamesListUpdatedEvent>([&](auto&) { ++updates; });
    std::string updatedIds;  // the ids of the updated games, then those of the opponents
    auto gamesConnection = DomainEvents::RegisterDomainEventHandler<GamesUpdatedEvent>([&](auto& event) {
        for (auto& id : event.GameIds) updatedIds += id.Str();
        for (int opponent : event.Opponents) updatedIds += Concat(' ', opponent);
    });

    answerList({Game("a", 1), Game("b", 1), decline(Game("declined", 1))});
    games->Refresh();
    games->Refresh();  // sends nothing, because the first request is on its way
    server.RunUntil([&] { return updates == 1; });
    EXPECT_EQ(ListedGames(), "a1 b1 ");
    // One event covers both games. Opponent 8 plays in both but is named once, and the declined
    // game is left out.
    EXPECT_EQ(updatedIds, "ab 8");
    // The declined game isn't listed, and the client reports its result as seen.
    server.RunUntil([&] { return CountRequests("hxgame/declined/showgameresults") == 1; });
    EXPECT_EQ(CountRequests("hxgame/list"), 1);

    // Game a rises from version 1 to 3, c is new, and b goes because its id is among the removed
    // ones.
    answerList({Game("a", 3), Game("c", 1)}, {"b"});
    games->Refresh();
    server.RunUntil([&] { return updates == 2; });
    EXPECT_EQ(ListedGames(), "a3 c1 ");

    // The client knows a newer version of the game, so it ignores this one.
    answerList({Game("a", 2)});
    games->Refresh();
    server.RunUntil([&] { return updates == 3; });
    // Game c was neither listed nor named as removed in this answer, and it stays. Absence from an
    // answer alone doesn't remove a game.
    EXPECT_EQ(ListedGames(), "a3 c1 ");

    // After a new start, the list comes from the disk. The game was declined while the client wasn't running.
    StartClient();
    EXPECT_EQ(ListedGames(), "a3 c1 ");
    answerList({decline(Game("a", 4))});
    games->Refresh();
    // The server may have made its list before this news, so the client asks for the list again.
    DomainEvents::Raise(NewsMissedEvent{});
    // Two more updates than the three so far: one for the answer to Refresh, one for the repeated
    // request.
    server.RunUntil([&] { return updates == 5; });
    EXPECT_EQ(ListedGames(), "c1 ");
}

TEST_F(GameData, AMissingGameListIsRequestedAgain) {
    // Faults are used up in order, one for each request, before the answers set with Answer apply.
    // Here the first request gets no answer at all.
    server.SetFaults({server.Silence()});
    games->Refresh();
    AdvanceClock(4);
    games->Refresh();  // does nothing, because the answer may still come
    // Six seconds have now passed. After four the request still counted as under way, after six it
    // counts as lost, so the next Refresh sends another.
    AdvanceClock(2);
    server.RunUntil([&] { return server.Calls().size() == 1; });
    games->Refresh();
    server.RunUntil([&] { return server.Calls().size() == 2; });
}

TEST_F(GameData, AMoveIsSavedBeforeItIsSent) {
    server.SetFaults({server.Silence()});
    games->PlayTurn(Game("a", 1, {"m1"}), Turn("m1"), nullptr);
    // This holds before RunUntil has let anything reach the server.
    EXPECT_TRUE(games->HasPendingAction("a"));
    server.RunUntil([&] { return !server.Calls().empty(); });
    PretendServer::Network()->Reset();  // the program is killed here

    StartClient();
    EXPECT_TRUE(games->HasPendingAction("a"));
    // The saved game already contains m1, so the player sees the move after the restart although
    // the server never confirmed it.
    EXPECT_EQ(GetParcel<ClassicLexaroDataParcel>(games->GetGameById("a")->Data)->TurnCount(), 1);
    server.Answer("hxgame/a", Success(Game("a", 2, {"m1"})));
    games->Refresh();
    server.RunUntil([&] { return !games->HasAnyPendingAction(); });
    EXPECT_EQ(ListedGames(), "a2 ");
    // Another restart shows that the end of the pending move was saved as well. Otherwise m1 would
    // be pending again here.
    StartClient();
    EXPECT_FALSE(games->HasAnyPendingAction());
}

TEST_F(GameData, MovesPlayedDuringARequestAreSentNext) {
    std::string history;  // the answers and events in their order
    // Makes a callback that notes its name and whether the answer was a success, such as
    // "firstTrue ". The name is copied into it, while history is shared by all the callbacks.
    auto record = [&](const char* name) {
        return [&history, name](const Ref<ResponseOf<GameDetailDto>>& answer) {
            history += Concat(name, answer->IsSuccess, ' ');
        };
    };
    auto postedConnection = DomainEvents::RegisterDomainEventHandler<GamePostedEvent>(
        [&](auto& event) { history += "posted " + event.GameId.Str() + ' '; });
    server.Answer("hxgame/a", Success(Game("a", 2, {"m1", "m2"})));

    games->PlayTurn(Game("a", 1, {"m1"}), Turn("m1"), record("first"));
    games->PlayTurn(Game("a", 1, {"m1", "m2"}), Turn("m2"), record("second"));
    games->GetGameFromServer("a", record("fetched"), false);
    server.RunUntil([&] { return !games->HasAnyPendingAction(); });

    // The event comes once for both moves and before the callbacks, and the caller who only
    // fetched the game is told before those who played.
    EXPECT_EQ(history, "posted a fetchedTrue firstTrue secondTrue ");
    // Three calls lead to two requests: m2 has to wait for the first one to end, and the fetch
    // needs none of its own.
    EXPECT_EQ(CountRequests("hxgame/a"), 2);
}

TEST_F(GameData, TheServersErrorDecidesHowOftenAMoveIsSent) {
    // The status is 400 in each case, so the code alone makes the difference between these errors.
    auto fail = [](int code) { return Response::Failure<GameDetailDto>(Make<Error>(code, "", 400)); };
    struct {
        const char* description;
        Ref<Response> answer;
        int expectedCount;  // 0 if the client never gives up
    } cases[] = {
        {"not on turn", fail(6001), 1},
        {"over", fail(6003), 1},
        {"tiles that the player doesn't have", fail(-11001), 1},
        {"some failure", fail(5001), 4},
        {"the record lacks the move", Success(Game("a", 2)), 4},
        {"no such game", fail(-3), 4},
        {"broken", fail(-1), 0},
        {"unknown session", fail(4102), 0},
        {"maintenance", fail(-10), 0},
        {"lost", fail(-15), 0},
    };
    for (auto& [what, answer, sends] : cases) {
        SCOPED_TRACE(what);
        const bool givesUp = sends > 0;
        server.Answer("hxgame/a", answer);
        // The cases share one game and one move id, so each must end with nothing pending before
        // the next begins.
        games->PlayTurn(Game("a", 1, {"m1"}), Turn("m1"), nullptr);
        int sendCount = 0;
        // The waiting time grows by two seconds with each attempt.
        while (games->HasPendingAction("a") && sendCount < 8) {
            // A move is processing while an attempt is on its way, and pending until it is
            // accepted or given up. Between two attempts it is pending without processing.
            server.RunUntil([&] { return !games->HasProcessingAction("a"); });
            ++sendCount;
            if (!games->HasPendingAction("a")) break;
            EXPECT_FALSE(games->HasProcessingAction("a"));
            // The waits are 0.01 seconds after the first attempt, 2.01 after the second and 4.01
            // after the third. After the eighth, 14.01 seconds start a ninth attempt, which is
            // still under way when the loop ends.
            AdvanceClock(2 * (sendCount - 1) + 0.01);
            EXPECT_TRUE(games->HasProcessingAction("a"));
        }
        EXPECT_EQ(sendCount, givesUp ? sends : 8);
        if (givesUp) continue;
        // The server has recovered, and accepts the move.
        server.Answer("hxgame/a", Success(Game("a", 3, {"m1"})));
        server.RunUntil([&] {
            AdvanceClock(60);
            return !games->HasPendingAction("a");
        });
    }
}

TEST_F(GameData, MovesAreDroppedOnlyIfTheyAloneCauseErrors) {
    const auto respondWith = [](const Response& answer) -> PretendServer::Handler {
        // The answer is serialized once and the bytes are kept in the handler, so copies of it can
        // answer many requests.
        return [body = Serializers().Serialize(answer)](auto&, auto& response) {
            response.set_content(std::string(AsChars(body)), "application/x-protobuf");
        };
    };
    const auto failing = respondWith(*Response::Failure<GameDetailDto>(Make<Error>(-1, "", 500)));
    const auto withoutMove = respondWith(*Success(Game("a", 2)));
    // After eleven breakdowns in a row, the client asks for the game alone to find out what is broken. If
    // that works, it sends the moves once more before it gives them up.
    using Faults = std::vector<PretendServer::Handler>;
    // In justRecovered, the twelfth request gets the game without m1, and the next one reaches the
    // normal answer, which has it. In broken, the thirteenth fails again, and the moves are lost.
    Faults justRecovered(11, failing), broken(11, failing);
    justRecovered.push_back(withoutMove);
    broken.insert(broken.end(), {withoutMove, failing, withoutMove});

    std::optional<MovesFate> fate;
    auto postedConnection =
        DomainEvents::RegisterDomainEventHandler<GamePostedEvent>([&](auto& event) { fate = event.Fate; });
    server.Answer("hxgame/a", Success(Game("a", 3, {"m1"})));

    // With 40 failures, the request for the game alone fails too. That doesn't speak against the
    // moves, so they are kept until the server works again.
    for (auto& [faults, expected] : {std::pair(Faults(40, failing), MovesFate::TAKEN),
             {justRecovered, MovesFate::TAKEN}, {broken, MovesFate::LOST}}) {
        fate.reset();
        server.SetFaults(faults);
        games->PlayTurn(Game("a", 1, {"m1"}), Turn("m1"), nullptr);
        server.RunUntil([&] {
            AdvanceClock(60);
            return fate.has_value();
        });
        EXPECT_EQ(*fate, expected);
    }
}

TEST_F(GameData, NewsDuringARequestCausesAnotherRequest) {
    GameUpdateDomainEvent opponentHasAnswered;
    opponentHasAnswered.GameId = "a";
    server.Answer("hxgame/a", Success(Game("a", 2, {"m1"})));
    auto expectRequests = [&](int times) {
        int frames = 0;
        // The limit of 5000 rounds turns a request that never comes into a failed check instead of
        // an endless wait.
        server.RunUntil([&] { return CountRequests("hxgame/a") == times || ++frames == 5000; });
        EXPECT_EQ(CountRequests("hxgame/a"), times);
    };

    games->GetGameFromServer("a", nullptr, false);
    DomainEvents::Raise(opponentHasAnswered);
    expectRequests(2);

    games->PlayTurn(Game("a", 2, {"m1"}), Turn("m1"), nullptr);
    DomainEvents::Raise(opponentHasAnswered);
    // The count runs from the start of the test: two requests from above, one for the move and one
    // for the news that came meanwhile.
    expectRequests(4);
}

TEST_F(GameData, ANewGameIsListedBeforeTheCallerIsTold) {
    server.Answer("hxgame", Success(Game("new", 1)));
    auto request = Make<LexaroGameCreateRequest>();
    bool created = false;
    games->CreateGame(request, [&](const auto& answer) {
        created = answer->IsSuccess;
        // Checked inside the callback, because the list must be up to date at that moment and not
        // just later.
        EXPECT_EQ(ListedGames(), "new1 ");
    });
    server.RunUntil([&] { return created; });
    EXPECT_EQ(request->Locale, GameLocale::English_US);
}

TEST_F(GameData, AnOutdatedAnswerDoesNotReplaceANewerGame) {
    // The opponent moves at once. So the client gets this record before the answer to its own request.
    server.Answer("hxgame/new", Success(Game("new", 3)));
    games->GetGameFromServer("new", nullptr, false);
    server.RunUntil([&] { return ListedGames() == "new3 "; });

    server.Answer("hxgame", Success(Game("new", 1)));
    int version = 0;
    games->CreateGame(
        Make<LexaroGameCreateRequest>(), [&](const auto& answer) { version = answer->Data->Version; });
    server.RunUntil([&] { return version > 0; });
    // The caller gets the stored version 3, not the version 1 that came with the answer.
    EXPECT_EQ(version, 3);
    EXPECT_EQ(ListedGames(), "new3 ");
}

TEST_F(GameData, TheServerIsToldOfASeenResultAfterTheLastMoves) {
    auto over = Game("a", 2, {"m1"});
    over->Status = GameStatus::Won;
    const auto self = GetParcel<ClassicLexaroDataParcel>(over->Data)
                          ->Players.emplace_back(Make<LexaroPlayerStateDataParcel>());
    self->UserId = me;
    const std::string shownRoute = Api::ShowGameResults(Text("a")).Endpoint.Str();

    // The server refuses the last move, or accepts it.
    for (bool isAccepted : {false, true}) {
        server.Answer("hxgame/a",
            isAccepted ? Success(over) : Response::Failure<GameDetailDto>(Make<Error>(6001, "", 400)));
        // The service marks the result as seen in its own game. The copy keeps that mark out of
        // the record that the server sends and the second round starts from.
        games->PlayTurn(DeepCopy(over), Turn("m1"), nullptr);
        std::optional<bool> isSeen;
        games->OnGameResultsShown("a", [&](const auto& answer) { isSeen = answer->IsSuccess; });
        EXPECT_TRUE(
            GetParcel<ClassicLexaroDataParcel>(games->GetGameById("a")->Data)->Players.at(0)->SeenGameResults)
            << "The result counts as seen at once, even without a connection";
        server.RunUntil([&] { return isSeen.has_value(); });
        EXPECT_EQ(*isSeen, isAccepted);
        EXPECT_EQ(CountRequests(shownRoute), isAccepted)
            << "The server isn't told if the match goes on, because the match would leave the list";
    }
    EXPECT_EQ(ListedGames(), "");
}
