// The tiles that lie on a board, one a square.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"
#include "rules/board/api/enums/game_locale.h"

namespace Lexaro {

struct BoardLayout;
class Tile;

struct BoardState : Record {
    BoardState() = default;
    explicit BoardState(const BoardLayout& layout);  // empty, of its size

    // a bit for each square with a tile; of a byte a square only the first eighth is used
    Bytes TileStates;
    OrderedMap<int, int> ScoreOverrides;  // by square: what the tile there is worth instead

    const std::vector<Ref<Tile>>& Tiles() const { return _tiles; }
    bool HasTileOnIndex(int index) const {
        return index >= 0 && size_t(index) < _byIndex.size() && _byIndex[index];
    }
    Ref<Tile> GetTileOnIndex(int index) const;  // or none; its score follows the override of its square

    void AddTiles(std::span<const Ref<Tile>> tiles);  // each on its BoardIndex, in place of what lay there
    void RemoveTiles(std::span<const Ref<Tile>> tiles);  // whatever lies on their squares
    void SetTilesContent(GameLocale locale);
    Ref<BoardState> Copy() const;  // with tiles of its own

    // The flag byte of the tile on each square, 0 where there is none: what a search works on.
    std::vector<uint8_t> FlagsBySquare(const BoardLayout& layout) const;
    std::string ToAscii(const BoardLayout& layout) const;  // a picture for logs and failing tests

    // As they travel: a flag byte for each bit of TileStates. Setting them makes the tiles, without content and score.
    Bytes TileFlags() const;
    void SetTileFlags(Bytes flags);

    static const RecordType record;
    const RecordType& recordType() const override { return record; }

private:
    void RebindTileScore(Tile& tile) const;
    void Put(const Ref<Tile>& tile);
    void Take(int index);

    std::vector<Ref<Tile>> _tiles;
    std::vector<Ref<Tile>> _byIndex;
};

}
