/*
 * Lays a word down the board from square 0, then checks which letters got a ghost and that removal
 * restores the number of tiles.
 */
#include "spare/ghost_word.h"

#include "match/core/testing.h"

using namespace Lexaro;

struct GhostWord : MatchTest {};

TEST_F(GhostWord, ShowsOnlyRackLettersAndCanBeRemoved) {
    const int tiles = board->Tiles.Tiles.Count();
    CreateGhostTiles(*board, {"?", "H", "O"}, /*startIndex=*/0, /*isVertical=*/true);
    EXPECT_FALSE(board->Tiles.GetTile(0, TileLayer::GHOST));
    // Letters of a vertical word are one board width apart: H is at 0 + 1 * 15 and O at 0 + 2 *
    // 15.
    EXPECT_EQ(board->Tiles.GetTile(15, TileLayer::GHOST)->Content, "h");
    EXPECT_TRUE(board->Tiles.GetTile(30, TileLayer::GHOST));
    board->Boosts.RemoveGhostTiles();
    EXPECT_EQ(board->Tiles.Tiles.Count(), tiles);
}
