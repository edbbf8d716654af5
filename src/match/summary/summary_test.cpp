// Tests the summary at the end of a match, on the screen and against the real server.
#include <gtest/gtest.h>

#include "engine/display.h"
#include "engine/hand.h"
#include "engine/label.h"
#include "engine/node.h"
#include "engine/painter.h"
#include "engine/pointer.h"
#include "framework/shell/api/loading_screen_service.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/toast_service.h"
#include "match/board/testing.h"
#include "match/core/api/turn_service.h"
#include "match/core/turn_data.h"
#include "match/summary/api/game_completed_events.h"
#include "match/summary/api/match_summary_service.h"
#include "match/summary/match_summary_vm.h"
#include "match/summary/summary_builder.h"
#include "platform/foundation/api/records/game_lists.h"
#include "platform/foundation/data_event_service.h"
#include "platform/games/api/game_events.h"
#include "platform/games/game_queries.h"
#include "rules/modes/testing.h"
#include "rules/words/bots/bot_move_helper.h"
#include "social/chat/chat_room_service.h"

namespace Lexaro {
namespace {

using Reason = MatchSummaryGameOverReason;

// Each case is asked twice about the same match, once for the winner 11 and once for the loser 22.
// Only the status, the reason and the right to cancel differ between the cases.
TEST(SummaryReasons, DescribeTheEndFromThePlayersPointOfView) {
    using enum GameOverReason;
    struct Case {
        GameStatus status;
        GameOverReason reason;
        bool canCancel;
        Reason winner, loser;
    };
    const Case cases[] = {
        {GameStatus::Resigned, USER_RESIGNED, true, Reason::OPPONENT_CANCELLED, Reason::YOU_CANCELLED},
        {GameStatus::Resigned, USER_RESIGNED_OUT_OF_TURN, false, Reason::SINGLE_OPPONENT_RESIGNED,
            Reason::YOU_RESIGNED},
        {GameStatus::Rejected, USER_REJECTED, true, Reason::OPPONENT_REJECTED, Reason::YOU_REJECTED},
        // The loser has played the last tile.
        {GameStatus::Won, LAST_TILE_PLAYED, false, Reason::OPPONENT_PLAYED_LAST_TILE,
            Reason::YOU_PLAYED_LAST_TILE},
        {GameStatus::Won, SIX_ZERO_RULE_GAME_OVER, false, Reason::PASSED_TWICE, Reason::PASSED_TWICE},
        {GameStatus::Won, RAN_OUT_OF_TIME, false, Reason::GAME_OVER, Reason::GAME_OVER},
    };
    TestGame match;
    match.Start();
    // This is the rack of player 22. WasEndedBy finds the player of the last tile by the empty
    // rack, so the case LAST_TILE_PLAYED depends on it.
    match.Player(1).Rack.clear();
    match.game->WinningPlayerId = 11;
    // Both ids stay set for all cases. The status decides which of them counts: a resignation
    // looks at the resigning player, a rejection at the winner.
    match.game->ResigningPlayerId = 22;

    for (auto& c : cases) {
        match.game->Status = c.status;
        match.game->GameOverReason = c.reason;
        EXPECT_EQ(GameOverReasonOf(*match.game, 11, c.canCancel), c.winner) << EnumName(c.reason);
        EXPECT_EQ(GameOverReasonOf(*match.game, 22, c.canCancel), c.loser) << EnumName(c.reason);
    }
}

// The fixture of the tests that play real matches. PlayUnseen stores the id of its match in
// `gameId`, and most helpers and tests refer to that match, even after a rematch has begun.
struct Summary : testing::Test, RunningMatch {
    static constexpr int Human = 11;  // a computer player that looks like a person
    Service<IGameDataService> games;
    Text gameId;

    Summary() { StartWithSeed(); }
    // Plays a match unseen. The player lays the best words or, without `laysWords`, always passes.
    void PlayUnseen(std::vector<int> opponents, bool laysWords, int turns = 100) {
        gameId = CreateGame(GameMode::MODERN, opponents)->GameId;
        // Each round is one action of the player and the answers of the opponents. The limit keeps
        // a match that doesn't end from running on forever.
        for (; turns > 0 && !games->GetGameById(gameId)->IsGameOver(); --turns) {
            auto play = Make<PlayTilesAction>();
            if (laysWords) {
                play->Tiles = BotMoveHelper::SuggestPlayerMaxMove(OwnUserId(), *games->GetGameById(gameId));
            }
            // No tiles means a pass, either because the player is meant to pass or because no word
            // was found.
            if (play->Tiles.empty()) {
                PostAction(Make<PassTurnAction>());
            } else {
                PostAction(play);
            }
            // The record is fetched anew at each check, because PlayTurn and the server's answers
            // can put another one in its place.
            WaitUntil([&] {
                const auto game = games->GetGameById(gameId);
                return game->IsGameOver() || game->CurrentPlayerId == OwnUserId();
            });
        }
    }
    // Applies the player's action to the client's record of the match, and sends it to the server.
    void PostAction(const Ref<ActionBase>& action) {
        // The rules work on a copy, so the client's record stays as it is until PlayTurn receives
        // the new state together with the request for the server.
        HxGameProgressManager rules(DeepCopy(games->GetGameById(gameId)));
        rules.Init(DictionaryManager::ForLocale(GameLocale::English_US));
        rules.ProcessAction(TestGame::By(OwnUserId(), action));
        games->PlayTurn(rules.CurrentGame, rules.GetProcessRequest());
        // The next action must not start while this one is still on its way.
        WaitUntil([&] { return !games->HasPendingAction(gameId); });
    }
    // Plays two turns without showing them. Then opens the match, gives it up, and skips the beginning of the
    // summary. Returns when the summary has this button.
    void GiveUpAndAwait(std::string_view button) {
        // Words have been laid by then, so giving up is a resignation and not a cancellation, and
        // the summary has best words to show.
        PlayUnseen({Human}, true, 2);
        Service<ILexaroTurnService>()->SaveTurn(gameId, "2");
        EnterGame(gameId);
        AwaitTurn();
        ChooseInMenu({"Resign", "ConfirmResign"});
        Tap("Skip");
        AwaitNode(button);
    }
    void OpenPastGames() {
        Service<INavigationService>()->Navigate(NavigationViews::POPUP_MATCH_HISTORY);
        AwaitNode("Result");
        Wait(0.5);
    }
    // The way through the lobby matters: leaving the summary drops the finished match from the
    // client, so a past game has to be loaded again.
    void GiveUpAndSeePastGames() {
        GiveUpAndAwait("Rematch");
        Tap("ToLobby");
        AwaitLobby();
        OpenPastGames();
    }
    // Opens a match that is over. The board shows none of its turns again.
    void OpenFinishedMatch() {
        Service<ILexaroTurnService>()->SaveTurn(gameId, "99");
        EnterGame(gameId);
        AwaitNode("Banner");
    }
    void AwaitMatch(const Text& id, Where where = Where::current()) {
        // The checks go from left to right, and Board() is asked only when there is a board with a
        // model. While the scene changes, there may be none.
        WaitUntil([&] { return IsOnBoard() && Manager().BoardModel() && Board().GameId() == id; },
            DefaultLimit, where);
    }
    // Returns when the player can begin the match that follows `gameId`.
    void AwaitNextMatch(Where where = Where::current()) {
        // The id of the next match isn't known in advance, so any other id than the old one will
        // do.
        WaitUntil([&] { return IsOnBoard() && Manager().BoardModel() && Board().GameId() != gameId; },
            DefaultLimit, where);
        AwaitRack(where);
    }
    // A node in the row of a player. The first row is the winner's.
    Node& NodeInRow(int row, std::string_view name) {
        // Rows count from 0 and the nodes from 1, so row 0 is "Player1".
        return *AwaitNode("Players").Find(Concat("Player", row + 1, '/', name));
    }
    std::string ShownScore(int row) { return NodeInRow(row, "Score").Get<Label>()->text->Str(); }
    // Seats follow the order of the game record, while rows follow the result. The two agree only
    // if the winner sits in seat 0, as in the test of a win below.
    std::string FinalScore(int seat) { return Concat(Board().Rules().Game->Players[size_t(seat)]->Score); }
    bool IsInLobby() {
        // The scene can already be the lobby while the navigation is still at work, so both are
        // checked.
        return Service<INavigationService>()->CurrentScene() == NavigationRoute::LOBBY &&
            !Service<INavigationService>()->IsBusy();
    }
    void AwaitLobby(Where where = Where::current()) {
        WaitUntil([&] { return IsInLobby(); }, DefaultLimit, where);
    }
};

TEST_F(Summary, CountsTheRacksAndCelebratesAWin) {
    PlayUnseen({Human}, true);
    OpenFinishedMatch();
    std::vector<Text> reportedResults;
    // The subscription begins after the match was opened and is declared after the list it writes
    // to, so it goes out of scope first.
    auto resultConnection = Service<IDataEventService>()->Subscribe<GameCompletedEvent>(
        [&](auto& event) { reportedResults.push_back(event.GetEventIndices().back()); });

    Wait(2.5);
    std::string before = ShownScore(0) + ShownScore(1);
    // Both scores are joined into one text, so a change of either shows that the count of the
    // racks has begun.
    WaitUntil([&] { return ShownScore(0) + ShownScore(1) != before; });
    AwaitNode("Rematch");
    Wait(1);
    EXPECT_TRUE(IsShown("Win") && NodeInRow(0, "Crown").ActiveSelf() && !NodeInRow(1, "Crown").ActiveSelf());
    EXPECT_EQ(ShownScore(0), FinalScore(0));
    EXPECT_EQ(ShownScore(1), FinalScore(1));

    Tap("ShowStats");
    Wait(2);
    auto best = Service<ILexaroTurnService>()->GetCelebrationTurnType(CelebrationTurnType::BEST_WORD);
    // The list is filled up to six with the first word, which is more than the summary shows. The
    // total must still be that of the turn.
    best->Words.resize(6, best->Words.at(0));
    EXPECT_EQ(BuildMatchSummary(*Board().Rules().Game)->GameStatsModel->BestWordsTotalScore, best->TurnScore)
        << "Words for which the summary has no room count, too";

    Tap("LeaveStats");
    Tap("ViewBoard");
    Wait(1);
    EXPECT_FALSE(IsShown("Win") || IsShown("Boost_WordSpyBoost"));

    Tap("Results");
    Tap("ViewBoard");
    Wait(1);
    TapAt(PositionOf(TileLayer::BOARD, Board().Squares.StartIndex()));
    Wait(1);
    EXPECT_TRUE(IsShown("AllWords"));
    // The first press closes only the list of words and leaves the player on the board. The second
    // one, below, leads to the summary.
    Hand::Press(Key::Back);
    Wait(1);
    EXPECT_FALSE(IsShown("AllWords") || IsShown("Win"));
    Hand::Type("a");  // does nothing, because the match is over
    Frame();
    Hand::Press(Key::Back);
    Wait(1);
    EXPECT_TRUE(IsShown("Win")) << "The back button leads from the board to the summary";

    Tap("ToLobby");
    // Going to the lobby also removes the finished match from the client.
    WaitUntil([&] { return IsInLobby() && !games->GetGameById(gameId); });
    // The whole list is compared, so a second report would fail the test, although the summary was
    // left and opened again several times.
    EXPECT_EQ(reportedResults, std::vector<Text>{"won"});
}

TEST_F(Summary, LeavesTheBoardVisibleInAWideWindow) {
    // The window is shared with the tests that follow, so its size is restored at the end.
    const auto size = Screen::Size();
    Display::OpenHidden(1600, 900);
    PlayUnseen({Human}, true);
    OpenFinishedMatch();
    Tap("Skip");
    AwaitNode("Rematch");
    Wait(1);

    const Vec2 corner = PositionOf(TileLayer::BOARD, 224);
    const auto isBoardOnTop = [=] {
        // The topmost hit decides whether the player can touch the board there. A panel above the
        // square would fail the check even if the board could be seen through it.
        return EventSystem::RaycastAll(corner).at(0).component->node->IsBelow(Hand::Find("Board"));
    };
    EXPECT_TRUE(isBoardOnTop());
    EXPECT_GT(Hand::Middle(Hand::Find("Rematch")).x, corner.x);

    Tap("OpenChat");
    AwaitNode("LeaveChat");
    Wait(0.5);
    EXPECT_FALSE(isBoardOnTop()) << "While the chat is open, the player can't touch the board";
    // Press and release come in separate frames, as in a real click. The click closes the chat,
    // and the summary behind it must stay.
    for (auto kind : {Input::Event::Down, Input::Event::Up}) {
        Input::Post({kind, Input::Mouse, corner});
        Frame();
    }
    WaitUntil([] { return !IsShown("LeaveChat"); });
    EXPECT_TRUE(IsShown("Rematch"));
    Display::OpenHidden(int(size.x), int(size.y));
}

TEST_F(Summary, SkippingShowsTheFinalScoresOfALoss) {
    // The player passes on each turn, so the computer players win, and there are four rows to
    // check.
    PlayUnseen({Human, 12, 13}, false);
    OpenFinishedMatch();
    Wait(3.2);

    Tap("Skip");
    Tap("Skip");
    WaitUntil([] { return IsShown("ToLobby"); }, 1.5);
    // This tap was still meant to skip, so it must not lead to the lobby.
    TapAt(Hand::Middle(Hand::Find("ToLobby")));
    WaitUntil([] { return !IsShown("Skip"); }, 1.5);

    std::vector<int> scores;
    for (auto& player : Board().Rules().Game->Players) scores.push_back(player->Score);
    // The rows are ordered by score with the highest first, so the scores are sorted in the same
    // way before they are compared.
    std::ranges::sort(scores, std::greater());
    for (int row = 0; row < 4; ++row) EXPECT_EQ(ShownScore(row), Concat(scores[size_t(row)]));
    EXPECT_TRUE(IsShown("Rematch"));
    EXPECT_TRUE(IsShown("Loss"));

    Wait(1);
    // The name must be read while the summary is still shown, to compare it with the heading above
    // the board.
    const std::string winner = TextOf("Players/Player1/Name");
    Tap("ViewBoard");
    Wait(1);
    EXPECT_EQ(TextOf("Top/Result"), winner + " won");
    Tap("Results");
    Wait(1);

    // When the same screen gets another summary, it counts the tiles again.
    auto& screen = *AwaitNode("MatchSummaryVM").Get<MatchSummaryVM>();
    auto tie = BuildMatchSummary(*Board().Rules().Game);
    tie->WinState = MatchSummaryWinStates::DRAW;
    tie->GameOverReason = Reason::PASSED_TWICE;
    tie->ScoreAdjustmentMode = MatchSummaryScoreAdjustmentMode::SUBTRACT_SELF_RACK;
    for (auto& player : tie->PlayerModels) {
        player->IsWinner = false;
        player->FinalScore = 300;
    }
    // The model at index 1 is the first opponent, since the player's own is at the front. All
    // final scores are equal, so only having left can put this player in the last row.
    tie->PlayerModels[1]->IsPlayerEligibleForRematch = false;
    // The scores at the start of the count were computed for the old result, so they must be
    // computed again after the changes and before the summary is bound.
    tie->ComputeScoresBeforeRacks();
    screen.Bind(tie);
    Frame();
    EXPECT_FALSE(IsShown("ToLobby"));
    // The racks are still to be subtracted, so the row must begin with another score than the
    // final one and reach 300 at the end.
    EXPECT_NE(ShownScore(0), "300");
    AwaitNode("ToLobby");
    EXPECT_EQ(ShownScore(0), "300");
    EXPECT_TRUE(IsShown("Player4/Gone")) << "Players who have left come last, with a mark";
    EXPECT_FALSE(IsShown("Player3/Gone"));

    // A match that was given up at its beginning is canceled, and counts for nobody.
    auto early = DeepCopy(Board().Rules().Game);
    // The copy names the player as the winner, which alone would make it a win. The cancellation
    // must take precedence, so neither the win nor a crown may appear.
    early->Status = GameStatus::Resigned;
    early->GameOverReason = GameOverReason::USER_RESIGNED;
    early->WinningPlayerId = OwnUserId();
    early->ResigningPlayerId = Human;
    GetParcel<ClassicLexaroDataParcel>(early->Data)->Actions.resize(3);
    screen.Bind(BuildMatchSummary(*early));
    Frame();
    AwaitNode("ToLobby");
    Wait(1);
    EXPECT_EQ(TextOf("Hero"), "Game canceled");
    EXPECT_FALSE(IsShown("Win") || IsShown("Crown"));
    Hand::Press(Key::Back);
    AwaitLobby();
}

TEST_F(Summary, ARematchIsOneNewGameAgainstTheSameOpponent) {
    GiveUpAndAwait("Rematch");
    Wait(0.5);

    EXPECT_EQ(TextOf("Reason"), "You gave up");
    // A resignation gets no score adjustment from AdjustmentOf, so the tiles stay in the hidden
    // state that ArrangeLayout gave them.
    for (auto& player : AwaitNode("MatchSummaryVM").Get<MatchSummaryVM>()->Model()->PlayerModels) {
        EXPECT_EQ(player->RackTilesRemaining.at(0)->AnimateState, TileAnimationType::INTRO_HIDE)
            << "After giving up, the racks aren't counted, and the players' names are in their place";
    }

    // The player blocks the opponent, and then lifts the block.
    for (bool blocked : {true, false}) {
        Service<ChatRoomService>()->SetUserBlocked(Human, blocked);
        // The button must follow the block while the summary is open: hidden while the opponent is
        // blocked, and back again afterwards.
        WaitUntil([&] { return IsShown("Rematch") != blocked; });
    }

    Tap("Rematch");
    Service<IMatchSummaryService>()->Rematch(nullptr);  // a second request, which changes nothing
    AwaitNextMatch();
    EXPECT_FALSE(IsShown("MatchSummaryVM"));

    // Exactly one game shows that the second request made no other match and that the finished one
    // is gone. The test stops here if this fails, because the next line needs the first entry.
    ASSERT_EQ(games->Games().size(), 1u);
    auto& next = *games->Games()[0];
    EXPECT_EQ(next.StartContext, StartContext::PostGameRematch);
    EXPECT_EQ(GetParcel<GameHeaderDataParcel>(next.Data)->LastGameId, gameId);
    EXPECT_TRUE(next.Player(Human));
    EXPECT_TRUE(LayWord());
    EXPECT_TRUE(IsShown("Boost_WordSpyBoost"));
}

TEST_F(Summary, ARematchStartedByTheOpponentCanBeAccepted) {
    GiveUpAndAwait("Rematch");
    auto rematch = games->GetGameById(CreateGame(GameMode::MODERN, {12})->GameId);
    // An ordinary game becomes a rematch of the finished one by this id alone.
    GetParcel<GameHeaderDataParcel>(rematch->Data)->LastGameId = gameId;

    // The player has begun the rematch, then the opponent.
    for (const char* offer : {"Rematch", "Accept rematch"}) {
        GamesUpdatedEvent::Raise(std::vector{rematch->GameId}, std::vector{rematch}, std::vector<int>());
        Wait(0.1);
        EXPECT_EQ(TextOf("Rematch"), offer);
        // The first player in the list counts as the one who began. The first round has the player
        // in front and offers "Rematch", the second has the opponent there and offers "Accept
        // rematch". The reversal after the loop puts the opponent in front again, so the rematch
        // is accepted and not started.
        std::ranges::reverse(rematch->Players);
    }
    std::ranges::reverse(rematch->Players);

    WaitUntil([] { return !IsShown("Skip"); });
    Hand::Press(Key::Enter);  // presses the large button
    AwaitMatch(rematch->GameId);
    WaitUntil([&] { return games->Games().size() == 1; });
}

TEST_F(Summary, ALateRematchDoesNotInterruptAnotherMatch) {
    GiveUpAndAwait("Rematch");
    const Text otherGameId = CreateGame(GameMode::MODERN, {12})->GameId;

    // The server's answers are held back, so the rematch is still pending when the player enters
    // the other match.
    const Connection hold = HoldRequests();
    Tap("Rematch");
    Wait(0.5);
    EnterGame(otherGameId);

    ControlServer("hold=off");
    // The test expects that nothing happens, so there is no condition to wait for, only enough
    // time for the late answer to do harm.
    Wait(3);
    EXPECT_EQ(Board().GameId(), otherGameId);
}

TEST_F(Summary, APastGameOpensAgain) {
    GiveUpAndSeePastGames();
    Tap("Row");
    AwaitMatch(gameId);
    AwaitNode("Banner");
    Tap("ToLobby");
    // The game was loaded just to be looked at, so it must not stay in the client afterwards.
    WaitUntil([&] { return IsInLobby() && !games->GetGameById(gameId); });
}

TEST_F(Summary, ANoticeAppearsIfAPastGameCannotBeOpened) {
    allowsClientErrors = true;
    GiveUpAndSeePastGames();

    // Only requests that end in this game's id get a broken answer. The rest of the client goes on
    // working.
    ControlServer(Concat("route=hxgame/", gameId, "$&faults=garbage"));
    Tap("Row");
    AwaitNode("Toast");
    EXPECT_EQ(
        TextOf("Toast"), "Not available now | The game could not be opened. Please check your connection.");
    // The game arrives late. By then, the player no longer waits for it.
    bool hasArrived = false;
    games->GetGameFromServer(gameId, [&](const auto&) { hasArrived = true; });
    // The game is missing before the answer, too, so its absence proves something only once the
    // answer has arrived.
    WaitUntil([&] { return hasArrived && !games->GetGameById(gameId); });
    EXPECT_TRUE(IsInLobby());
}

TEST_F(Summary, APastGameWithoutWordsCannotBeReopened) {
    // Nobody has laid a word when the player gives up, so there is no board worth keeping.
    EnterGame(CreateGame(GameMode::MODERN, {Human})->GameId);
    AwaitTurn();
    ChooseInMenu({"Resign", "ConfirmResign"});
    // The test accepts the lobby as well as the summary here, and goes to the lobby itself if it
    // isn't there yet.
    WaitUntil([&] { return IsInLobby() || IsShown("ToLobby") || IsShown("Skip"); });

    if (!IsInLobby()) Service<INavigationService>()->Navigate(NavigationViews::LOBBY_HOME);
    AwaitLobby();

    OpenPastGames();
    Tap("Row");
    AwaitNode("Toast");
    EXPECT_EQ(TextOf("Toast"), "Only the result is kept | The board of this game can’t be opened again.");
}

TEST_F(Summary, ACancelledRematchLeadsToTheLobby) {
    GiveUpAndAwait("Rematch");

    // The callback must not run after the loading was canceled, so it fails the test if it does.
    Service<IMatchSummaryService>()->Rematch([](auto&) { ADD_FAILURE(); });
    Service<ILoadingScreenService>()->CancelLoading();
    // The new match is still created and appears among the player's games. The cancellation only
    // keeps the player from being taken to it.
    WaitUntil([&] { return IsInLobby() && games->GetActiveGameWithPlayer(Human); });
    Wait(1);
    EXPECT_TRUE(IsInLobby());
}

TEST_F(Summary, AFailedRematchShowsANotice) {
    allowsClientErrors = true;
    GiveUpAndAwait("Rematch");

    // The server offers no rematch in this mode.
    Service<ILexaroTurnService>()->GameDetailDto()->GameMode = GameMode::SHOWDOWN;
    Tap("Rematch");
    AwaitLobby();

    Wait(0.3);
    EXPECT_TRUE(Service<IToastService>()->ToastVisible());
}

TEST_F(Summary, ShowsTheBestWordOnceIfItIsAlsoTheLongest) {
    // The seed must be set before the match is created. The test needs a match whose best turn
    // also holds the longest word, and other tiles might not give one.
    ControlServer("seed=11");
    GiveUpAndAwait("Rematch");
    Tap("ShowStats");
    Wait(1.5);
    EXPECT_TRUE(TextOf("Best/Head/By").ends_with(" · also the longest word")) << TextOf("Best/Head/By");
    EXPECT_FALSE(IsShown("Longest/Head"));
}

TEST_F(Summary, ARematchCanAlsoBeStartedFromTheBoard) {
    GiveUpAndAwait("Rematch");
    Tap("ViewBoard");
    Wait(0.5);
    Tap("FooterRematch");
    AwaitNextMatch();
    // The rematch from the board must keep the opponent, just like the one from the summary.
    EXPECT_TRUE(Board().Rules().Game->Player(Human));
}

TEST_F(Summary, AskingTheCoachAfterALossStartsACoachedGame) {
    ReachLevel(3);
    GiveUpAndAwait("AskCoach");
    Tap("AskCoach");
    AwaitNextMatch();
    // The finished match was a MODERN one, so the mode shows that the coach's game isn't a plain
    // rematch.
    EXPECT_EQ(Board().GameMode(), GameMode::EDUCATION);
}

}
}
