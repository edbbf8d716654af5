/*
 * Plays lessons with the coach through the user interface, against a server that the tests steer
 * with ControlServer. A test starts the app with StartWithCoach, opens a lesson with BeginLesson
 * or the service, and then lays the best or the weakest word to draw praise or a warning. The
 * results are read from the nodes on the screen and compared with the lesson's own data, so few
 * scores have to be written down. After a turn is played, the tests wait until it is the player's
 * turn again before they go on.
 */
#include <gmock/gmock.h>

#include "education/api/education_service.h"
#include "education/testing.h"
#include "engine/hand.h"
#include "framework/assets/api/localization_service.h"
#include "framework/shell/api/navigation_service.h"
#include "framework/shell/api/trigger_service.h"
#include "match/core/game_boosts.h"
#include "match/hud/header_vm.h"
#include "platform/foundation/api/records/game_lists.h"
#include "platform/foundation/testing.h"
#include "rules/board/api/lexaro_errors.h"
#include "rules/modes/api/records/coaching.h"
#include "rules/modes/api/records/coaching_assessment.h"
#include "rules/play/api/records/game_requests.h"
#include "rules/words/bots/base_bot.h"
#include "rules/words/bots/bot_move_helper.h"
#include "rules/words/bots/laid_tiles.h"
#include "social/api/chat_message_model.h"

using namespace Lexaro;
using enum BoardManagerStates;

namespace {

struct Coaching : Pupil {
    static constexpr GameLocale English = GameLocale::English_US;
    Service<IEducationService> education;
    Service<INavigationService> navigation;

    void StartWithCoach() {
        Start();
        ReachLevel(3);
        // The feature counts as active once the options, the glossary and the statistics have
        // arrived. Before that, OpenGame leads to the lobby at most and CreateGame answers null,
        // so a test that went on sooner would get no lesson.
        WaitUntil([&] { return education->IsFeatureActive(); });
    }
    static Ref<EducationDataParcel> LessonData() {
        return GetParcel<EducationDataParcel>(Board().Rules().Game->Data);
    }
    // Lays the tiles without playing them. Each tile needs a place on the board, since its
    // BoardIndex is read unchecked.
    void LayTiles(const std::vector<Ref<TransferTile>>& tiles) {
        Wait(1);
        for (auto& tile : tiles) {
            LayTile(*Tile::GetLetterForFlag(English, tile->Flags), *tile->BoardIndex,
                Tile::IsBlankTile(tile->Flags));
        }
    }
    void LayWeakestWord() {
        auto& classic = *Board().Rules().Classic;
        const auto rack = BotMoveHelper::CreateRack(English, Board().Rules().RackOf(OwnUserId()));
        // The last of the sorted moves serves as the weakest. The list must not be empty, so the
        // rack and the board have to allow at least one word from the common dictionary.
        const auto moves = DawgBoardScanner(DawgFile{English, DawgType::Common})
                               .GetSortedMoves(*classic.BoardLayout, *classic.BoardState, rack);
        LayTiles(BotMoveHelper::ToTransferTiles(
            MoveToPlayedTiles(rack, moves.back(), *classic.BoardLayout, *classic.BoardState, English)));
    }
    // Begins a lesson in the coach's lobby.
    void BeginLesson(int seed = 7) {
        navigation->Navigate(NavigationViews::POPUP_EDUCATION_LOBBY);
        // Set before the tap on Play, which leads to the request for a new game, so that the seed
        // is in force when the server handles it.
        ControlServer(Concat("seed=", seed));
        Tap("Middle/Play");
        WaitUntil(IsOnBoard);
        AwaitTurn();
        Wait(1);
    }
    // Returns the word's score at the player's next turn.
    int PlayBestWord() {
        // Held from before the tiles are laid, because its score is returned only after the
        // opponent has replied.
        const auto best = LessonData()->MoveAssessor->BestSuggestedMove()->Move;
        LayTiles(best->Tiles);
        Tap("Playing/Play");
        // Right after the tap it may still look like the player's turn. Waiting for the opponent's
        // state first keeps AwaitTurn from returning too early.
        AwaitState(READY_OPPONENT_PLAYER);
        AwaitTurn();
        return best->Score;
    }
    // Asks the server for a lesson with the coach. Returns the server's error, or null.
    Ref<Error> RequestLesson(int opponent, const Text& level) {
        // Goes straight to the server, past the app's own checks, so that the test sees the
        // server's rules. The level travels in the metadata, the coach as the opponent's user id.
        auto request = Make<LexaroGameCreateRequest>();
        request->GameType = GameType::LEXARO;
        request->GameMode = Lexaro::GameMode::EDUCATION;
        request->SetOpponentUserId(opponent);
        request->Metadata.Add("education-coaching-level-id", level);
        return Post<GameDetailDto>("hxgame", request)->Error;
    }
};

// Walks from the events tab to a single topic and back again. The last wait shows that leaving the
// glossary brings the player back to the coach's lobby.
TEST_F(Coaching, TheEventsTabLeadsToTheGlossary) {
    StartWithCoach();
    Tap("EventsTab");
    ScrollTo("EventsLobbyV2/List", "EventCardEducation");
    Tap("EventCardEducation");
    AwaitNode("Middle/Play");

    Tap("Doors/Glossary");
    Tap("Topics/Topic");
    AwaitNode("Blocks/Block");
    EXPECT_TRUE(TextOf("Blocks").starts_with("A square counts only"));
    Tap("Accept");
    Tap("EducationGlossaryPopupPopup/container/Content/PageHeader/Back");
    AwaitNode("Middle/Play");
}

TEST_F(Coaching, TheCoachWarnsOfWeakMovesAndPraisesGoodOnes) {
    StartWithCoach();
    BeginLesson();
    // Sorted, because tiles that are taken back may return to the rack in another order.
    const std::string rack = Sorted(Rack());

    // The coach advises against passing.
    ChooseInMenu({"Pass", "ConfirmPass"});
    AwaitNode("Choices/PassAnyway");
    // The expected score comes from the lesson's data, so the test doesn't depend on which tiles
    // the player was dealt.
    const int missedScore = LessonData()->LastAssessment->Assessment->Move->Score;
    EXPECT_EQ(
        TextOf("Bubble/Message"), Concat("Don’t pass yet: there is a word worth ", missedScore, " points."));
    Tap("Choices/Undo");
    WaitUntil([] { return !IsShown("Choices/Undo"); });
    // The pass wasn't played.
    EXPECT_EQ(Turns(), "BOOST");

    // While the coach gives advice, the player can use neither boosters nor the back button. Taking a word
    // back costs no gems.
    const int gems = Service<ILexaroProfileService>()->GetInventory("Gems");
    const auto canBoost = [] {
        return !Service<ILexaroGameService>()
                    ->Boosts()
                    .GetBoostByType(BoostType::EducationQuickWordBoost)
                    ->IsDisabled;
    };
    // The second round shows that taking a word back restores everything: the same kind of word
    // can be laid again, and the coach warns again.
    for (int attempt : {1, 2}) {
        LayWeakestWord();
        Tap("Playing/Play");
        AwaitNode("Choices/PlayAnyway");
        // The next check demands that no tiles are busy, so movements on the screen have to end
        // first.
        WaitUntilStill();
        EXPECT_FALSE(canBoost() || Board().Tiles.IsBusy) << attempt;
        EXPECT_FALSE(Manager().LexaroHeaderVm()->GetBackButtonStatus())
            << "The player can't leave the match while the coach gives advice, " << attempt;
        Tap("Choices/Undo");
        WaitUntil([&] { return Sorted(Rack()) == rack; });
        EXPECT_TRUE(canBoost()) << attempt;
    }
    EXPECT_EQ(Service<ILexaroProfileService>()->GetInventory("Gems"), gems);

    // The coach praises the best word.
    std::vector<Text> praises;
    // `listening` has to live until the end of the test, because the last line counts the praises
    // again. It starts only here, after the warnings.
    auto listening = DomainEvents::RegisterDomainEventHandler<EducationCoachPraiseMessageEvent>(
        [&](auto& event) { praises.push_back(event.Message->Message); });
    PlayBestWord();
    EXPECT_EQ(praises.size(), 1u);

    // The coach also advises against exchanging tiles, but the player does it.
    ChooseInMenu({"Exchange"});
    Wait(0.4);
    // Moves one tile, the first on the rack, to the first place of the exchange rack.
    Drag(PositionOf(TileLayer::RACK, 0), PositionOf(TileLayer::TILE_SWAP_RACK, 0));
    Tap("ConfirmSwap");
    AwaitNode("Choices/SwapAnyway");
    Tap("Choices/SwapAnyway");
    AwaitState(READY_OPPONENT_PLAYER);
    AwaitTurn();
    // Still the one praise for the best word: going through with the exchange has added none.
    EXPECT_EQ(praises.size(), 1u);
}

TEST_F(Coaching, TheCoachSpeaksTheLanguageOfTheMenus) {
    StartWithCoach();
    // Changed before the lesson begins. The next check shows that the game nevertheless stays
    // English, so the language of the board and that of the coach's words are separate.
    Service<ILocalizationService>()->ChangeLocale(GameLocale::German, nullptr);
    BeginLesson();
    EXPECT_EQ(Board().Rules().Game->GameLocale(), English);

    ChooseInMenu({"Pass", "ConfirmPass"});
    AwaitNode("Choices/PassAnyway");
    EXPECT_THAT(TextOf("Bubble/Message"), testing::HasSubstr("Es gibt ein Wort"));
}

// Follows one lesson to its end and checks its figures in the match's own statistics and in the
// lobby, with a second lesson running meanwhile. Two turns count in the first lesson: the best
// word and a pass.
TEST_F(Coaching, AFinishedLessonIsCountedAndAnotherOneCanBegin) {
    StartWithCoach();
    BeginLesson();
    // A word that is taken back doesn't count.
    LayWeakestWord();
    Tap("Playing/Play");
    Tap("Choices/Undo");
    WaitUntil([] { return Board().Tiles.GetBoardPlayableTiles().empty(); });
    const int bestScore = PlayBestWord();
    ChooseInMenu({"Pass", "ConfirmPass"});
    Tap("Choices/PassAnyway");
    AwaitState(READY_OPPONENT_PLAYER);
    AwaitTurn();

    // A booster lays a word. Then the player gives up, and begins another lesson.
    Tap("Boost_EducationQuickWordBoost");
    WaitUntil([] { return !Board().Tiles.GetBoardPlayableTiles().empty(); });
    // Kept to tell the lessons apart. After the tap on Rematch the old board may still be there
    // for a moment, so the wait below also demands another id.
    const Text firstGameId = Board().GameId();
    ChooseInMenu({"Resign", "ConfirmResign"});
    Tap("More/ShowStats");
    AwaitNode("container/Content/Stats/Stat");
    // TextOf puts " | " between the texts, and in a regular expression a bar means "or". The dots
    // in the pattern stand in its place.
    EXPECT_THAT(TextOf("container/Content/Stats"),
        testing::ContainsRegex(Concat("Best move . ", bestScore, " .*Praised moves . 1")));
    Tap("Accept");
    Tap("Rematch");
    // BoardModel is tested before the game's id is read, since there may be no board while one
    // match gives way to the next.
    WaitUntil([&] { return IsOnBoard() && Manager().BoardModel() && Board().GameId() != firstGameId; });
    AwaitTurn();

    const Text secondGameId = Board().GameId();
    const auto goHome = [&] {
        navigation->Navigate(NavigationViews::LOBBY_HOME);
        WaitUntil([&] { return !IsOnBoard() && !navigation->IsBusy(); });
    };

    // From the match history, the player returns to the lesson that is still running.
    goHome();
    navigation->Navigate(NavigationViews::POPUP_MATCH_HISTORY);
    AwaitNode("Result");
    Wait(0.5);
    Tap("Row/Again");
    WaitUntil(IsOnBoard);
    AwaitTurn();
    EXPECT_EQ(Board().GameId(), secondGameId);

    // The lobby and the statistics tell about the lesson that is over.
    goHome();
    navigation->Navigate(NavigationViews::POPUP_EDUCATION_LOBBY);
    AwaitNode("Middle/Continue");
    Wait(0.3);
    // The best word and the pass are two moves, and the pass scores nothing. With a best score of
    // 31 the lobby would show 15, since the division drops the remainder. Neither the word that
    // was taken back nor the one that the booster laid is counted.
    EXPECT_EQ(TextOf("Below/LastGame"), Concat("Points per move | ", bestScore / 2));
    Tap("Doors/Statistics");
    AwaitNode("Spans/Span");
    Wait(0.3);
    // All three spans are offered although only one lesson is over.
    EXPECT_EQ(TextOf("Spans"), "Last game | Last 5 games | Last 10 games");
}

TEST_F(Coaching, StatisticsShowTheBestMoveAndAllPraiseOfSeveralLessons) {
    StartWithCoach();
    int bestScore = 0;
    for (int moveCount : {3, 2}) {
        // The number of moves doubles as the seed, which gives the two lessons different seeds.
        BeginLesson(/*seed=*/moveCount);
        for (int move = 0; move < moveCount; ++move) bestScore = std::max(bestScore, PlayBestWord());
        GiveUp();
        AwaitNode("Rematch");
        navigation->Navigate(NavigationViews::LOBBY_HOME);
        WaitUntil([&] { return !IsOnBoard() && !navigation->IsBusy(); });
    }

    navigation->Navigate(NavigationViews::POPUP_EDUCATION_LOBBY);
    Tap("Doors/Statistics");
    AwaitNode("Spans/Span");
    TapChild("Spans", 1);  // the last 5 games
    Wait(1);
    // Each move is the coach's best, so 3 + 2 = 5 are praised. The run at the end is 2, not 5,
    // because it covers only the last lesson. The best move is the highest score of all five.
    EXPECT_THAT(TextOf("container/Content/Stats"),
        testing::ContainsRegex(
            Concat("Best move . ", bestScore, " .*Praised moves . 5 . Praised in a row at the end . 2")));
}

TEST_F(Coaching, UnansweredAdviceReturnsAndOnlyOneLessonRuns) {
    using namespace LexaroErrors::Education;
    StartWithCoach();

    // Each of these requests has one wrong part: first the level, then the opponent. Opponent 30
    // with the level "beginner" is right, and further down it fails only because a lesson is
    // already running.
    EXPECT_TRUE(WrongCoachingLevel.Is(RequestLesson(30, "guru")));
    EXPECT_TRUE(TeacherNotAllowed.Is(RequestLesson(11, "beginner")));

    // The route is the one that RequestLesson posts to, so the garbage hits the answer to the
    // creation of the game.
    ControlServer("seed=7&route=hxgame$&faults=garbage");
    {
        Testing::HeardLog lost;
        education->OpenGame("HomeLobbyCards", "", nullptr);
        AwaitPopup("TextErrorPopupContent");
        Wait(1);
    }

    // The server has created the game although its answer was lost.
    education->OpenGame("HomeLobbyCards", "", nullptr);
    WaitUntil(IsOnBoard);
    AwaitTurn();
    EXPECT_TRUE(PendingActiveGame.Is(RequestLesson(30, "beginner")));

    const Text lessonId = Board().GameId();
    LayWeakestWord();
    Tap("Playing/Play");
    AwaitNode("Choices/PlayAnyway");
    const std::string advice = TextOf("Bubble/Message");
    Wait(0.5);

    // The advice belongs to the lesson and isn't shown in another match.
    Service<INavigationService>()->Navigate(NavigationViews::LOBBY_HOME);
    WaitUntil([] { return !IsOnBoard(); }, 60);
    EnterGame(CreateGame()->GameId);
    EXPECT_FALSE(IsShown("Choices/PlayAnyway"));

    Quit();
    // After the restart, the advice can't come from the memory of the old session; it has to be
    // restored with the lesson.
    Start();
    WaitUntil([&] { return education->IsFeatureActive() && !IsShown("Loading"); });
    education->OpenGame("HomeLobbyCards", "", nullptr);
    AwaitNode("Choices/PlayAnyway");
    EXPECT_EQ(Board().GameId(), lessonId);
    EXPECT_EQ(TextOf("Bubble/Message"), advice);

    Tap("Choices/PlayAnyway");
    AwaitState(READY_OPPONENT_PLAYER);
    AwaitTurn();
    // Read from the server's copy of the game. The mistake counts once, although the advice was on
    // the screen both before and after the restart.
    EXPECT_EQ(
        GetParcel<EducationDataParcel>(GameOnServer(lessonId)->Data)->Statistics->Current->MistakeMoves, 1);
}

TEST_F(Coaching, ANewPupilIsShownTheLobbyAndTheUndoButton) {
    // The setting is true by default, so without an entry here the tutorials are on. It has to go
    // before the app starts.
    settings.erase("tutorials-enabled");
    StartWithCoach();
    navigation->Navigate(NavigationViews::POPUP_START_GAME_MODE_SELECTION);
    ScrollTo("Body/Choices", "Cards/Coach");
    Tap("Cards/Coach");
    WaitUntil([] { return IsShown("Highlight0/Ring"); });

    // The back key closes the page at once, because a highlight without words doesn't look like a window.
    Hand::Press(Key::Back);
    WaitUntil([] { return !IsShown("Middle/Play"); });

    BeginLesson();
    LayWeakestWord();
    Tap("Playing/Play");
    // The first warning brings up the tutorial for the undo button, which lies over the coach's
    // advice.
    AwaitText("Floating/Words", "The coach has seen");

    Service<ITriggerService>()->FtueNextStep();
    WaitUntil([] { return !IsShown("Ftue_VM"); });
    // With the tutorial gone, a tap on the bubble turns to the second page of the advice, and Undo
    // still works from there.
    Tap("Shown/Bubble");
    EXPECT_EQ(TextOf("More/Page"), "2/2");
    Tap("Choices/Undo");
    WaitUntil([] { return Board().Tiles.GetBoardPlayableTiles().empty(); });
}

}
