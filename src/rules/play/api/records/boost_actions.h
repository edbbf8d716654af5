// Actions with which players use boosts on a board.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"
#include "rules/board/move.h"
#include "rules/play/api/enums/boosts.h"
#include "rules/play/api/records/action.h"

namespace Lexaro {

struct TransferTile;

// A player uses a boost. Without a listing, this takes one of the player's free uses.
struct BoostUsageAction : ActionBase {
    Text BoostListing;            // the store listing that sells the boost
    Text BoostStorefrontContext;  // the part of the store that has this listing

    virtual ::Lexaro::BoostType BoostType() const;

    static const RecordType record;
    const RecordType& recordType() const override = 0;
};

struct ScholarBoostAction : BoostUsageAction {
    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct SwapTilesBaseBoostAction : BoostUsageAction {
    std::vector<Ref<TransferTile>> Tiles;
    bool IsFullRackSwap = false;
    bool IsPreGame = false;
    Text TilesPlayed;    // the letters given back
    Text TilesReceived;  // the letters drawn

    ::Lexaro::BoostType BoostType() const override;
    std::string GetActionType() const override;
};

struct SwapTilesBoostAction : SwapTilesBaseBoostAction {
    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct SwapTilesV2BoostAction : SwapTilesBaseBoostAction {
    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct BlankTileBoostAction : BoostUsageAction {
    Ref<TransferTile> Tile;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct QuickWordAction : BoostUsageAction {
    std::vector<Ref<TransferTile>> Tiles;
    std::vector<Move> CachedMoves;  // the rack's moves, if already known; neither stored nor sent

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct QuickWordV2Action : BoostUsageAction {
    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct QuickWordV3Action : BoostUsageAction {
    std::vector<Ref<TransferTile>> Tiles;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct SwapBoardAction : BoostUsageAction {
    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct VadiRiveerRadarAction : BoostUsageAction {
    std::vector<Ref<TransferTile>> AvailableTiles;
    int Turn = 0;
    std::vector<Move> CachedMoves;  // as in QuickWordAction

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct WordHintAction : BoostUsageAction {
    std::vector<Ref<TransferTile>> HintTiles;
    std::vector<Move> CachedMoves;  // as in QuickWordAction

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct WordRadarAction : BoostUsageAction {
    std::vector<Ref<TransferTile>> RadarTiles;
    std::vector<Move> CachedMoves;  // as in QuickWordAction

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct WordSpyAction : BoostUsageAction {
    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
