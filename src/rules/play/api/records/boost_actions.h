#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"
#include "rules/board/move.h"
#include "rules/play/api/enums/boosts.h"
#include "rules/play/api/records/action.h"

namespace Lexaro {

struct TransferTile;

// The use of a boost. Without a listing it is a free one.
struct BoostUsageAction : ActionBase {
    Text BoostListing;            // what was bought in the store
    Text BoostStorefrontContext;  // and in which part of it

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
    Text TilesPlayed;    // letters given away
    Text TilesReceived;  // and drawn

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
    std::vector<Move> CachedMoves;  // of the player's rack, if they are known; they don't travel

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
    std::vector<Move> CachedMoves;  // of the player's rack, if they are known; they don't travel

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct WordHintAction : BoostUsageAction {
    std::vector<Ref<TransferTile>> HintTiles;
    std::vector<Move> CachedMoves;  // of the player's rack, if they are known; they don't travel

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct WordRadarAction : BoostUsageAction {
    std::vector<Ref<TransferTile>> RadarTiles;
    std::vector<Move> CachedMoves;  // of the player's rack, if they are known; they don't travel

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct WordSpyAction : BoostUsageAction {
    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
