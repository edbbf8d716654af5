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
#include "rooms.h"

using namespace Lexaro;
using enum TileLayer;
using Event = Input::Event;

namespace {

struct BoardView : MatchTest {
    static constexpr int Finger = 0;
    LexaroBoardVM* view = nullptr;
    int pointer = Input::Mouse;  // what the test moves: the mouse or a Finger
    const Vec2 screenBefore = Screen::Size();

    BoardView() {
        RegisterRooms();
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
        for (; seconds > 0; seconds -= 0.05) App::Step(0.05);
    }
    static Vec2 OnScreen(Node& node) {
        return Camera::Of(node).WorldToScreen(node.Place().WorldPosition()).Flat();
    }
    static Vec2 At(TileLayer layer, int index) {
        return OnScreen(*TileDropManager::GetDropTarget(layer, index)->node);
    }
    void Post(Event::Kind kind, Vec2 at) {
        Input::Post({kind, pointer, at});
        App::Step(Hand::frame);
    }
    void Tap(Vec2 at) {
        Post(Event::Down, at);
        Post(Event::Up, at);
    }
    void Carry(Vec2 from, Vec2 to) {
        Post(Event::Down, from);
        Post(Event::Move, to);
        Post(Event::Up, to);
        Wait(0.25);
    }
    void Wheel(Vec2 at, float lines) {
        Post(Event::Move, at);
        Post(Event::Wheel, {0, lines});
        Wait(0.3);
    }
    std::string Rack(TileLayer layer = RACK) {
        std::string letters(7, '.');
        for (auto& tile : board->Tiles.GetTilesOfLayer(layer)) {
            letters[size_t(tile->Index)] = tile->Content.View()[0];
        }
        return letters;
    }
    static TileVM& ViewAt(TileLayer layer, int index) {
        auto* view = TileDropManager::GetDropTarget(layer, index)->node->GetFirstInChildren<TileVM>();
        if (!view) throw InvalidOperation(Concat("No tile is seen at ", index));
        return *view;
    }
    // Plays a word across the middle, and waits until its score has been counted.
    Ref<LexaroTurnData> PlayHouse() {
        Lay("house", 110);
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
    Post(Event::Down, At(RACK, 0));
    Post(Event::Move, At(BOARD, 112) + Vec2{9, 14});
    EXPECT_LT((OnScreen(Hand::Find("Tile H")) - At(BOARD, 112) - Vec2{9, 14}).Length(), 0.1f);
    EXPECT_TRUE(board->Squares.GetSquare(112)->IsTileHovering);
    Wait(0.3);
    RunningGame::Shot("dragging");
    Post(Event::Up, At(BOARD, 112) + Vec2{9, 14});
    EXPECT_FALSE(board->Squares.GetSquare(112)->IsTileHovering);
    Wait(0.25);
    EXPECT_EQ(ViewAt(BOARD, 112).Model()->VisualState, TileVisualState::PLACING);
    EXPECT_LT((OnScreen(Hand::Find("Tile H")) - At(BOARD, 112)).Length(), 0.1f);

    // Square 112 is taken and 111 is disabled, so the tile falls on 97.
    board->Squares.GetSquare(111)->SetDisabled(true);
    Carry(At(RACK, 1), At(BOARD, 112) + Vec2{-10, 4});
    EXPECT_EQ(Word(97, 2, Down), "oh");

    // There is no square at this position, so the tile goes back to where it was.
    Carry(At(BOARD, 97), {366, 1290});
    EXPECT_EQ(Word(97, 2, Down), "oh");

    Carry(At(BOARD, 97), At(RACK, 4));
    EXPECT_EQ(Rack(), ".useoxq");
    EXPECT_EQ(ViewAt(RACK, 4).Model()->VisualState, TileVisualState::DEFAULT_RACK);
}

TEST_F(BoardView, TheRackMakesRoomOnlyForATileDraggedIntoIt) {
    Post(Event::Down, At(RACK, 0));
    Post(Event::Move, At(RACK, 1) + Vec2{0, 60});
    EXPECT_EQ(Rack(), ".ousexq");
    Post(Event::Move, At(RACK, 2));
    EXPECT_EQ(Rack(), "ou.sexq");
    Post(Event::Up, {366, 1290});
    EXPECT_EQ(Rack(), "housexq");  // all tiles are back in their slots
}

TEST_F(BoardView, RandomDragsNeverLoseATile) {
    Engine::Random::Seed(3);
    auto pick = [](int count) { return Engine::Random::Range(0, count); };
    auto somewhere = [&] {
        if (pick(8) == 0) return Vec2{5, 1295};
        return pick(2) ? At(RACK, pick(7)) : At(BOARD, 110 + pick(5));
    };

    for (int step = 0; step < 600; ++step) {
        switch (pick(14)) {
            case 0: board->Tiles.RackRecall(TileAnimationType::RECALL); break;
            case 1: board->Tiles.RackShuffle(); break;
            case 2: board->Tiles.IsBusy.Set(pick(4) == 0); break;
            case 3: Post(Event::Wheel, {0, float(pick(3) - 1)}); break;
            case 4: Wait(0.3); break;
            default: {
                auto kind = Event::Down;
                if (Input::PrimaryHeld()) kind = pick(2) ? Event::Move : Event::Up;
                Post(kind, somewhere());
            }
        }
    }
    Post(Event::Up, somewhere());
    Wait(1.2);

    for (auto tile : board->Tiles.Tiles) {
        ASSERT_FALSE(tile->DragState);
        auto& seen = ViewAt(tile->LayerState, tile->Index);
        EXPECT_EQ(seen.Model(), tile) << tile->ToString();
        EXPECT_EQ(seen.Rect()->WorldRect(), seen.node->Parent()->Rect()->WorldRect()) << tile->ToString();
    }
}

TEST_F(BoardView, ADraggedTileReturnsWhenTheBoardBecomesBusy) {
    Post(Event::Down, At(RACK, 2));
    Post(Event::Move, At(BOARD, 30));
    board->Tiles.IsBusy.Set(true);
    Post(Event::Move, At(BOARD, 31));
    EXPECT_EQ(Rack(), "housexq");

    Post(Event::Up, At(BOARD, 31));
    Wait(0.25);
    Carry(At(RACK, 2), At(BOARD, 31));
    EXPECT_EQ(Rack(), "housexq");
}

TEST_F(BoardView, TilesAreExchangedByTapOrDrag) {
    Node& panel = *Hand::Find("Screen").Find("Exchange");
    panel.SetActive(true);
    panel.Get<GridLayout3D>()->Arrange(7, 1, TILE_SWAP_RACK);
    board->Tiles.IsEscrowOpen = true;
    board->Tiles.UpdateTileVisualState(RACK, TileVisualState::EXCHANGE_SALE);

    Tap(At(RACK, 5));
    Carry(At(RACK, 6), At(TILE_SWAP_RACK, 0));
    Carry(At(RACK, 0), At(BOARD, 0));
    EXPECT_EQ(Rack(TILE_SWAP_RACK), "q....x.");
    EXPECT_EQ(Rack(), "house..");
    EXPECT_EQ(board->Tiles.EscrowTiles.size(), 2u);

    Tap(At(TILE_SWAP_RACK, 5));
    EXPECT_EQ(Rack(), "housex.");
    EXPECT_EQ(ViewAt(RACK, 5).Model()->VisualState, TileVisualState::EXCHANGE_SALE);
    EXPECT_EQ(board->Tiles.EscrowTiles.size(), 1u);
}

TEST_F(BoardView, EveryTileAnimationCanBeInterrupted) {
    for (int type = 0; type <= int(TileAnimationType::INTRO_FADEOUT); ++type) {
        board->Tiles.UpdateTileAnimationState(RACK, TileAnimationType(type));
        App::Step(0.1);
        App::Step(0.1);
        board->Tiles.RackShuffle();
        for (int frame = 0; frame < 6; ++frame) App::Step(0.2);
        for (int slot = 0; slot < 7; ++slot) {
            auto seen = ViewAt(RACK, slot).Rect()->WorldRect();
            auto cell = TileDropManager::GetDropTarget(RACK, slot)->Rect()->WorldRect();
            ASSERT_EQ(seen, cell) << EnumName(TileAnimationType(type));
        }
    }
}

TEST_F(BoardView, PlayedTilesCountTheScoreAndMergeIntoOneShape) {
    // For each tile whose score has arrived: F for the first, L for the last, and a dot for the others.
    std::string arrivals;
    int score = 0;
    auto heard = board->Tiles.OnRackUpFinished.Connect([&](int points, bool first, bool last) {
        score += points;
        if (first) {
            arrivals += 'F';
        } else {
            arrivals += last ? 'L' : '.';
        }
    });

    auto turn = PlayHouse();
    EXPECT_EQ(arrivals, "F...L");
    EXPECT_EQ(score, turn->TurnScore);
    EXPECT_EQ(ViewAt(BOARD, 110).Model()->VisualState, TileVisualState::RECENTLY_PLAYED);
    EXPECT_TRUE(ViewAt(BOARD, 110).IsStamped());

    // CAT runs down to the S of HOUSE.
    OpponentPlays(match.Word("cat", 8, 4, /*isVertical=*/true));
    Receive();
    board->GetOpponentsTurn([](auto&) {});
    Wait(0.5);
    RunningGame::Shot("opponent");
    Wait(1.5);
    EXPECT_EQ(RunningGame::Reads("BOARD 68"), "C | 3");
    using enum StampCalculateData::Corner;
    EXPECT_EQ(ViewAt(BOARD, 113).node->GetFirstInChildren<StampImage>()->shape->Corners,
        (std::array{Inner, Inner, Row, Row}));
    RunningGame::Shot("played");
}

TEST_F(BoardView, ALongPressReportsTheWordsOnThatSquare) {
    std::vector<Text> words;
    int tapped = -1;
    view->RegisterLongTapCallback([&](auto& asked) { words = asked; });
    view->RegisterTapCallback([&](int square) { tapped = square; });
    PlayHouse();
    Lay("x", 129);
    Lay("q", 109);

    for (auto [square, expected] :
        {std::pair(3, std::vector<Text>{}), {114, {"qhouse", "ex"}}, {112, {"qhouse"}}}) {
        Post(Event::Down, At(BOARD, square));
        Wait(0.6);
        Post(Event::Up, At(BOARD, square));
        EXPECT_EQ(words, expected);
    }
    EXPECT_EQ(tapped, -1);

    Tap(At(BOARD, 17));
    EXPECT_EQ(tapped, 17);
}

TEST_F(BoardView, WheelAndDoubleTapZoomAboutThePointer) {
    Vec2 before = At(BOARD, 32);
    Wheel(before, 1);
    EXPECT_TRUE(view->IsZoomedIn());
    EXPECT_LT((At(BOARD, 32) - before).Length(), 0.5f);

    Post(Event::Down, before);
    Post(Event::Move, before + Vec2{-60, 0});
    EXPECT_NEAR(At(BOARD, 32).x, before.x - 60, 0.5f);
    // The player drags the board further than its edge, and it springs back.
    Post(Event::Move, before + Vec2{300, 0});
    Post(Event::Up, before + Vec2{300, 0});
    Wait(1);
    EXPECT_NEAR(At(BOARD, 30).x, 60, 12);

    view->StopFollowing();
    EXPECT_TRUE(view->IsZoomedIn());
    // Two clicks of the mouse don't change the zoom, but the double tap of a finger does.
    Tap(before);
    Tap(before);
    EXPECT_TRUE(view->IsZoomedIn());
    pointer = Finger;
    Tap(before);
    Tap(before);
    EXPECT_FALSE(view->IsZoomedIn());
}

TEST_F(BoardView, APinchChangesTheZoomAtMostEveryHalfSecond) {
    Vec2 middle = At(BOARD, 112);
    // Moves two fingers until they are this far apart. Returns whether the board is zoomed in then.
    auto fingers = [&](Event::Kind kind, float apart) {
        Input::Post({kind, 0, middle - Vec2{apart / 2, 0}});
        Input::Post({kind, 1, middle + Vec2{apart / 2, 0}});
        App::Step(Hand::frame);
        return view->IsZoomedIn();
    };

    fingers(Event::Down, 100);
    EXPECT_FALSE(fingers(Event::Move, 107));
    EXPECT_TRUE(fingers(Event::Move, 140));
    EXPECT_TRUE(fingers(Event::Move, 120));
    Wait(0.6);
    EXPECT_FALSE(fingers(Event::Move, 100));
    EXPECT_FALSE(fingers(Event::Up, 100));

    Wait(0.3);
    EXPECT_EQ(At(BOARD, 112), middle);
    EXPECT_EQ(view->node->GetFirstInChildren<BoardCamera>()->Place()->scale->x, 1);
}

TEST_F(BoardView, TheViewFollowsTouchesAndTilesOutOfSight) {
    const auto isSeen = [&](int square) {
        return view->IsInWindow(TileDropManager::GetDropTarget(BOARD, square)->Middle());
    };

    // A tile that was laid with the mouse doesn't change the zoom.
    Carry(At(RACK, 0), At(BOARD, 14));
    view->FollowPlacement(14, {});
    Wait(0.6);
    EXPECT_FALSE(view->IsZoomedIn());

    // When the player has zoomed in, the board moves only if a tile is out of sight.
    Wheel(At(BOARD, 16), 1);
    const Vec2 before = At(BOARD, 16);
    view->FollowPlacement(17, {});
    Wait(0.6);
    EXPECT_EQ(At(BOARD, 16), before);
    ASSERT_TRUE(isSeen(97) && !isSeen(172));
    for (int typed : {172, 97}) view->FollowPlacement(typed, {97, 112, 127, 142, 157, 172});
    Wait(0.6);
    EXPECT_TRUE(isSeen(97) && isSeen(172));
    view->ZoomOut();
    Wait(0.3);

    // For a tile that was laid with a finger, the board zooms in.
    pointer = Finger;
    Carry(At(RACK, 1), At(BOARD, 28));
    view->FollowPlacement(28, {});
    Wait(0.6);
    EXPECT_TRUE(view->IsZoomedIn());
    EXPECT_TRUE(isSeen(14));
    view->StopFollowing();
    EXPECT_FALSE(view->IsZoomedIn());
}

TEST_F(BoardView, ARefusedZoomStillReportsCompletion) {
    int completed = 0;
    view->SetLocked(true);
    view->ChangeState(ZoomState::ZOOM_IN, [&] { ++completed; });
    view->SetLocked(false);
    LexaroBoardModel::SetCanZoom(false);
    view->ChangeState(ZoomState::ZOOM_IN, [&] { ++completed; });
    EXPECT_FALSE(view->IsZoomedIn());
    EXPECT_EQ(completed, 2);

    LexaroBoardModel::SetCanZoom(true);
    view->ChangeState(ZoomState::ZOOM_IN, [&] { ++completed; });
    view->SetLocked(true);
    view->ChangeState(ZoomState::ZOOM_OUT, [&] { ++completed; });
    EXPECT_EQ(completed, 2);
    Wait(0.3);
    EXPECT_FALSE(view->IsZoomedIn());
    EXPECT_EQ(completed, 4);
}

TEST_F(BoardView, SquaresShowTheirMarksAndArrivingPremiums) {
    auto marks = [] {
        return TileDropManager::GetGrid(BOARD)->node->Find("Overlay")->GetInChildren<StampImage>().size();
    };
    auto square = [&](int index) { return board->Squares.GetSquare(index); };
    Lay("house", 110);
    std::vector word{110, 111, 112, 113, 114};
    std::vector free{35, 36, 50, 51, 52};
    std::vector coached{170, 171};
    for (int index : word) square(index)->CalculateOutline(word);
    for (int index : free) square(index)->CalculateWordRadar(free);
    for (int index : coached) square(index)->ShowEducationFeedbackHighlight(coached, {1, 0.6f, 0.2f, 1});
    int landed = -1;
    square(1)->Fly(
        /*fromIndex=*/112, /*delay=*/0.1f, SquareModifier::TRIPLE_WORD, [&](int index) { landed = index; });
    Wait(1);

    RunningGame::Shot("marks");
    EXPECT_EQ(marks(), word.size() + free.size() + coached.size());
    EXPECT_EQ(landed, 1);
    EXPECT_EQ(RunningGame::Reads("Square 1"), "3W");
    EXPECT_EQ(OnScreen(Hand::Find("Square 1")), At(BOARD, 1));

    board->Tiles.RackRecall(TileAnimationType::RECALL);
    Wait(0.3);
    EXPECT_EQ(marks(), free.size()) << "Only the radar's marks stay when the tiles go back to the rack";

    // The same view shows another match.
    Enter(match.game);
    view->InitTiles(*board);
    Wait(0.1);
    EXPECT_EQ(marks(), 0u);
    EXPECT_EQ(Hand::Find("Screen").GetInChildren<TileVM>(true).size(), 14u) << "Each player has seven tiles";
}

TEST_F(BoardView, AMissingTileStyleKeepsThePreviousOne) {
    CommonServiceFactory::Register<IAssetService, AssetService>();
    Service<LexaroManifestService> styles;
    styles->UpdateTileConfig(
        {"Tile", "dlc/tiles/global/kestrow/board.ab"}, {"Tile", "dlc/tiles/none/board.ab"});
    auto& config = styles->TileConfig();
    EXPECT_EQ(config.SelfTile->name, "Tile");
    EXPECT_EQ(config.OpponentTile, config.GlobalTilesData);

    config.SelfTile->LetterSize = 50;
    TileConfigRegistered::Raise();
    auto labels = ViewAt(RACK, 0).node->GetInChildren<Label>();
    EXPECT_EQ(labels[0]->SizeInUse(), 50);
    EXPECT_EQ(labels[1]->SizeInUse(), config.GlobalTilesData->ScoreSize);
}

TEST_F(BoardView, TheGridCanChangeItsSize) {
    using enum TileDropEdge;
    auto& grid = *TileDropManager::GetGrid(BOARD);
    EXPECT_EQ(int(grid.GetDropTarget(14)->tileDropEdge), int(TOP) | int(RIGHT));
    Vec2 left = At(BOARD, 2);
    grid.Arrange(11, 15, BOARD);
    EXPECT_EQ(grid.GetDropTarget(14)->tileDropEdge, NONE);
    EXPECT_EQ(int(grid.GetDropTarget(164)->tileDropEdge), int(BOTTOM) | int(RIGHT));
    EXPECT_EQ(grid.GetDropTarget(165), nullptr);
    EXPECT_EQ(At(BOARD, 0), left);
}

TEST_F(BoardView, TileShapesHave47FormsAndDoNotWrapAtTheEdge) {
    const int around[] = {0, 1, 2, 15, 17, 30, 31, 32};  // the squares around square 16
    std::set<std::array<StampCalculateData::Corner, 4>> pieces;
    for (int set = 0; set < 256; ++set) {
        std::vector<int> group;
        for (int i = 0; i < 8; ++i) {
            if (set >> i & 1) group.push_back(around[i]);
        }
        pieces.insert(StampCalculateData::Calculate(16, group, board->Squares).Corners);
    }
    EXPECT_EQ(pieces.size(), 47u);
    EXPECT_EQ(
        StampCalculateData::Calculate(15, std::vector{14, 15, 29}, board->Squares), StampCalculateData());
}

TEST(BoardCamera, DragsSlowDownAtTheEdgeAndOnlyFastOnesFling) {
    LexaroBoardModel camera;
    EXPECT_EQ(camera.CalculatePosition({10, -10}, {}), (Vec2{10, -10}));
    EXPECT_FLOAT_EQ(camera.CalculatePosition({10, 0}, {195, 0}).x, 195.75f);
    EXPECT_EQ(camera.CalculatePosition({0, -10}, {0, -345}).y, -345);
    EXPECT_FALSE(camera.CalculateAcceleration({3.9f, 0}));
    EXPECT_EQ(camera.CalculateAcceleration({10, 0}), (Vec2{100, 0}));
}
