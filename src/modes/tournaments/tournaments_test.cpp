// Tests the tournaments of game rooms: their brackets, the server's rules, and what a player sees of them.
#include <gtest/gtest.h>

#include "engine/node.h"
#include "framework/assets/api/localization_service.h"
#include "framework/mvvm/game_console.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/popups_service.h"
#include "metagame/api/profile_service.h"
#include "modes/api/records/arena.h"
#include "modes/api/records/room_tournaments.h"
#include "modes/api/tournament_models.h"
#include "modes/tournaments/tournament_service.h"
#include "platform/foundation/api/records/game_lists.h"
#include "platform/foundation/errors.h"
#include "platform/games/api/game_data_service.h"
#include "platform/games/api/game_events.h"
#include "rules/board/api/lexaro_errors.h"
#include "rules/play/api/records/data_parcel.h"
#include "rules/play/api/records/game.h"
#include "rules/play/api/records/game_over_actions.h"
#include "rules/play/api/records/game_requests.h"
#include "rules/play/api/records/limit_parcels.h"
#include "social/api/enums/chat_rooms.h"
#include "social/api/records/game_rooms.h"
#include "social/chat/message_factories.h"
#include "social/chat/testing.h"

using namespace Lexaro;
using Kindrel::HttpMethod;
using Server::Pack;
using Server::Testing::TestServer;
using enum LexaroTournamentStatus;

namespace {

// ---- Brackets ----

Ref<LexaroTournamentDto> RecordOf(int players) {
    // The record lists no matches, so the model has to lay out the whole bracket from MaxPlayers
    // alone. With two players per match, 8 players make 4 + 2 + 1 = 7 matches.
    auto record = Make<LexaroTournamentDto>();
    record->Id = "cup";
    record->Config = Make<LexaroTournamentConfigDto>();
    record->Config->MaxPlayers = players;
    record->Config->PlayersPerMatch = 2;
    return record;
}

// Each seat is a pair of user id and score. User 0 stands for a free seat, and winner 0 for a
// match that isn't decided yet.
Ref<LexaroTournamentMatchDto> MatchOf(int index, std::vector<std::pair<int, int>> seats, int winner = 0) {
    auto match = Make<LexaroTournamentMatchDto>();
    match->MatchIndex = index;
    match->WinnerId = winner;
    for (auto [user, score] : seats) {
        auto& seat = *match->Positions.emplace_back(Make<LexaroTournamentPositionDto>());
        seat.UserId = user;
        seat.Score = score;
    }
    return match;
}

// The places that the bracket's matches have among all matches of the tournament.
std::string MatchIndexesOf(const TournamentModel& t, const TournamentBracketModel& bracket) {
    std::string all;
    for (auto& match : bracket.Matches) {
        // The distance from the beginning is the match's index. Each index is followed by a space,
        // also the last one, which is why the expected strings end with a space.
        all += Concat(std::ranges::find(t.Matches(), match) - t.Matches().begin(), ' ');
    }
    return all;
}

}

TEST(Tournaments, BracketPagesShowEightPlayersThenTheirWinners) {
    // Matches are numbered round by round. With 16 players, the first round has 0 to 7, the second
    // 8 to 11, the third 12 and 13, and the final is 14. The first page follows its eight players
    // through 0 to 3, then 8 and 9, up to 12. The winners of 12 and 13 meet on the last page.
    const std::vector<std::pair<int, std::vector<std::string>>> cases{
        {8, {"0 1 2 3 4 5 6 "}},
        {16, {"0 1 2 3 8 9 12 ", "4 5 6 7 10 11 13 ", "14 "}},
        {32,
            {
                "0 1 2 3 16 17 24 ",
                "4 5 6 7 18 19 25 ",
                "8 9 10 11 20 21 26 ",
                "12 13 14 15 22 23 27 ",
                "28 29 30 ",
            }},
    };
    for (auto& [players, pages] : cases) {
        TournamentModel t;
        t.Update(*RecordOf(players));
        // The loop below reads a bracket for each expected page, so a wrong number of pages must
        // end the test here.
        ASSERT_EQ(t.Brackets().size(), pages.size()) << players;
        for (size_t i = 0; i < pages.size(); ++i) {
            EXPECT_EQ(MatchIndexesOf(t, *t.Brackets()[i]), pages[i]) << players;
        }
        EXPECT_EQ(
            t.Brackets().back()->BracketWinnerPosition->Frame, TournamentPositionModel::FrameType::Winner);
        // With more than one page, the winner's place on the second page is also the second seat
        // in the last page's first match. Both must therefore carry the same number. Eight players
        // have just one page, so there is nothing to compare.
        if (pages.size() > 1) {
            EXPECT_EQ(t.Brackets()[1]->BracketWinnerPosition->Number,
                t.Brackets().back()->Matches[0]->Positions[1]->Number);
        }
    }
}

// Feeds the model with two server states of an eight-player bracket, one during the first round
// and one after the player's win. It checks what the model derives from them: who leads, who is
// out, which seat is filled next, and when the player's new seat may be shown.
TEST(Tournaments, TheWinnersNextSeatWaitsUntilTheResultIsSeen) {
    TournamentModel t;
    t.UserId = 1;
    t.Update(*RecordOf(8));
    EXPECT_TRUE(t.CanJoin());

    // The tie at 120 counts as winning for the first seat, but a score of 0 doesn't. Match 9
    // doesn't exist in a bracket whose indexes end at 6, and the update must cope with it.
    t.Update({MatchOf(0, {{1, 120}, {2, 120}}), MatchOf(1, {{3, 0}, {0, 0}}), MatchOf(9, {})});
    EXPECT_FALSE(t.CanJoin());
    EXPECT_TRUE(t.Matches()[0]->Positions[0]->IsWinning);
    EXPECT_FALSE(t.Matches()[1]->Positions[0]->IsWinning);
    EXPECT_TRUE(t.Matches()[1]->Positions[1]->IsNextToFill);
    // Users 1, 2 and 3 are counted, and the free seat with user 0 isn't. Nobody has lost yet, so
    // the number of players left is the same.
    EXPECT_EQ(t.TotalPlayersInTournament(), 3);
    EXPECT_EQ(t.PlayersLeft, 3);

    // After a win, the player's next seat is held back until the player has seen the result.
    t.Update({MatchOf(0, {{1, 300}, {2, 250}}, 1), MatchOf(4, {{1, 0}, {0, 0}})});
    t.ShowProgress();
    // Match 4 is the first of the second round, where the winners of matches 0 and 1 meet. User 1
    // has won match 0 and so sits in its first seat.
    auto next = t.Matches()[4]->Positions[0];
    EXPECT_TRUE(t.Matches()[0]->Positions[1]->IsEliminated);
    EXPECT_EQ(next->UserId, 1);
    EXPECT_TRUE(next->IsHeldBack());
    t.EndProgress();
    EXPECT_FALSE(next->IsHeldBack());
    // User 1 now has seats in matches 0 and 4, and the later one counts.
    EXPECT_EQ(t.LastPositionOf(1), next);
}

// ---- The server ----

namespace {

// The tests never create this room, so the server must already have it when it starts.
const Text RoomRoute = "game_room/night-owls";

// A member of the game room. The test sends this player's requests.
struct Entrant : Talker {
    // Each entrant joins the room at once, because the server lets only members of the room into
    // its tournaments. The order in which entrants are built matters too: the first one in the
    // room becomes its leader.
    Entrant(const std::string& url, const Text& name) : Talker(url, name) {
        EXPECT_FALSE(Failure(HttpMethod::Put, (RoomRoute + "/join").Str(), Pack(GameRoomJoinRequest())));
    }
    Entrant(const TestServer& server, const Text& name) : Entrant(server.Url(), name) {}
    std::vector<Ref<LexaroTournamentDto>> ListTournaments() const {
        return Get<TournamentsResponse>((RoomRoute + "/tournament").Str())->Tournaments;
    }
    Text IdOf(const Text& tournamentName) const {
        const auto listed = ListTournaments();
        // The tournament must be in the list already. If several have the same name, this takes
        // the first one listed.
        return (*std::ranges::find(listed, tournamentName, [](auto& each) { return each->Name; }))->Id;
    }
    // The answer belongs to the player who asks: CurrentGameId is this player's own game. To find
    // the game of a match, a test must therefore ask as somebody who plays in it.
    Ref<LexaroTournamentUserDto> LoadState(const Text& id) const {
        return Get<TournamentUserResponse>(("tournament/tournament-user/" + id).Str())->TournamentUser;
    }
    static CreateTournamentRequest CupRequest(const Text& name, int players) {
        CreateTournamentRequest request;
        request.Name = name;
        request.MaxPlayers = players;
        request.PlayerTime = TimeSpan::FromMinutes(20);
        return request;
    }
    // These two return the server's error, or null.
    Ref<Error> CreateAndGetError(const Text& name, int players = 8) const {
        return Failure(HttpMethod::Post, (RoomRoute + "/tournament").Str(), Pack(CupRequest(name, players)));
    }
    Ref<Error> JoinAndGetError(const Text& id) const {
        JoinTournamentRequest request;
        request.TournamentId = id;
        return Failure(HttpMethod::Post, "tournament/tournament/join", Pack(request));
    }
    // The action carries the id of the winner, not of the player who gives up. The request itself
    // is sent by the loser.
    Ref<GameDetailDto> Resign(const Text& gameId, int winner) const {
        ProcessEventsRequest turn;
        turn.Actions.emplace_back(Base::Make<ResignAction>())->UserId = winner;
        return Post<GameDetailDto>("hxgame/" + gameId.Str(), turn);
    }
};

}

// Plays a whole tournament against the server: first the rules for creating and joining, then all
// seven matches, and at last the result and the room's messages.
TEST(TournamentsServer, TheRoomIsToldWhoWonAfterThreeRounds) {
    const TestServer server;
    // A fixed clock and seed give each run the same times and the same random choices.
    server.Set("clock=2030-01-01T12:00:00Z&seed=1");
    // A deque never moves its elements when it grows at the end, so each entrant stays where it
    // was built.
    std::deque<Entrant> people;
    for (auto* name : {"Anna", "Bobby", "Cyril", "Doris", "Edgar", "Fiona", "Gavin", "Helen"}) {
        people.emplace_back(server, name);
    }
    // Anna has joined the room first, so she leads it. Only the leader can create tournaments.
    EXPECT_TRUE(Errors::General::Unauthorized.Is(people[1].CreateAndGetError("Mine")));
    for (auto* invalidName : {"shit", "x"}) {
        EXPECT_TRUE(people[0].CreateAndGetError(invalidName)) << invalidName;
    }
    for (int invalidSize : {7, 0}) {
        EXPECT_TRUE(people[0].CreateAndGetError("Cup", invalidSize)) << invalidSize;
    }
    // Several tournaments may have the same name. These three succeed, and the fourth is refused
    // because the room is full.
    for (int i = 0; i < 3; ++i) EXPECT_FALSE(people[0].CreateAndGetError("Owl Cup"));
    EXPECT_TRUE(LexaroErrors::GameRooms::GameRoomTournamentsFull.Is(people[0].CreateAndGetError("One more")));

    Text cup;
    for (auto& listed : people[0].ListTournaments()) {
        // The tournament is chosen by its type, because the list now has several. If more than one
        // has this type, the last one listed is kept.
        if (listed->Type == LexaroTournamentType::SPECIAL) cup = listed->Id;
    }
    // This is a plain Talker, not an Entrant, so it has never joined the room.
    Talker stranger(server.Url(), "Stranger");
    JoinTournamentRequest request;
    request.TournamentId = cup;
    EXPECT_TRUE(LexaroErrors::GameRooms::NotARoomMember.Is(
        stranger.Failure(HttpMethod::Post, "tournament/tournament/join", Pack(request))));
    // The eighth player takes the last free place, and the tournament becomes active without any
    // computer players.
    for (auto& person : people) EXPECT_FALSE(person.JoinAndGetError(cup));
    EXPECT_FALSE(people[0].JoinAndGetError(cup));  // has no effect, because Anna has already joined
    EXPECT_EQ(people[0].LoadState(cup)->Tournament->Status, ACTIVE);

    // In each match, the player in the first seat gives up.
    Text announcedGameId;
    std::set<bool> firstSeatBegins;
    for (int index = 0; index < 7; ++index) {
        // The state is loaded again for each match, because later seats are filled only by earlier
        // results. Match 4, for example, gets its players from matches 0 and 1, so the matches
        // must be played in the order of their indexes.
        auto match = people[0].LoadState(cup)->Tournament->Matches[size_t(index)];
        const int loser = match->Positions[0]->UserId;
        const int winner = match->Positions[1]->UserId;
        auto& client = *std::ranges::find(people, loser, [](auto& person) { return person.userId; });
        const Text gameId = client.LoadState(cup)->CurrentGameId;
        // The game that was played last has named the final.
        if (!announcedGameId.Empty() && index == 6) EXPECT_EQ(gameId, announcedGameId);
        const auto game = client.Resign(gameId, winner);
        ASSERT_TRUE(game && game->IsGameOver() && game->WinningPlayerId == winner) << index;
        // Notes whether the player in the first seat is also first in the game. Over seven matches
        // both answers must turn up, which makes two entries in the set.
        firstSeatBegins.insert(game->Players.at(0)->UserId == loser);
        const auto clocks = GetParcelOrFail<BlitzTimerDataParcel>(game->Data);
        // Each player has 20 minutes, and one more minute passes before the clock starts, which
        // makes 21. The tolerance of 0.1 minutes is six seconds.
        EXPECT_NEAR((*clocks->CurrentTurnExpiration - game->StartDate).TotalMinutes(), 20 + 1, 0.1)
            << "The clock starts a minute after the match was created";
        // Each round overwrites this id, and only the one from match 5 is compared. Its winner
        // goes straight to the final, where the winner of match 4 is already waiting, so that game
        // can be named at once.
        announcedGameId = GetParcelOrFail<GameHeaderDataParcel>(game->Data)->NextGameId;
        EXPECT_TRUE(client.LoadState(cup)->CurrentGameId.Empty());
    }
    const auto endedCup = people[0].LoadState(cup)->Tournament;
    EXPECT_EQ(endedCup->Status, FINISHED);
    // Helen joined last and has the eighth place. That is the second seat in matches 3, 5 and 6,
    // and the second seat wins each time, so she must win the final.
    EXPECT_EQ(endedCup->Matches[6]->WinnerId, people[7].userId);
    EXPECT_EQ(firstSeatBegins.size(), 2u) << "Chance decides who begins";
    EXPECT_NE(people[1].ReadMessages("GameRoom-night-owls").find("Owl Cup"), std::string::npos);
}

// Anna is the only person here, so the tournament can start and end only if the server finds and
// moves the other seven players.
TEST(TournamentsServer, ComputerPlayersFillFreeSeatsAndPlayToTheEnd) {
    const TestServer server;
    server.Set("clock=2030-01-01T12:00:00Z&seed=1");
    const Entrant anna(server, "Anna");
    auto listed = anna.ListTournaments();
    ASSERT_EQ(listed.size(), 1u);
    const Text cup = listed[0]->Id;
    EXPECT_FALSE(anna.JoinAndGetError(cup));
    EXPECT_EQ(anna.LoadState(cup)->Tournament->Status, OPEN);

    // After two minutes, computer players take the free seats.
    server.Set("clock=2030-01-01T12:02:00Z");
    auto state = anna.LoadState(cup);
    ASSERT_EQ(state->Tournament->Status, ACTIVE);
    EXPECT_FALSE(state->CurrentGameId.Empty());
    EXPECT_EQ(anna.ListTournaments().size(), 2u);  // the next tournament has opened

    // Anna doesn't play. When her time has run out, the others go on without her.
    server.Set("clock=2030-01-01T13:00:00Z");
    // Anna's match is only in the first round. Her opponent's side still has a second round and
    // the final to play, so the clock moves on once more before the result is checked.
    anna.Post<HarbixGamesListResponse>("hxgame/list", LexaroGameListRequest());
    server.Set("clock=2030-01-01T13:30:00Z");
    state = anna.LoadState(cup);
    EXPECT_EQ(state->Tournament->Status, FINISHED);
    EXPECT_TRUE(state->CurrentGameId.Empty());
    EXPECT_NE(state->Tournament->Matches[6]->WinnerId, anna.userId);
    // Joining again is no error even when the tournament is over, because Anna is already in it.
    EXPECT_FALSE(anna.JoinAndGetError(cup));
    const auto wins =
        anna.Get<SocialLeaderboardResponse>("socialleaderboard/game_room/night-owls/current")->LiveOps->Items;
    // If computer players won only against Anna or by reaching the top, a single winner could
    // account for all the points. More than one must have scored.
    EXPECT_GT(std::ranges::count_if(wins, [](auto& item) { return item->Score > 0; }), 1)
        << "Computer players must also win against each other";

    server.Set("clock=2030-01-09T12:00:00Z");
    anna.ListTournaments();
    // Eight days later the server no longer knows the tournament, so the same request that had no
    // effect before now fails.
    EXPECT_TRUE(LexaroErrors::LexaroTournaments::TournamentNotFound.Is(anna.JoinAndGetError(cup)));
}

// Sets the clock back twice, once before the tournament starts and once while it is played.
// Waiting times must then count from the new time, or the server would do nothing until the old
// time came round again.
TEST(TournamentsServer, MatchesGoOnAfterTheClockIsSetBack) {
    const TestServer server;
    const Entrant anna(server, "Anna");
    Text cup;
    auto setClock = [&](std::string_view time) {
        server.Set(Concat("clock=2030-01-01T", time, ":00Z"));
        // Until the tournament is chosen, there is no state to load and the result is null. The
        // lambda holds cup by reference, so calls after the assignment below return the tournament
        // at the new time.
        return cup.Empty() ? nullptr : anna.LoadState(cup)->Tournament;
    };

    setClock("16:00");
    cup = anna.ListTournaments().at(0)->Id;
    EXPECT_FALSE(anna.JoinAndGetError(cup));
    setClock("14:00");
    ASSERT_EQ(setClock("14:02")->Status, ACTIVE) << "Computer players must have taken the free seats";
    setClock("12:00");
    const auto matches = setClock("12:10")->Matches;
    // Anna's match is one of four in the first round, so the other three can end. In the second
    // round, only the match without her side can be played. That makes 3 + 1 = 4 of seven matches.
    EXPECT_EQ(std::ranges::count_if(matches, [](auto& match) { return match->IsFinished; }), 4)
        << "All matches must be over, except Anna's and those that wait for its winner";
}

TEST(TournamentsServer, DeveloperCommandsOpenFillAndAdvanceATournament) {
    const TestServer server;
    server.Set("clock=2030-01-01T12:00:00Z&seed=1&setting=developer-commands-enabled:true");
    const Entrant anna(server, "Anna");
    // Runs a developers' command, and returns the server's message, which is empty if the command has failed.
    auto runCommand = [&](const Text& key, std::vector<Text> words) {
        CommandEvent command;
        command.Key = key;
        command.Arguments = std::move(words);
        auto answer = Server::Testing::Client::Read<CommandResponse>(
            anna.Build(HttpMethod::Post, "debug-menu/commands", Pack(command)).Send());
        return answer->IsSuccess ? answer->Data->Message : Text();
    };
    // Both commands must fail: the first asks for seven players, which isn't a valid size, and the
    // second names another room.
    EXPECT_TRUE(runCommand("tournament-open", {"7", "night-owls"}).Empty() &&
        runCommand("tournament-open", {"8", "summit"}).Empty());
    const Text cup = runCommand("tournament-open", {"8", "night-owls"});
    // Three registered players and Anna fill four of the eight places. The command that completes
    // the tournament must therefore also deal with the free ones.
    EXPECT_FALSE(runCommand("tournament-register-players", {cup, "3"}).Empty());
    EXPECT_FALSE(anna.JoinAndGetError(cup));
    EXPECT_FALSE(runCommand("tournament-complete", {cup}).Empty());
    // All matches are over, except Anna's and those that wait for its winner.
    const auto shown = anna.LoadState(cup)->Tournament;
    EXPECT_EQ(shown->Status, ACTIVE);
    EXPECT_EQ(std::ranges::count_if(shown->Matches, [](auto& match) { return match->IsFinished; }), 4);
}

// ---- The client ----

struct TournamentRooms : testing::Test, RunningChat {
    void EnterRoom() {
        Tap("RoomsButton");
        Tap("Room-night-owls");
        Tap("Accept");
    }
    // Opens when the player first sees a tournament.
    void CloseHowToPlay() {
        // This waits for the popup, so call it only where the popup is due. It would fail on a
        // tournament opened later in the same test.
        AwaitPopup("GameRooms_HowToPlay_Tournaments");
        Tap("Card/Accept");
    }
    // Lets time go by while others play, until the condition is true.
    void SkipUntil(const std::function<bool()>& until) {
        // The condition is checked before each step, so no time is skipped if it's already true.
        // Otherwise at most 200 × 10 = 2000 seconds go by, a little over half an hour. The short
        // wait lets the client take in what has happened.
        for (int i = 0; i < 200 && !until(); ++i) {
            Skip(TimeSpan::FromSeconds(10));
            Wait(0.4);
        }
        EXPECT_TRUE(until());
    }
};

TEST_F(TournamentRooms, ADevelopersTournamentOpensAndDotsTurnItsPages) {
    // The setting and the console must be ready before the client starts.
    settings["developer-commands-enabled"] = "true";
    GameConsole::Enable();
    Start();
    EnterRoom();
    AwaitNode("Create");

    // With 64 players there are 64 / 8 = 8 pages for the first rounds and one for their eight
    // winners, which makes the nine dots used below.
    GameConsole::Parse("tournament-add 64");
    WaitUntil([] { return Shows("TournamentLobbyPopup", "Test"); });
    CloseHowToPlay();

    // The last of the nine dots brings the last page into the middle.
    Hand::Find("Pages").Child(8).name = "LastDot";
    // Tap looks for a node by its name, so the dot has just been given one of its own.
    Tap("LastDot");
    WaitUntil([] {
        // The page slides into place, so its middle is compared with that of the visible area
        // until they are less than one unit apart.
        const float middle = Hand::Middle(Hand::Find("Brackets")).x;
        return std::abs(Hand::Middle(Hand::Find("Slides").Child(8)).x - middle) < 1;
    });

    // A tournament that no player has named has a translated name, also in the messages of the room.
    Service<ILocalizationService>()->ChangeLocale(GameLocale::French, nullptr);
    ChatMessageDto won;
    won.MessageType = EnumName(MessageType::TOURNAMENT_CHAMPION);
    won.Message = R"({"PlayerId": 1, "TournamentName": "Special Tournament"})";
    ChatRoomMessageFactories lines;
    lines.SetServerTypes({won.MessageType});
    const ChatRoomModel room("room", {}, {});
    auto translatedName = [&] {
        return lines.Create(won, room).As<TournamentSummaryMessageModel>()->TournamentName;
    };
    // The new language may take a while to load. Each try creates the message again, so it picks
    // up the translation as soon as it's there.
    WaitUntil([&] { return translatedName() == "Tournoi spécial"; });
}

// The player at this client only watches, while Anna and computer players take part. The client is
// cut off from the news, must show the old state, and has to catch up when it learns that it has
// missed something.
TEST_F(TournamentRooms, SpectatorsSeeTheWinnerAfterALostConnection) {
    Start();
    EnterRoom();
    AwaitNode("Create");
    const Entrant anna(Service<NetworkService>()->BaseUrl, "Anna");
    const Text cup = anna.ListTournaments().at(0)->Id;
    EXPECT_FALSE(anna.JoinAndGetError(cup));
    Service<INavigationService>()->Navigate(NavigationViews::POPUP_TOURNAMENT_LOBBY, cup);
    CloseHowToPlay();
    WaitUntil([] { return Shows("TournamentLobbyPopup", "Anna"); });

    // The client misses how the tournament ends.
    for (auto& channel : {"private-tournament-" + cup, Text("private-gameroom-night-owls")}) {
        // Both the tournament's and the room's channel must go, so that neither can tell the
        // client about the end.
        Service<IPusherService>()->Unsubscribe(channel);
    }
    // Anna's own requests show when the tournament is over, and they don't touch the client's
    // copy. The loop stops after six hours at the latest.
    for (int hours = 0; hours < 6 && anna.LoadState(cup)->Tournament->Status != FINISHED; ++hours) {
        Skip(TimeSpan::FromHours(1));
    }
    // Without this wait, the next check could pass just because the news hadn't arrived yet.
    Wait(2);
    EXPECT_FALSE(Shows("TournamentLobbyPopup", "has won the tournament"));

    DomainEvents::Raise(Kindrel::NewsMissedEvent{});
    WaitUntil([] { return Shows("TournamentLobbyPopup", "has won the tournament"); });

    // The room lists the next tournament.
    Service<IPopupsService>()->CloseTopmostPopupNoBlackout();
    const auto listed = anna.ListTournaments();
    // The finished tournament may still be in the list, so the next one is found by its open
    // status. Its node proves that the room's page has caught up too, not only the popup.
    const auto next = std::ranges::find(listed, OPEN, [](auto& each) { return each->Status; });
    AwaitNode(Concat("Tournament-", (*next)->Id));
}

// Follows one player through a tournament: creating it, winning the first match, losing the next,
// and watching the end. The player enters the room before Anna and so becomes its leader.
TEST_F(TournamentRooms, ALeaderCreatesPlaysAndWatchesATournament) {
    Start();
    EnterRoom();
    AwaitPopup("GameRooms_HowToPlay_Leader");
    Tap("Card/Accept");
    const Entrant anna(Service<NetworkService>()->BaseUrl, "Anna");

    Tap("Create");
    Tap("TournamentTitle");
    Hand::Type("Café");
    Tap("CreateTournamentPopupPopup/Card/Accept");
    AwaitNode("Invalid");
    EXPECT_EQ(TextOf("Invalid"), "No accents or emojis, please.");
    Tap("TournamentTitle");
    // Selects the rejected name, so that typing replaces it instead of adding to it.
    Hand::Press(Key::SelectAll);
    Hand::Type("Owl Cup");
    EXPECT_EQ(TextOf("Time/Choice/Text"), "3d");  // the longest time is the default
    WaitUntilStill();
    Tap("CreateTournamentPopupPopup/Card/Accept");
    WaitUntil([] { return Shows("OpenTournaments", "Owl Cup"); });
    WaitUntilStill();

    const Text cup = anna.IdOf("Owl Cup");
    // Anna joins first and the player second, so the two meet in match 0.
    EXPECT_FALSE(anna.JoinAndGetError(cup));
    Tap(Concat("Tournament-", cup));
    WaitUntil([] { return Shows("Brackets", "Anna"); });
    WaitUntilStill();
    CloseHowToPlay();
    Tap("JoinTournament");
    WaitUntil([] { return Shows("TournamentLobbyPopup", "Seats taken"); });
    WaitUntilStill();

    // Anna has the first turn. When it becomes the player's, the tournament's model tells so.
    WaitUntil([] { return IsOnBoard() && !Service<IPopupsService>()->IsPopupOpen(); }, 120);
    WaitUntilStill();
    const int own = Service<ILexaroProfileService>()->Self()->UserId;
    // The service keeps one controller per id, so this is the same one that the open pages use.
    const auto tournament = Service<TournamentService>()->GetOrCreateController(cup);
    bool isPlayersTurnTold = false;
    // The subscription lasts as long as this connection, so it must stay in scope until the check
    // below.
    const Connection changed =
        tournament->Model->OnChange([&] { isPlayersTurnTold = tournament->IsPlayersTurn(); });
    const auto match = Service<IGameDataService>()->GetGameById(tournament->Model->GameId);
    // Only the client's copy of the game changes, and the server isn't told. The event then makes
    // the service update each tournament's match, and the model reports the change. The check
    // follows without a wait, so all this must happen within Raise.
    match->CurrentPlayerId = own;
    GamesUpdatedEvent::Raise(std::vector{match->GameId}, std::vector{match}, std::vector<int>());
    EXPECT_TRUE(isPlayersTurnTold);

    // Anna gives up, and the player goes on to the next round.
    anna.Resign(anna.LoadState(cup)->CurrentGameId, own);
    WaitUntil([] { return IsShown("Onward"); });
    WaitUntilStill();
    // After a win, the way on leads to the tournament's page instead of back to where the player
    // came from.
    Tap("Onward");
    WaitUntil([] { return IsShown("TournamentLobbyPopup"); });
    WaitUntilStill();

    // The next match opens by itself as soon as its opponent is known.
    SkipUntil([] { return IsOnBoard(); });
    AwaitNoPopup();
    AwaitTurn();
    PlayAWord();
    ChooseInMenu({"Resign", "ConfirmResign"});
    // After the loss, the player is back in the room, where the chat names the winner of the
    // round. The card there leads to the tournament again, now as a spectator.
    WaitUntil([] { return Shows("Messages", "won a round of Owl Cup"); });
    WaitUntilStill();
    Tap("Tournament/Card");
    SkipUntil([] { return Shows("TournamentLobbyPopup", "has won the tournament"); });
    WaitUntilStill();
}

// Seven people and the player at this client fill all eight places, so no computer player takes
// part and the test decides each result.
TEST_F(TournamentRooms, TheWinnerOfTheFinalIsCongratulated) {
    Start();
    std::deque<Entrant> people;
    for (auto* name : {"Anna", "Bobby", "Cyril", "Doris", "Edgar", "Fiona", "Gavin"}) {
        people.emplace_back(Service<NetworkService>()->BaseUrl, name);
    }

    EXPECT_FALSE(people[0].CreateAndGetError("Owl Cup"));
    const Text cup = people[0].IdOf("Owl Cup");
    // These seven must join before the player does, because the order of joining decides the
    // seats.
    for (auto& person : people) EXPECT_FALSE(person.JoinAndGetError(cup));

    EnterRoom();
    Tap(Concat("Tournament-", cup));
    CloseHowToPlay();
    Tap("JoinTournament");
    WaitUntil([&] { return people[0].LoadState(cup)->Tournament->Status == ACTIVE; });

    // In each match, the player with the first turn gives up. The player at this client has the last seat,
    // and so never has the first turn.
    for (int index = 0; index < 7; ++index) {
        // Before the final ends, the player must have its board open with no popup in front,
        // because the button tapped afterwards belongs to the end of that game.
        if (index == 6) WaitUntil([] { return IsOnBoard() && !Service<IPopupsService>()->IsPopupOpen(); });
        const auto seats = people[0].LoadState(cup)->Tournament->Matches[size_t(index)]->Positions;
        // The list holds only the other seven. The search works because the player at this client
        // has the second seat in matches 3, 5 and 6 and never has to give up.
        auto& loser =
            *std::ranges::find(people, seats[0]->UserId, [](auto& person) { return person.userId; });
        loser.Resign(loser.LoadState(cup)->CurrentGameId, seats[1]->UserId);
    }
    Tap("Onward");
    // The congratulation isn't opened by a tap of its own: it must follow by itself once the
    // player has moved on from the final.
    AwaitPopup("TournamentWinnerPopup");
    EXPECT_NE(TextOf("TournamentWinnerPopupPopup").find("You have won the tournament."), std::string::npos);
}
