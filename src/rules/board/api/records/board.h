// Records for tiles and words in a game's state and in the players' actions.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"
#include "rules/board/api/records/board_layout.h"
#include "rules/board/api/records/board_state.h"
#include "rules/board/api/records/tile_bag_state.h"
#include "rules/board/api/enums/game_locale.h"

namespace Lexaro {

// A bag that is full again after every draw.
struct AutoRefillBag : Record {
    GameLocale bagLocale{};
    // One entry for each tile. Tiles that were drawn move to the end. Neither sent nor saved.
    std::vector<LocaleLetter> randomSortDrawTilebag;

    AutoRefillBag() = default;
    explicit AutoRefillBag(const TileBagState& full);
    std::vector<LocaleLetter> DrawTiles(size_t tilesToDraw, IRandom& random);  // fewer if the bag has fewer
    size_t GetTilesLeft() const { return randomSortDrawTilebag.size(); }
    size_t GetLetterTilesLeft(const Text& letter) const;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// A tile as it is sent and saved: its flag byte, and its square on the board.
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
