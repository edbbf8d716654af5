#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"
#include "rules/board/api/records/board_layout.h"
#include "rules/board/api/records/board_state.h"
#include "rules/board/api/records/tile_bag_state.h"
#include "rules/board/api/enums/game_locale.h"

namespace Lexaro {

// A bag that is whole again after every draw.
struct AutoRefillBag : Record {
    GameLocale bagLocale{};
    // one a tile, those drawn last at the end; does not travel
    std::vector<LocaleLetter> randomSortDrawTilebag;

    AutoRefillBag() = default;
    explicit AutoRefillBag(const TileBagState& full);
    std::vector<LocaleLetter> DrawTiles(size_t tilesToDraw, IRandom& random);  // fewer when it holds fewer
    size_t GetTilesLeft() const { return randomSortDrawTilebag.size(); }
    size_t GetLetterTilesLeft(const Text& letter) const;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// A tile on its way: flag byte, and the square it lies on or goes to.
struct TransferTile : Record {
    uint8_t Flags = 0;
    std::optional<uint16_t> BoardIndex;
    std::optional<uint16_t> ScoreOverride;

    Ref<Tile> ToTile() const;
    static Ref<TransferTile> FromTile(const Tile& tile);

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct WordMove : Record {
    Text Word;
    std::vector<uint16_t> BoardIndexes;
    float Score = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct PlayedWord : Record {
    Text Word;
    std::vector<Ref<TransferTile>> Tiles;
    Bytes SquareFlags;
    int Score = 0;
    bool IsBingoWord = false;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
