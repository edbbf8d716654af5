#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"
#include "rules/play/api/records/action.h"

namespace Lexaro {

struct TransferTile;

struct BoostUsageAction : ActionBase {
    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct ScholarBoostAction : BoostUsageAction {
    Text BoostListing;
    Text BoostStorefrontContext;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct SwapTilesBoostAction : BoostUsageAction {
    std::vector<Ref<TransferTile>> Tiles;
    Text BoostListing;
    Text BoostStorefrontContext;
    bool IsFullRackSwap = false;
    bool IsPreGame = false;
    Text TilesPlayed;
    Text TilesReceived;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct SwapTilesV2BoostAction : BoostUsageAction {
    std::vector<Ref<TransferTile>> Tiles;
    Text BoostListing;
    Text BoostStorefrontContext;
    bool IsFullRackSwap = false;
    bool IsPreGame = false;
    Text TilesPlayed;
    Text TilesReceived;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct BlankTileBoostAction : BoostUsageAction {
    Text BoostStorefrontContext;
    Text BoostListing;
    Ref<TransferTile> Tile;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct QuickWordAction : BoostUsageAction {
    Text BoostListing;
    Text BoostStorefrontContext;
    std::vector<Ref<TransferTile>> Tiles;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct QuickWordV2Action : BoostUsageAction {
    Text BoostListing;
    Text BoostStorefrontContext;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct QuickWordV3Action : BoostUsageAction {
    Text BoostListing;
    Text BoostStorefrontContext;
    std::vector<Ref<TransferTile>> Tiles;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct SwapBoardAction : BoostUsageAction {
    Text BoostListing;
    Text BoostStorefrontContext;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct VadiRiveerRadarAction : BoostUsageAction {
    Text BoostStorefrontContext;
    Text BoostListing;
    std::vector<Ref<TransferTile>> AvailableTiles;
    int Turn = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct WordHintAction : BoostUsageAction {
    Text BoostListing;
    Text BoostStorefrontContext;
    std::vector<Ref<TransferTile>> HintTiles;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct WordRadarAction : BoostUsageAction {
    Text BoostListing;
    Text BoostStorefrontContext;
    std::vector<Ref<TransferTile>> RadarTiles;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct WordSpyAction : BoostUsageAction {
    Text BoostListing;
    Text BoostStorefrontContext;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
