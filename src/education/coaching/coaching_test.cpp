#include <gmock/gmock.h>

#include "education/api/education_service.h"
#include "education/testing.h"
#include "engine/hand.h"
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
        Until([&] { return education->IsFeatureActive(); });
    }
    static Ref<EducationDataParcel> Lesson() {
        return GetParcel<EducationDataParcel>(Board().Rules().Game->Data);
    }
    void LayTiles(const std::vector<Ref<TransferTile>>& tiles) {
        Wait(1);
        for (auto& tile : tiles) {
            Lay(*Tile::GetLetterForFlag(English, tile->Flags), *tile->BoardIndex,
                Tile::IsBlankTile(tile->Flags));
        }
    }
    void LayWeakestWord() {
        auto& classic = *Board().Rules().Classic;
        const auto rack = BotMoveHelper::CreateRack(English, Board().Rules().RackOf(OwnUserId()));
        const auto moves = DawgBoardScanner(DawgFile{English, DawgType::Common})
                               .GetSortedMoves(*classic.BoardLayout, *classic.BoardState, rack);
        LayTiles(BotMoveHelper::ToTransferTiles(
            MoveToPlayedTiles(rack, moves.back(), *classic.BoardLayout, *classic.BoardState, English)));
    }
    // Asks the server for a lesson with the coach. Returns the server's error, or null.
    Ref<Error> WhyNoGame(int opponent, const Text& level) {
        auto request = Make<LexaroGameCreateRequest>();
        request->GameType = GameType::LEXARO;
        request->GameMode = Lexaro::GameMode::EDUCATION;
        request->SetOpponentUserId(opponent);
        request->Metadata.Add("education-coaching-level-id", level);
        return Post<GameDetailDto>("hxgame", request)->Error;
    }
};

TEST_F(Coaching, TheCoachWarnsOfWeakMovesAndPraisesGoodOnes) {
    StartWithCoach();
    Testing::HeardLog log;

    Tap("EventsTab");
    Look("coach-0-events");
    ScrollTo("EventsLobbyV2/List", "EventCardEducation");
    Tap("EventCardEducation");
    Await("Middle/Play");
    Look("coach-1-lobby");

    Tap("Doors/Glossary");
    Look("coach-2-glossary");
    Tap("Topics/Topic");
    Await("Blocks/Block");
    EXPECT_TRUE(Reads("Blocks").starts_with("A square counts only"));
    Look("coach-3-topic");
    Tap("Accept");
    Tap("EducationGlossaryPopupPopup/container/Content/PageHeader/Back");

    TellServer("seed=7");
    Tap("Middle/Play");
    Until(IsOnBoard);
    AwaitTurn();
    Wait(1);
    const std::string rack = Sorted(Rack());

    // The coach advises against passing.
    Choose({"Pass", "ConfirmPass"});
    Await("Choices/PassAnyway");
    Look("coach-4-pass");
    const int missed = Lesson()->LastAssessment->Assessment->Move->Score;
    EXPECT_EQ(Reads("Bubble/Message"), Concat("Don't pass yet: there is a word worth ", missed, " points."));
    Tap("Choices/Undo");
    Until([] { return !Sees("Choices/Undo"); });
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
    for (int time : {1, 2}) {
        LayWeakestWord();
        Tap("Playing/Play");
        Await("Choices/PlayAnyway");
        Look("coach-5-advice");
        EXPECT_FALSE(canBoost() || Board().Tiles.IsBusy) << time;
        EXPECT_FALSE(Manager().LexaroHeaderVm()->GetBackButtonStatus())
            << "The player can't leave the match while the coach gives advice, " << time;
        Tap("Choices/Undo");
        Until([&] { return Sorted(Rack()) == rack; });
        EXPECT_TRUE(canBoost()) << time;
    }
    EXPECT_EQ(Service<ILexaroProfileService>()->GetInventory("Gems"), gems);

    // The coach praises the best word.
    std::vector<Text> praise;
    auto listening = DomainEvents::RegisterDomainEventHandler<EducationCoachPraiseMessageEvent>(
        [&](auto& event) { praise.push_back(event.Message->Message); });
    const auto best = Lesson()->MoveAssessor->BestSuggestedMove()->Move;
    LayTiles(best->Tiles);
    Tap("Playing/Play");
    Until([&] { return !praise.empty(); });
    Look("coach-6-praise");
    AwaitState(READY_OPPONENT_PLAYER);
    AwaitTurn();

    // The coach also advises against exchanging tiles, but the player does it.
    Choose({"Exchange"});
    Wait(0.4);
    Carry(At(TileLayer::RACK, 0), At(TileLayer::TILE_SWAP_RACK, 0));
    Tap("ConfirmSwap");
    Await("Choices/SwapAnyway");
    Look("coach-7-swap");
    Tap("Choices/SwapAnyway");
    AwaitState(READY_OPPONENT_PLAYER);
    AwaitTurn();
    EXPECT_EQ(praise.size(), 1u);

    // A booster lays a word. Then the player gives up, and begins another lesson.
    Tap("Boost_EducationQuickWordBoost");
    Until([] { return !Board().Tiles.GetBoardPlayableTiles().empty(); });
    Look("coach-8-quick-word");
    const Text first = Board().GameId();
    Choose({"Resign", "ConfirmResign"});
    Tap("More/ShowStats");
    Await("container/Content/Stats/Stat");
    Look("coach-9-stats");
    EXPECT_THAT(Reads("container/Content/Stats"),
        testing::ContainsRegex(Concat("Best move . ", best->Score, " .*Praised moves . 1")));
    Tap("Accept");
    Tap("Rematch");
    Until([&] { return IsOnBoard() && Manager().BoardModel() && Board().GameId() != first; });
    AwaitTurn();

    const Text second = Board().GameId();
    const auto goHome = [&] {
        navigation->Navigate(NavigationViews::LOBBY_HOME);
        Until([&] { return !IsOnBoard() && !navigation->IsBusy(); });
    };

    // From the match history, the player returns to the lesson that is still running.
    goHome();
    Look("coach-10-home");
    navigation->Navigate(NavigationViews::POPUP_MATCH_HISTORY);
    Await("Result");
    Wait(0.5);
    Tap("Row/Again");
    Until(IsOnBoard);
    AwaitTurn();
    EXPECT_EQ(Board().GameId(), second);

    // The lobby and the statistics tell about the lesson that is over.
    goHome();
    navigation->Navigate(NavigationViews::POPUP_EDUCATION_LOBBY);
    Await("Middle/Continue");
    Wait(0.3);
    Look("coach-11-lobby");
    EXPECT_EQ(Reads("Below/LastGame"), Concat("Points per move | ", best->Score / 2));
    Tap("Doors/Statistics");
    Await("Spans/Span");
    Wait(0.3);
    Look("coach-12-stats");
    EXPECT_EQ(Reads("Spans"), "Last game | Last 5 games | Last 10 games");
    EXPECT_EQ(log.Messages(LogLevel::Error), std::vector<std::string>());
}

TEST_F(Coaching, UnansweredAdviceReturnsAndOnlyOneLessonRuns) {
    using namespace LexaroErrors::Education;
    StartWithCoach();

    EXPECT_TRUE(WrongCoachingLevel.Is(WhyNoGame(30, "guru")));
    EXPECT_TRUE(TeacherNotAllowed.Is(WhyNoGame(11, "beginner")));

    TellServer("seed=7&route=hxgame$&faults=garbage");
    {
        Testing::HeardLog lost;
        education->OpenGame("HomeLobbyCards", "", nullptr);
        AwaitPopup("TextErrorPopupContent");
        Wait(1);
    }

    // The server has created the game although its answer was lost.
    education->OpenGame("HomeLobbyCards", "", nullptr);
    Until(IsOnBoard);
    AwaitTurn();
    EXPECT_TRUE(PendingActiveGame.Is(WhyNoGame(30, "beginner")));

    const Text id = Board().GameId();
    LayWeakestWord();
    Tap("Playing/Play");
    Await("Choices/PlayAnyway");
    const std::string advice = Reads("Bubble/Message");
    Wait(0.5);

    // The advice belongs to the lesson and isn't shown in another match.
    Service<INavigationService>()->Navigate(NavigationViews::LOBBY_HOME);
    Until([] { return !IsOnBoard(); }, 60);
    Enter(Create()->GameId);
    EXPECT_FALSE(Sees("Choices/PlayAnyway"));

    Quit();
    Start();
    Until([&] { return education->IsFeatureActive() && !Sees("Loading"); });
    education->OpenGame("HomeLobbyCards", "", nullptr);
    Await("Choices/PlayAnyway");
    EXPECT_EQ(Board().GameId(), id);
    EXPECT_EQ(Reads("Bubble/Message"), advice);

    Tap("Choices/PlayAnyway");
    AwaitState(READY_OPPONENT_PLAYER);
    AwaitTurn();
    EXPECT_EQ(GetParcel<EducationDataParcel>(OnServer(id)->Data)->Statistics->Current->MistakeMoves, 1);
}

TEST_F(Coaching, ANewPupilIsShownTheLobbyAndTheUndoButton) {
    settings.erase("tutorials-enabled");
    StartWithCoach();
    navigation->Navigate(NavigationViews::POPUP_START_GAME_MODE_SELECTION);
    ScrollTo("Body/Choices", "Cards/Coach");
    Look("pupil-1-card");
    Tap("Cards/Coach");
    Until([] { return Sees("Highlight0/Ring"); });
    Look("pupil-2-lobby");

    // The back key closes the page at once, because a highlight without words doesn't look like a window.
    Hand::Press(Key::Back);
    Until([] { return !Sees("Middle/Play"); });

    navigation->Navigate(NavigationViews::POPUP_EDUCATION_LOBBY);
    TellServer("seed=7");
    Tap("Middle/Play");
    Until(IsOnBoard);
    AwaitTurn();
    LayWeakestWord();
    Tap("Playing/Play");
    AwaitText("Floating/Words", "The coach has seen");
    Look("pupil-3-undo");

    Service<ITriggerService>()->FtueNextStep();
    Until([] { return !Sees("Ftue_VM"); });
    Tap("Shown/Bubble");
    EXPECT_EQ(Reads("More/Page"), "2/2");
    Look("pupil-4-page");
    Tap("Choices/Undo");
    Until([] { return Board().Tiles.GetBoardPlayableTiles().empty(); });
}

}
