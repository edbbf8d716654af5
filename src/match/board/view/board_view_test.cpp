// Tests the board and its tiles on the screen, as the player's pointer moves them.
#include "app/startup/testing.h"
#include "engine/camera.h"
#include "engine/display.h"
#include "engine/hand.h"
#include "engine/label.h"
#include "engine/pointer.h"
#include "engine/random.h"
#include "engine/scene.h"
#include "engine/template.h"
#include "framework/assets/asset_service.h"
#include "match/board/tiles/manifest_service.h"
#include "match/board/tiles/tile_vm.h"
#include "match/board/view/board_vm.h"
#include "match/board/view/drop_targets.h"
#include "match/board/view/stamp.h"
#include "match/core/testing.h"
#include "all_features.h"

using namespace Lexaro;
using enum TileLayer;
using Event = Input::Event;

namespace {

// Puts the board, a row for the opponent and an inactive exchange panel on a hidden display, and
// moves them with posted input and stepped frames. The player's rack starts as "housexq", which
// the expected strings below build on.
struct BoardView : MatchTest {
    static constexpr int Finger = 0;
    LexaroBoardVM* view = nullptr;
    int pointer = Input::Mouse;  // what the test moves: the mouse or a Finger
    // Initialized before the constructor's body opens its own display, so the destructor can
    // restore the earlier size.
    const Vec2 screenBefore = Screen::Size();

    BoardView() {
        RegisterAllFeatures();
        Display::OpenHidden(732, 1300);
        Node& screen =
            Template::Parse(R"({"name": "Screen", "Canvas": {}, "Image": {"color": "pine"}, "children": [
            {"template": "gamemodes/lexaro/board/Board"},
            {"name": "Opponent", "rect": {"top": 120, "width": 280, "height": 40}, "GridLayout3D": {}},
            {"name": "Exchange", "active": false, "rect": {"bottom": 400, "width": 630, "height": 90}, "GridLayout3D": {}}]})")
                ->Instantiate();
        view = screen.GetFirstInChildren<LexaroBoardVM>();
        view->Bind(Make<LexaroBoardModel>());
        view->InitTiles(*board);
        screen.Find("Opponent")->Get<GridLayout3D>()->Arrange(7, 1, UI);
        Wait(0.1);
    }
    ~BoardView() override {
        Scene::UnloadAll();
        EventSystem::Reset();
        Display::OpenHidden(int(screenBefore.x), int(screenBefore.y));
    }

    static void Wait(double seconds) {
        // Runs whole steps of 0.05 seconds and so rounds up: 0.12 seconds take three steps, or
        // 0.15.
        for (; seconds > 0; seconds -= 0.05) App::Step(0.05);
    }
    static Vec2 PositionOf(Node& node) {
        return Camera::Of(node).WorldToScreen(node.Place().WorldPosition()).Flat();
    }
    static Vec2 PositionOf(TileLayer layer, int index) {
        return PositionOf(*TileDropManager::GetDropTarget(layer, index)->node);
    }
    void Post(Event::Kind kind, Vec2 at) {
        // One event per frame, so that a press, its movement and its release are handled one after
        // another.
        Input::Post({kind, pointer, at});
        App::Step(Hand::FrameSeconds);
    }
    void Tap(Vec2 at) {
        Post(Event::Down, at);
        Post(Event::Up, at);
    }
    void Drag(Vec2 from, Vec2 to) {
        Post(Event::Down, from);
        Post(Event::Move, to);
        Post(Event::Up, to);
        Wait(0.25);
    }
    void TurnWheel(Vec2 at, float lines) {
        // A wheel event carries the lines in place of a position, so the pointer has to be moved
        // there first.
        Post(Event::Move, at);
        Post(Event::Wheel, {0, lines});
        Wait(0.3);
    }
    std::string Rack(TileLayer layer = RACK) {
        // One character for each slot, with a dot for an empty one, so the string shows gaps as
        // well as order.
        std::string letters(7, '.');
        for (auto& tile : board->Tiles.GetTilesOfLayer(layer)) {
            letters[size_t(tile->Index)] = tile->Content.View()[0];
        }
        return letters;
    }
    static TileVM& ViewAt(TileLayer layer, int index) {
        // Searches the cell's own node, so a tile counts as being there only if its view really
        // hangs in that cell. Throwing gives a readable failure instead of a null dereference.
        auto* tileView = TileDropManager::GetDropTarget(layer, index)->node->GetFirstInChildren<TileVM>();
        if (!tileView) throw InvalidOperation(Concat("No tile is seen at ", index));
        return *tileView;
    }
    // Plays a word across the middle, and waits until its score has been counted.
    Ref<LexaroTurnData> PlayHouse() {
        // Fills squares 110 to 114, which are columns 5 to 9 of row 7 on a board 15 squares wide
        // (7 * 15 + 5 = 110).
        LayLetters("house", 110);
        auto turn = board->PlaceTurn(true);
        board->Tiles.StartDance(*turn, {});
        Wait(2);
        board->UpdateRack(turn);
        board->EndTurn(turn);
        return turn;
    }
};

}

TEST_F(BoardView, ADraggedTileLandsOnTheNearestFreeSquare) {
    Post(Event::Down, PositionOf(RACK, 0));
    Post(Event::Move, PositionOf(BOARD, 112) + Vec2{9, 14});
    // While it is held, the tile stays exactly under the pointer, including the offset, although
    // square 112 is already marked as its target.
    EXPECT_LT((PositionOf(Hand::Find("Tile H")) - PositionOf(BOARD, 112) - Vec2{9, 14}).Length(), 0.1f);
    EXPECT_TRUE(board->Squares.GetSquare(112)->IsTileHovering);
    Wait(0.3);
    Post(Event::Up, PositionOf(BOARD, 112) + Vec2{9, 14});
    EXPECT_FALSE(board->Squares.GetSquare(112)->IsTileHovering);
    Wait(0.25);
    EXPECT_EQ(ViewAt(BOARD, 112).Model()->VisualState, TileVisualState::PLACING);
    EXPECT_LT((PositionOf(Hand::Find("Tile H")) - PositionOf(BOARD, 112)).Length(), 0.1f);

    // Square 112 is taken and 111 is disabled, so the tile falls on 97.
    board->Squares.GetSquare(111)->SetDisabled(true);
    // Squares 97 and 127 are equally far from the middle of 112, one row before and after it. The
    // offset of 4 decides for 97.
    Drag(PositionOf(RACK, 1), PositionOf(BOARD, 112) + Vec2{-10, 4});
    EXPECT_EQ(LettersOn(97, 2, Down), "oh");

    // There is no square at this position, so the tile goes back to where it was.
    Drag(PositionOf(BOARD, 97), {366, 1290});
    EXPECT_EQ(LettersOn(97, 2, Down), "oh");

    // H has left slot 0 and O has left slot 1. Dropping O on slot 4 pushes U, S and E one slot to
    // the left into O's old gap, while H's slot stays empty.
    Drag(PositionOf(BOARD, 97), PositionOf(RACK, 4));
    EXPECT_EQ(Rack(), ".useoxq");
    EXPECT_EQ(ViewAt(RACK, 4).Model()->VisualState, TileVisualState::DEFAULT_RACK);
}

TEST_F(BoardView, TheRackMakesRoomOnlyForATileDraggedIntoIt) {
    Post(Event::Down, PositionOf(RACK, 0));
    // Above the rack, H leaves a gap at its own slot and no other tile moves.
    Post(Event::Move, PositionOf(RACK, 1) + Vec2{0, 60});
    EXPECT_EQ(Rack(), ".ousexq");
    // Now O and U each move one slot to the left, which opens slot 2 for H.
    Post(Event::Move, PositionOf(RACK, 2));
    EXPECT_EQ(Rack(), "ou.sexq");
    Post(Event::Up, {366, 1290});
    EXPECT_EQ(Rack(), "housexq");  // all tiles are back in their slots
}

TEST_F(BoardView, RandomDragsNeverLoseATile) {
    // A fixed seed makes a failing run repeatable.
    Engine::Random::Seed(3);
    auto randomBelow = [](int count) { return Engine::Random::Range(0, count); };
    auto randomPosition = [&] {
        if (randomBelow(8) == 0) return Vec2{5, 1295};
        return randomBelow(2) ? PositionOf(RACK, randomBelow(7)) : PositionOf(BOARD, 110 + randomBelow(5));
    };

    for (int step = 0; step < 600; ++step) {
        // Five of the 14 cases disturb the board or let time pass, and the other nine send pointer
        // events. Recalls, shuffles and a busy board can therefore hit a drag at any stage.
        switch (randomBelow(14)) {
            case 0: board->Tiles.RackRecall(TileAnimationType::RECALL); break;
            case 1: board->Tiles.RackShuffle(); break;
            case 2: board->Tiles.IsBusy.Set(randomBelow(4) == 0); break;
            case 3: Post(Event::Wheel, {0, float(randomBelow(3) - 1)}); break;
            case 4: Wait(0.3); break;
            default: {
                auto kind = Event::Down;
                // A press is sent only while nothing is held, and a move or release only while
                // something is, so the events form a sequence that a real pointer could make.
                if (Input::IsPrimaryHeld()) kind = randomBelow(2) ? Event::Move : Event::Up;
                Post(kind, randomPosition());
            }
        }
    }
    // Ends a drag that may still be going on; the wait then lets the last animations finish before
    // positions are compared.
    Post(Event::Up, randomPosition());
    Wait(1.2);

    for (auto tile : board->Tiles.Tiles) {
        ASSERT_FALSE(tile->DragState);
        auto& tileView = ViewAt(tile->LayerState, tile->Index);
        EXPECT_EQ(tileView.Model(), tile) << tile->ToString();
        // Compared without tolerance: a tile that stopped short of its cell, or kept some scale
        // from an animation, fails here.
        EXPECT_EQ(tileView.Rect()->WorldRect(), tileView.node->Parent()->Rect()->WorldRect())
            << tile->ToString();
    }
}

TEST_F(BoardView, ADraggedTileReturnsWhenTheBoardBecomesBusy) {
    Post(Event::Down, PositionOf(RACK, 2));
    Post(Event::Move, PositionOf(BOARD, 30));
    board->Tiles.IsBusy.Set(true);
    // The tile goes back on the first movement after the board became busy, before the button is
    // released.
    Post(Event::Move, PositionOf(BOARD, 31));
    EXPECT_EQ(Rack(), "housexq");

    Post(Event::Up, PositionOf(BOARD, 31));
    Wait(0.25);
    // A busy board also refuses to start a new drag.
    Drag(PositionOf(RACK, 2), PositionOf(BOARD, 31));
    EXPECT_EQ(Rack(), "housexq");
}

TEST_F(BoardView, TilesAreExchangedByTapOrDrag) {
    Node& panel = *Hand::Find("Screen").Find("Exchange");
    panel.SetActive(true);
    // Arranging the panel gives the TILE_SWAP_RACK layer its cells, which the drags and lookups
    // below need.
    panel.Get<GridLayout3D>()->Arrange(7, 1, TILE_SWAP_RACK);
    board->Tiles.IsEscrowOpen = true;
    board->Tiles.UpdateTileVisualState(RACK, TileVisualState::EXCHANGE_SALE);

    Tap(PositionOf(RACK, 5));
    Drag(PositionOf(RACK, 6), PositionOf(TILE_SWAP_RACK, 0));
    // While tiles are being exchanged, a drag to the board is refused and H stays in the rack.
    Drag(PositionOf(RACK, 0), PositionOf(BOARD, 0));
    // The tapped X keeps its slot number, 5, while the dragged Q lands in the slot where it was
    // dropped.
    EXPECT_EQ(Rack(TILE_SWAP_RACK), "q....x.");
    EXPECT_EQ(Rack(), "house..");
    EXPECT_EQ(board->Tiles.EscrowTiles.size(), 2u);

    Tap(PositionOf(TILE_SWAP_RACK, 5));
    EXPECT_EQ(Rack(), "housex.");
    EXPECT_EQ(ViewAt(RACK, 5).Model()->VisualState, TileVisualState::EXCHANGE_SALE);
    EXPECT_EQ(board->Tiles.EscrowTiles.size(), 1u);
}

TEST_F(BoardView, EveryTileAnimationCanBeInterrupted) {
    // Relies on the types being numbered from 0 without gaps. A type added after INTRO_FADEOUT
    // isn't tested until this limit is moved.
    for (int type = 0; type <= int(TileAnimationType::INTRO_FADEOUT); ++type) {
        board->Tiles.UpdateTileAnimationState(RACK, TileAnimationType(type));
        // The shuffle comes 0.2 seconds into the animation. Afterwards, 1.2 seconds have to be
        // enough for each tile to fill its slot exactly.
        App::Step(0.1);
        App::Step(0.1);
        board->Tiles.RackShuffle();
        for (int frame = 0; frame < 6; ++frame) App::Step(0.2);
        for (int slot = 0; slot < 7; ++slot) {
            auto tileRect = ViewAt(RACK, slot).Rect()->WorldRect();
            auto slotRect = TileDropManager::GetDropTarget(RACK, slot)->Rect()->WorldRect();
            ASSERT_EQ(tileRect, slotRect) << EnumName(TileAnimationType(type));
        }
    }
}

TEST_F(BoardView, PlayedTilesCountTheScoreAndMergeIntoOneShape) {
    // For each tile whose score has arrived: F for the first, L for the last, and a dot for the others.
    std::string arrivals;
    int score = 0;
    auto scoreConnection = board->Tiles.OnRackUpFinished.Connect([&](int points, bool first, bool last) {
        score += points;
        if (first) {
            arrivals += 'F';
        } else {
            arrivals += last ? 'L' : '.';
        }
    });

    auto turn = PlayHouse();
    // Five letters give five arrivals, with the first and last flagged once each, and their points
    // add up to the score of the turn.
    EXPECT_EQ(arrivals, "F...L");
    EXPECT_EQ(score, turn->TurnScore);
    EXPECT_EQ(ViewAt(BOARD, 110).Model()->VisualState, TileVisualState::RECENTLY_PLAYED);
    EXPECT_TRUE(ViewAt(BOARD, 110).IsStamped());

    // CAT runs down to the S of HOUSE.
    OpponentPlays(match.Word("cat", 8, 4, /*isVertical=*/true));
    ReceiveRecord();
    board->GetOpponentsTurn([](auto&) {});
    Wait(2);
    // The word starts in column 8 of row 4, so C is on 4 * 15 + 8 = 68, followed by A on 83 and T
    // on 98, right above the S on 113.
    EXPECT_EQ(RunningGame::TextOf("BOARD 68"), "C | 3");
    using enum StampCalculateData::Corner;
    // S now has neighbours above, left and right, but none below or diagonally. The two corners
    // between the upper neighbour and the side ones are Inner, and the two lower ones continue the
    // row.
    EXPECT_EQ(ViewAt(BOARD, 113).node->GetFirstInChildren<StampImage>()->shape->Corners,
        (std::array{Inner, Inner, Row, Row}));
}

TEST_F(BoardView, ALongPressReportsTheWordsOnThatSquare) {
    std::vector<Text> words;
    int tappedSquare = -1;
    view->RegisterLongTapCallback([&](auto& wordsOnSquare) { words = wordsOnSquare; });
    view->RegisterTapCallback([&](int square) { tappedSquare = square; });
    PlayHouse();
    // X goes below the E on 114 and makes "ex"; Q goes before the H on 110 and makes "qhouse".
    // Square 114 therefore belongs to two words, 112 to one, and 3 to none.
    LayLetters("x", 129);
    LayLetters("q", 109);

    for (auto [square, expected] :
        {std::pair(3, std::vector<Text>{}), {114, {"qhouse", "ex"}}, {112, {"qhouse"}}}) {
        Post(Event::Down, PositionOf(BOARD, square));
        // Longer than BoardGestures::LongTapSeconds, which is 0.5.
        Wait(0.6);
        Post(Event::Up, PositionOf(BOARD, square));
        EXPECT_EQ(words, expected);
    }
    // A press that was held long enough doesn't count as a tap when it is released.
    EXPECT_EQ(tappedSquare, -1);

    Tap(PositionOf(BOARD, 17));
    EXPECT_EQ(tappedSquare, 17);
}

TEST_F(BoardView, WheelAndDoubleTapZoomAboutThePointer) {
    Vec2 before = PositionOf(BOARD, 32);
    TurnWheel(before, 1);
    EXPECT_TRUE(view->IsZoomedIn());
    // The square under the pointer is the fixed point of the zoom.
    EXPECT_LT((PositionOf(BOARD, 32) - before).Length(), 0.5f);

    Post(Event::Down, before);
    Post(Event::Move, before + Vec2{-60, 0});
    // Within the bounds, the board follows the pointer one to one, also when zoomed in.
    EXPECT_NEAR(PositionOf(BOARD, 32).x, before.x - 60, 0.5f);
    // The player drags the board further than its edge, and it springs back.
    Post(Event::Move, before + Vec2{300, 0});
    Post(Event::Up, before + Vec2{300, 0});
    Wait(1);
    // Square 30 is in the first column, so after springing back the board's left edge is near that
    // of the window.
    EXPECT_NEAR(PositionOf(BOARD, 30).x, 60, 12);

    // The player made this zoom, so it outlasts the call. A zoom that came from FollowPlacement is
    // undone by it, as TheViewFollowsTouchesAndTilesOutOfSight checks.
    view->StopFollowing();
    EXPECT_TRUE(view->IsZoomedIn());
    // Two clicks of the mouse don't change the zoom, but the double tap of a finger does.
    Tap(before);
    Tap(before);
    EXPECT_TRUE(view->IsZoomedIn());
    // BoardGestures lets only a finger complete a double tap, and forgets the tap after zooming,
    // so that one more tap doesn't zoom straight back.
    pointer = Finger;
    Tap(before);
    Tap(before);
    EXPECT_FALSE(view->IsZoomedIn());
}

TEST_F(BoardView, APinchChangesTheZoomAtMostEveryHalfSecond) {
    Vec2 middle = PositionOf(BOARD, 112);
    // Moves two fingers until they are this far apart. Returns whether the board is zoomed in then.
    auto moveFingers = [&](Event::Kind kind, float apart) {
        // Both events are posted before the step, so that the movements of both fingers are
        // measured in the same frame.
        Input::Post({kind, 0, middle - Vec2{apart / 2, 0}});
        Input::Post({kind, 1, middle + Vec2{apart / 2, 0}});
        App::Step(Hand::FrameSeconds);
        return view->IsZoomedIn();
    };

    moveFingers(Event::Down, 100);
    // Spreading by 7 stays below the threshold of 7.5. The next move spreads by 33 and zooms in.
    EXPECT_FALSE(moveFingers(Event::Move, 107));
    EXPECT_TRUE(moveFingers(Event::Move, 140));
    // Closing by 20 would zoom out, but the lock of 0.5 seconds still holds. The same movement
    // works after the wait of 0.6.
    EXPECT_TRUE(moveFingers(Event::Move, 120));
    Wait(0.6);
    EXPECT_FALSE(moveFingers(Event::Move, 100));
    EXPECT_FALSE(moveFingers(Event::Up, 100));

    Wait(0.3);
    // Zooming in and out again must leave no remainder in position or scale, hence the exact
    // comparisons.
    EXPECT_EQ(PositionOf(BOARD, 112), middle);
    EXPECT_EQ(view->node->GetFirstInChildren<BoardCamera>()->Place()->scale->x, 1);
}

TEST_F(BoardView, TheZoomStaysWhileAFingerCarriesATile) {
    Input::Post({Event::Down, Finger, PositionOf(RACK, 0)});
    App::Step(Hand::FrameSeconds);
    Input::Post({Event::Down, /*pointer=*/1, PositionOf(RACK, 6)});  // the palm
    // Both moves change the distance between the two touches by far more than a pinch needs, so
    // only the check for a carried tile prevents a zoom.
    for (int square : {112, 16}) {
        Input::Post({Event::Move, Finger, PositionOf(BOARD, square)});
        App::Step(Hand::FrameSeconds);
        EXPECT_FALSE(view->IsZoomedIn());
    }

    Input::Post({Event::Up, Finger, PositionOf(BOARD, 16)});
    Wait(0.3);
    EXPECT_EQ(ViewAt(BOARD, 16).Model()->Content, "h");
}

TEST_F(BoardView, TheViewFollowsTouchesAndTilesOutOfSight) {
    const auto isSeen = [&](int square) {
        return view->IsInWindow(TileDropManager::GetDropTarget(BOARD, square)->Middle());
    };

    // A tile that was laid with the mouse doesn't change the zoom.
    Drag(PositionOf(RACK, 0), PositionOf(BOARD, 14));
    view->FollowPlacement(14, {});
    Wait(0.6);
    EXPECT_FALSE(view->IsZoomedIn());

    // When the player has zoomed in, the board moves only if a tile is out of sight.
    TurnWheel(PositionOf(BOARD, 16), 1);
    const Vec2 before = PositionOf(BOARD, 16);
    // Square 17 is next to 16 and already in view, so the board must not move at all.
    view->FollowPlacement(17, {});
    Wait(0.6);
    EXPECT_EQ(PositionOf(BOARD, 16), before);
    // Makes sure that the next step has something to do: 97 is in row 6 and 172 in row 11, below
    // what is seen from the zoom at row 1.
    ASSERT_TRUE(isSeen(97) && !isSeen(172));
    // Both calls come in the same frame, as with quick typing. The second, for a tile at the other
    // end of the word, must not take the first one out of sight again.
    for (int typed : {172, 97}) view->FollowPlacement(typed, {97, 112, 127, 142, 157, 172});
    Wait(0.6);
    EXPECT_TRUE(isSeen(97) && isSeen(172));
    view->ZoomOut();
    Wait(0.3);

    // For a tile that was laid with a finger, the board zooms in.
    pointer = Finger;
    Drag(PositionOf(RACK, 1), PositionOf(BOARD, 28));
    view->FollowPlacement(28, {});
    Wait(0.6);
    EXPECT_TRUE(view->IsZoomedIn());
    // Square 14 is the corner diagonally next to 28, so the tile laid earlier is visible too.
    EXPECT_TRUE(isSeen(14));
    view->StopFollowing();
    EXPECT_FALSE(view->IsZoomedIn());
}

TEST_F(BoardView, ARefusedZoomStillReportsCompletion) {
    int completionCount = 0;
    view->SetLocked(true);
    // Callers may wait for the callback, so it has to run even if the zoom is refused, here by the
    // lock and below by the player's setting.
    view->ChangeState(ZoomState::ZOOM_IN, [&] { ++completionCount; });
    view->SetLocked(false);
    LexaroBoardModel::SetCanZoom(false);
    view->ChangeState(ZoomState::ZOOM_IN, [&] { ++completionCount; });
    EXPECT_FALSE(view->IsZoomedIn());
    EXPECT_EQ(completionCount, 2);

    // The setting is static and saved, so it has to be switched on again for the tests that
    // follow.
    LexaroBoardModel::SetCanZoom(true);
    view->ChangeState(ZoomState::ZOOM_IN, [&] { ++completionCount; });
    view->SetLocked(true);
    // The lock refuses zooming in but not zooming out. This call also interrupts the zoom that has
    // just begun, whose callback must still run: both are counted only after the wait.
    view->ChangeState(ZoomState::ZOOM_OUT, [&] { ++completionCount; });
    EXPECT_EQ(completionCount, 2);
    Wait(0.3);
    EXPECT_FALSE(view->IsZoomedIn());
    EXPECT_EQ(completionCount, 4);
}

TEST_F(BoardView, SquaresShowTheirMarksAndArrivingPremiums) {
    auto countMarks = [] {
        return TileDropManager::GetGrid(BOARD)->node->Find("Overlay")->GetInChildren<StampImage>().size();
    };
    auto square = [&](int index) { return board->Squares.GetSquare(index); };
    LayLetters("house", 110);
    std::vector wordSquares{110, 111, 112, 113, 114};
    std::vector radarSquares{35, 36, 50, 51, 52};
    std::vector coachedSquares{170, 171};
    // Each square works out its own mark from the whole group, so the full list is passed every
    // time.
    for (int index : wordSquares) square(index)->CalculateOutline(wordSquares);
    for (int index : radarSquares) square(index)->CalculateWordRadar(radarSquares);
    for (int index : coachedSquares) {
        square(index)->ShowEducationFeedbackHighlight(coachedSquares, {1, 0.6f, 0.2f, 1});
    }
    int landingSquare = -1;
    square(1)->Fly(
        /*fromIndex=*/112, /*delay=*/0.1f, SquareModifier::TRIPLE_WORD,
        [&](int index) { landingSquare = index; });
    Wait(1);

    // One mark for each square: 5 + 5 + 2 = 12.
    EXPECT_EQ(countMarks(), wordSquares.size() + radarSquares.size() + coachedSquares.size());
    EXPECT_EQ(landingSquare, 1);
    EXPECT_EQ(RunningGame::TextOf("Square 1"), "3W");
    // The premium set out from square 112 and must end exactly in its own cell.
    EXPECT_EQ(PositionOf(Hand::Find("Square 1")), PositionOf(BOARD, 1));

    board->Tiles.RackRecall(TileAnimationType::RECALL);
    Wait(0.3);
    EXPECT_EQ(countMarks(), radarSquares.size())
        << "Only the radar's marks stay when the tiles go back to the rack";

    // The same view shows another match.
    EnterGame(match.game);
    // Binding other tiles to the same view has to clear the radar's marks as well, which the
    // recall left in place.
    view->InitTiles(*board);
    Wait(0.1);
    EXPECT_EQ(countMarks(), 0u);
    EXPECT_EQ(Hand::Find("Screen").GetInChildren<TileVM>(true).size(), 14u) << "Each player has seven tiles";
}

TEST_F(BoardView, AMissingTileStyleKeepsThePreviousOne) {
    CommonServiceFactory::Register<IAssetService, AssetService>();
    Service<LexaroManifestService> styles;
    styles->UpdateTileConfig(
        {"Tile", "dlc/tiles/global/kestrow/board.ab"}, {"Tile", "dlc/tiles/none/board.ab"});
    auto& config = styles->TileConfig();
    // The first style loads. The second can't be found, so the opponent's tiles fall back to the
    // global style.
    EXPECT_EQ(config.SelfTile->name, "Tile");
    EXPECT_EQ(config.OpponentTile, config.GlobalTilesData);

    config.SelfTile->LetterSize = 50;
    config.SelfTile->FontMaterial = Make<Material>();
    // Changing the fields of a style repaints nothing by itself; this event makes the tiles read
    // them again.
    TileConfigRegistered::Raise();
    auto labels = ViewAt(RACK, 0).node->GetInChildren<Label>();
    EXPECT_EQ(labels[0]->UsedFontSize(), 50);
    // Only the letter size was set in the player's style, so the score takes its size from the
    // global one, while the new material applies to both labels.
    EXPECT_EQ(labels[1]->UsedFontSize(), config.GlobalTilesData->ScoreSize);
    EXPECT_EQ(labels[1]->material, config.SelfTile->FontMaterial);
}

TEST_F(BoardView, TilesKeepTheirPlayersStyleUntilTheyHaveLanded) {
    CommonServiceFactory::Register<IAssetService, AssetService>();
    const AssetConfig ruby{"Tile", "dlc/tiles/jewels/ruby/board.ab"};  // has white letters
    Service<LexaroManifestService>()->UpdateTileConfig(ruby, ruby);
    auto isRuby = [](int square) {
        return ViewAt(BOARD, square).node->GetFirstInChildren<Label>()->color == Color();
    };

    LayLetters("house", 110);
    auto turn = board->PlaceTurn(true);
    board->Tiles.StartDance(*turn, {});
    // The moment matters: the first tile must have jumped by now and the last one not yet.
    // Changing the pace of the dance means adjusting this wait, and the 0.65 seconds below.
    Wait(0.5);
    EXPECT_FALSE(isRuby(110));
    EXPECT_TRUE(isRuby(114)) << "The last tile has not jumped yet";
    Wait(1.5);
    board->UpdateRack(turn);
    board->EndTurn(turn);

    OpponentPlays(match.Word("cat", 8, 4, /*isVertical=*/true));
    ReceiveRecord();
    board->GetOpponentsTurn([](auto&) {});
    Wait(0.65);
    EXPECT_TRUE(isRuby(68)) << "The first tile is still flying";
    Wait(1.5);
    EXPECT_FALSE(isRuby(68));
}

TEST_F(BoardView, TheGridCanChangeItsSize) {
    using enum TileDropEdge;
    auto& grid = *TileDropManager::GetGrid(BOARD);
    EXPECT_EQ(int(grid.GetDropTarget(14)->tileDropEdge), int(TOP) | int(RIGHT));
    Vec2 thirdSquare = PositionOf(BOARD, 2);
    grid.Arrange(11, 15, BOARD);
    // With 11 columns, index 14 is column 3 of row 1, away from the edges. The last cell is now 11
    // * 15 - 1 = 164.
    EXPECT_EQ(grid.GetDropTarget(14)->tileDropEdge, NONE);
    EXPECT_EQ(int(grid.GetDropTarget(164)->tileDropEdge), int(BOTTOM) | int(RIGHT));
    EXPECT_EQ(grid.GetDropTarget(165), nullptr);
    // The grid stays centred: four columns fewer leave two free on each side, so column 0 moves to
    // where column 2 was.
    EXPECT_EQ(PositionOf(BOARD, 0), thirdSquare);
}

// A diagonal neighbour changes a corner only if both sides next to it are taken. Counting by the
// number of sides taken, that leaves 1 + 4 + (2 + 8) + 16 + 16 = 47 of the 256 sets.
TEST_F(BoardView, TileShapesHave47FormsAndDoNotWrapAtTheEdge) {
    const int neighbours[] = {0, 1, 2, 15, 17, 30, 31, 32};  // the squares around square 16
    std::set<std::array<StampCalculateData::Corner, 4>> shapes;
    for (int set = 0; set < 256; ++set) {
        std::vector<int> group;
        for (int i = 0; i < 8; ++i) {
            // Each bit of the set stands for one neighbour: set 5, binary 101, takes squares 0 and
            // 2.
            if (set >> i & 1) group.push_back(neighbours[i]);
        }
        shapes.insert(StampCalculateData::Calculate(16, group, board->Squares).Corners);
    }
    EXPECT_EQ(shapes.size(), 47u);
    // By index alone, 14 would be to the left of 15 and 29 to its lower left, but both are at the
    // far end of their rows. Square 15 must look as if it were alone.
    EXPECT_EQ(
        StampCalculateData::Calculate(15, std::vector{14, 15, 29}, board->Squares), StampCalculateData());
}

TEST(BoardCamera, DragsSlowDownAtTheEdgeAndOnlyFastOnesFling) {
    LexaroBoardModel camera;
    EXPECT_EQ(camera.CalculatePosition({10, -10}, {}), (Vec2{10, -10}));
    // The step would end at 205, which is 50 beyond the bound: 150 * 0.0005 * 10 = 0.75.
    EXPECT_FLOAT_EQ(camera.CalculatePosition({10, 0}, {195, 0}).x, 195.75f);
    // This step would end 200 beyond the bound, where the factor reaches zero and the board stops
    // following.
    EXPECT_EQ(camera.CalculatePosition({0, -10}, {0, -345}).y, -345);
    // Just below the minimum of 4; the faster step in the next line is multiplied by 10.
    EXPECT_FALSE(camera.CalculateAcceleration({3.9f, 0}));
    EXPECT_EQ(camera.CalculateAcceleration({10, 0}), (Vec2{100, 0}));
}
