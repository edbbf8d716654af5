// Tests how the player's tiles move between the rack and a classic board.
#include <gtest/gtest.h>

#include "match/core/board_tiles.h"
#include "match/core/dictionary_service.h"
#include "match/core/player_data.h"
#include "match/core/score_pip_model.h"
#include "match/core/turn_data.h"
#include "platform/foundation/testing.h"
#include "rules/modes/testing.h"
#include "rules/play/tile_placement.h"

using namespace Lexaro;

namespace {

struct Tiles : testing::Test {
    using enum TileAnimationType;
    Ref<StoppedClock> clock = RegisterRules();
    BoardSquares squares{*ClassicBoard(), Lexaro::GameMode::CLASSIC};
    BoardTiles tiles{squares};

    // Puts these tiles on the rack. A dot is a free slot, and a space is a blank.
    void Rack(std::string_view letters) {
        for (int i = 0; i < int(letters.size()); ++i) {
            if (letters[i] == '.') continue;
            std::vector letter{Make<Tile>(TestGame::Tile(letters[i])->Flags, i)};
            DictionaryManager::SetupTiles(letter, GameLocale::English_US);
            tiles.Tiles.Add(Make<TileModel>(tiles, letter[0], TileLayer::RACK));
        }
    }
    Ref<TileModel> TileAt(int slot) { return tiles.GetTile(slot, TileLayer::RACK); }
    std::string Rack() {
        std::string rack;
        for (int i = 0; i < BoardTiles::RackPositions; ++i) {
            rack += TileAt(i) ? TileAt(i)->Content.Str() : ".";
        }
        return rack;
    }
};

}

TEST_F(Tiles, GoToFreeSquaresAndBack) {
    Rack("cat s. ");
    auto c = TileAt(0);
    auto a = TileAt(1);
    c->DragStart();
    EXPECT_EQ(Rack(), ".at s. ");
    EXPECT_FALSE(tiles.DirtyTiles) << "The tile isn't laid while the player is dragging it";
    c->Move(112, TileLayer::BOARD, SNAP);
    EXPECT_TRUE(c->IsBoard() && c->IsDirty() && tiles.DirtyTiles);

    a->DragStart();
    // The player keeps dragging the tile, because one square is taken and the other is beyond the board.
    a->Move(112, TileLayer::BOARD, SNAP);
    EXPECT_TRUE(a->DragState);
    a->Move(225, TileLayer::BOARD, SNAP);
    EXPECT_EQ(Rack(), ".at s. ");

    // The player can drag only one tile at a time, so the first one goes back to the rack.
    a->DragStart();
    TileAt(2)->DragStart();
    EXPECT_TRUE(a->IsRack());

    EXPECT_TRUE(tiles.RackRecall(RECALL));
    EXPECT_FALSE(tiles.RackRecall(RECALL));
    EXPECT_EQ(tiles.GetRackTiles().size(), 6u);
    EXPECT_FALSE(tiles.DirtyTiles);
}

TEST_F(Tiles, MakeRoomOnTheRack) {
    struct {
        std::string before;
        int hoveredSlot;
        std::string after;
    } cases[] = {
        {"abc.def", 2, "ab.cdef"},  // moves to the right, where the only free slot is
        {".bcdefg", 3, "bcd.efg"},  // moves to the left, with all tiles between
        {".bcd.fg", 3, "bcd..fg"},  // moves to the left, although the free slot on the right is nearer
        {"ab.defg", 2, "ab.defg"},  // the slot is free already
    };
    for (auto& expected : cases) {
        tiles.Tiles.Clear();
        Rack(expected.before);
        if (auto inTheWay = TileAt(expected.hoveredSlot)) {
            inTheWay->RackPush(expected.hoveredSlot, TileLayer::RACK);
        }
        EXPECT_EQ(Rack(), expected.after) << expected.before;
    }
}

TEST_F(Tiles, ReturnWhenADraggedTileLeavesTheRack) {
    Rack("abcdefg");
    auto a = TileAt(0);

    // While the player drags the tile over the rack, the others make room for it.
    a->DragStart();
    a->RackPush(3, TileLayer::RACK);
    EXPECT_EQ(Rack(), "bcd.efg");

    a->ReturnPushedTiles();
    EXPECT_EQ(Rack(), ".bcdefg");
    a->Move(112, TileLayer::BOARD, SNAP);
    tiles.RackRecall(SNAP);
    EXPECT_EQ(Rack(), "abcdefg");
}

TEST_F(Tiles, SortAndShuffleKeepAllTiles) {
    Rack("s atbca");
    int reorderCount = 0;
    auto orderConnection = tiles.OnRackReordered.Connect([&] { ++reorderCount; });

    tiles.SortRack(Culture::Of("en-US"));
    EXPECT_EQ(Rack(), "aabcst ");

    tiles.RackShuffle();
    auto rack = Rack();
    std::ranges::sort(rack);
    EXPECT_EQ(rack, " aabcst");
    EXPECT_EQ(reorderCount, 2);
}

TEST_F(Tiles, ABlankLosesItsLetterOnReturningToTheRack) {
    Rack(" ");
    auto blank = TileAt(0);
    blank->Move(112, TileLayer::BOARD, SNAP);
    tiles.SetBlankTileLetterValue(*blank, "q");
    EXPECT_EQ(blank->Data->Flags(), 0x80 | 17);

    tiles.RackRecall(SNAP);
    EXPECT_EQ(Rack(), " ......");
    EXPECT_EQ(blank->Data->Flags(), 0x80);
}

TEST_F(Tiles, StayOnTheBoardOncePlayed) {
    Rack("cat");
    auto c = TileAt(0);
    auto a = TileAt(1);
    c->Move(112, TileLayer::BOARD, SNAP);
    a->DragStart();
    LexaroTurnData turn(0, Make<LexaroPlayerData>(true), TurnType::PLAY);
    for (auto tile : tiles.Tiles) tile->UpdateVisualStatesFromTurn(true, turn);

    EXPECT_FALSE(tiles.RackRecall(RECALL));
    EXPECT_EQ(Rack(), ".at....");
    EXPECT_TRUE(c->IsBoard());
}

TEST_F(Tiles, WithAGivenSquareGoOnlyThereAndStay) {
    Rack("cat");
    auto c = TileAt(0);
    c->IndexToMove = {113};

    c->DragStart();
    c->Move(112, TileLayer::BOARD, SNAP);
    EXPECT_EQ(Rack(), "cat....");

    c->DragStart();
    c->Move(113, TileLayer::BOARD, SNAP);
    EXPECT_TRUE(c->IsLocked);
    EXPECT_FALSE(tiles.RackRecall(RECALL));
}

// ---- Squares ----

TEST_F(Tiles, SquaresKnowTheirNeighbours) {
    using enum EdgeType;
    // The distances from the middle of a square tell which neighbour is nearest.
    EXPECT_EQ(GetEdge({8, 0}), RIGHT);
    EXPECT_EQ(GetEdge({7.9f, 7.9f}), CENTER);
    EXPECT_EQ(GetEdge({-9, -9}), DOWN_LEFT);
    EXPECT_EQ(squares.GetNeighborIndex(14, RIGHT), -1);
    EXPECT_EQ(squares.GetNeighborIndex(16, UP_LEFT), 0);
    EXPECT_EQ(squares.StartIndex(), 112);

    Rack("cat");
    TileAt(0)->Move(0, TileLayer::BOARD, SNAP);
    EXPECT_EQ(tiles.FindEmptyNeighbor(0, CENTER), 15);
    EXPECT_EQ(tiles.FindEmptyNeighbor(0, RIGHT), 1);
}

TEST_F(Tiles, OnlyPremiumSquaresAreMarkedAsOccupied) {
    squares.GetSquare(112)->SetOccupied(true);
    squares.GetSquare(1)->SetOccupied(true);
    EXPECT_TRUE(squares.GetSquare(112)->IsOccupied);
    EXPECT_FALSE(squares.GetSquare(1)->IsOccupied);
}

// ---- The bubble with the score ----

TEST(ScorePip, ResendsItsValuesOnlyWhenForced) {
    ScorePipModel pip(TileLayer::BOARD);
    std::string changes;  // "i40" for the new index 40, "l9" for the new sorting layer 9
    pip.IndexChange = [&](int index) { changes += Concat('i', index); };
    pip.LayerChange = [&](int layer) { changes += Concat('l', layer); };
    pip.ChangeState(ScorePipAnimationStates::IDLE);
    EXPECT_EQ(changes, "");
    pip.SetValues(
        /*index=*/40, /*score=*/12, /*lastPlayed=*/false, BoardSubmitState::ERROR_INVALID_WORD_FORMED);
    EXPECT_EQ(pip.ColorState.Value(), ScorePipColorStates::ERROR);

    changes = "";
    pip.ChangeState(ScorePipAnimationStates::IDLE);
    EXPECT_EQ(changes, "");
    pip.ChangeState(ScorePipAnimationStates::FORCE_IDLE);
    EXPECT_EQ(changes, "i40l9");
    EXPECT_EQ(pip.AnimationState.Value(), ScorePipAnimationStates::IDLE);

    pip.ChangeState(ScorePipAnimationStates::SCORE_OUTRO);
    pip.FinishAnimation();
    EXPECT_EQ(pip.AnimationState.Value(), ScorePipAnimationStates::HIDDEN);
    pip.ClearValues();
    EXPECT_EQ(pip.AnimationState.Value(), ScorePipAnimationStates::HIDDEN);
}

// ---- Word lists ----

TEST(Dictionaries, AreLoadedOnceForAllRequests) {
    RegisterRules();
    DictionaryService dictionaries;
    std::vector<Ref<DictionaryManager>> managers;
    auto addManager = [&](const Ref<DictionaryManager>& manager) { managers.push_back(manager); };
    dictionaries.UseManager(GameLocale::English_US, false, addManager);
    dictionaries.UseManager(GameLocale::English_US, false, addManager);
    Testing::RunUntil([&] { return managers.size() == 2; });
    EXPECT_TRUE(managers[0] && managers[0] == managers[1]);
    EXPECT_EQ(dictionaries.GetManager(GameLocale::English_US, false), managers[0]);
    dictionaries.UseManager(GameLocale::Unknown, false, addManager);
    EXPECT_EQ(managers.back(), nullptr);
}
