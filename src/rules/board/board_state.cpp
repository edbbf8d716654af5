/*
 * Keeps the tiles of a board in three forms that must agree: a list in the order of placing, a
 * list by square, and a bit for each occupied square. Put and RemoveTile update all three, and the
 * other methods build on them. Scores set for single squares are written onto the tiles when these
 * are added, fetched or given their content. For sending, the bits and the tile flags are enough
 * to rebuild both lists.
 */
#include "rules/board/api/records/board_state.h"

#include "base/unicode.h"
#include "rules/board/api/common_exception.h"
#include "rules/board/api/records/board_layout.h"
#include "rules/board/tile.h"

namespace Lexaro {

BoardState::BoardState(const BoardLayout& layout) {
    TileStates.resize(size_t(layout.Width) * layout.Height);
}

void BoardState::Put(const Ref<Tile>& tile) {
    size_t index = size_t(tile->BoardIndex);
    // An earlier tile on this square must go first, or it would stay in the list of tiles with no
    // square that leads to it.
    if (HasTileOnIndex(tile->BoardIndex)) RemoveTile(tile->BoardIndex);
    // The list by square grows only as far as the highest square used so far, so it can be shorter
    // than the board.
    if (index >= _tilesByIndex.size()) _tilesByIndex.resize(index + 1);
    _tilesByIndex[index] = tile;
    _tiles.push_back(tile);
    TileStates[index / 8] |= 1 << index % 8;
}

void BoardState::RemoveTile(int index) {
    // The tile is found through its square, so this must happen before the square is emptied.
    // Callers make sure that there is a tile.
    std::erase(_tiles, _tilesByIndex[index]);
    _tilesByIndex[index] = nullptr;
    TileStates[index / 8] &= ~(1 << index % 8);
}

Ref<Tile> BoardState::GetTileOnIndex(int index) const {
    if (!HasTileOnIndex(index)) return nullptr;
    // Writes to the shared tile although the method is const, so an override set after the tile
    // was placed still takes effect here.
    RebindTileScore(*_tilesByIndex[index]);
    return _tilesByIndex[index];
}

void BoardState::AddTiles(std::span<const Ref<Tile>> tiles) {
    for (auto& tile : tiles) {
        // All tiles are checked before the first is placed, so one bad square leaves the state
        // unchanged.
        if (tile->BoardIndex < 0 || size_t(tile->BoardIndex) / 8 >= TileStates.size()) {
            throw OutOfRange(Concat("A tile lies beside the board, on square ", tile->BoardIndex));
        }
    }
    for (auto& tile : tiles) {
        Put(tile);
        RebindTileScore(*tile);
    }
}

void BoardState::RemoveTiles(std::span<const Ref<Tile>> tiles) {
    for (auto& tile : tiles) {
        // The square decides, not the tile: a different tile with the same index removes the one
        // that lies there.
        if (HasTileOnIndex(tile->BoardIndex)) RemoveTile(tile->BoardIndex);
    }
}

void BoardState::SetTilesContent(GameLocale locale) {
    for (auto& tile : _tiles) {
        tile->SetContent(locale);
        // Comes after SetContent, so that the override has the last word on the score.
        RebindTileScore(*tile);
    }
}

void BoardState::RebindTileScore(Tile& tile) const {
    if (auto* score = ScoreOverrides.Find(tile.BoardIndex)) {
        tile.Score = *score;
        tile.ScoreOverride = uint16_t(tile.Score);
    }
}

Ref<BoardState> BoardState::Copy() const {
    auto copy = Make<BoardState>(*this);
    // The copied lists still point to the original tiles. Each tile is duplicated, and the same
    // duplicate goes into both lists; otherwise a change to the copy would show in the original.
    for (auto& tile : copy->_tiles) {
        tile = Make<Tile>(*tile);
        copy->_tilesByIndex[tile->BoardIndex] = tile;
    }
    return copy;
}

std::vector<uint8_t> BoardState::FlagsBySquare(const BoardLayout& layout) const {
    std::vector<uint8_t> flags(layout.Squares.size());
    for (size_t i = 0; i < flags.size(); ++i) {
        if (HasTileOnIndex(int(i))) flags[i] = _tilesByIndex[i]->Flags();
    }
    return flags;
}

std::string BoardState::ToAscii(const BoardLayout& layout) const {
    std::string border = "+" + std::string(layout.Width, '-') + "+";
    std::string picture = border + "\n";
    for (int row = 0; row < layout.Height; ++row) {
        picture += "|";
        for (int column = 0; column < layout.Width; ++column) {
            auto tile = GetTileOnIndex(row * layout.Width + column);
            if (!tile) {
                picture += " ";
            } else if (tile->IsBlank) {
                // Capitals mark the blanks.
                picture += ToUpper(tile->Content.Letter);
            } else {
                picture += tile->Content.Letter.Str();
            }
        }
        picture += "|\n";
    }
    return picture + border;
}

Bytes BoardState::TileFlags() const {
    Bytes flags;
    // Goes by square, not by order of placing, because SetTileFlags hands out the flags along the
    // rising bits.
    for (auto& tile : _tilesByIndex) {
        if (tile) flags.push_back(tile->Flags());
    }
    return flags;
}

void BoardState::SetTileFlags(Bytes flags) {
    size_t tileCount = 0;
    for (uint8_t byte : TileStates) tileCount += std::popcount(byte);
    if (flags.size() < tileCount) {
        throw InvalidDataSupplied("A board has fewer tile flags than squares with tiles");
    }
    _tiles.clear();
    _tilesByIndex.clear();
    if (TileStates.size() > 0x10000) {
        throw InvalidDataSupplied("A board of more squares than can be numbered");
    }
    // Ends with the last tile rather than the last byte. The count is the number of set bits, so
    // the index cannot run past them.
    for (size_t i = 0, flagIndex = 0; flagIndex < tileCount; ++i) {
        const bool hasTile = TileStates[i / 8] >> i % 8 & 1;
        if (!hasTile) continue;
        Put(Make<Tile>(flags[flagIndex], int(i)));
        ++flagIndex;
    }
}

}
