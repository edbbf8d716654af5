// The tiles that lie on a board. Each square has at most one.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"
#include "rules/board/api/enums/game_locale.h"

namespace Lexaro {

struct BoardLayout;
class Tile;

struct BoardState : Record {
    BoardState() = default;
    explicit BoardState(const BoardLayout& layout);  // creates an empty board of the same size

    // A bit for each square, which is set if there is a tile. The list has a byte for each square, but only
    // the first eighth of it is used.
    Bytes TileStates;
    OrderedMap<int, int> ScoreOverrides;  // by square: the score that a tile has there

    const std::vector<Ref<Tile>>& Tiles() const { return _tiles; }
    bool HasTileOnIndex(int index) const {
        return index >= 0 && size_t(index) < _tilesByIndex.size() && _tilesByIndex[index];
    }
    Ref<Tile> GetTileOnIndex(int index) const;  // null if there is none; also applies ScoreOverrides to it

    void AddTiles(std::span<const Ref<Tile>> tiles);  // puts each on its BoardIndex, and replaces old tiles
    void RemoveTiles(std::span<const Ref<Tile>> tiles);  // clears the squares of these tiles
    void SetTilesContent(GameLocale locale);
    Ref<BoardState> Copy() const;  // also copies the tiles

    // The flag byte of the tile on each square, or 0 if there is none. The move generator works on it.
    std::vector<uint8_t> FlagsBySquare(const BoardLayout& layout) const;
    std::string ToAscii(const BoardLayout& layout) const;  // a picture for logs and failing tests

    // The tiles as they are sent and saved: a flag byte for each bit that is set in TileStates. SetTileFlags
    // creates the tiles, but without content and score.
    Bytes TileFlags() const;
    void SetTileFlags(Bytes flags);

    static const RecordType record;
    const RecordType& recordType() const override { return record; }

private:
    void RebindTileScore(Tile& tile) const;
    void Put(const Ref<Tile>& tile);
    void RemoveTile(int index);

    std::vector<Ref<Tile>> _tiles;
    std::vector<Ref<Tile>> _tilesByIndex;
};

}
