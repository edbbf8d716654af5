// Prize boxes, which players know as chests.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"

namespace Kindrel {

// Has both a single Tag and a list of Tags. They are separate fields, and setting one doesn't
// change the other.
struct PrizeBoxContentDto : Record {
    Text CommodityKey;
    int Quantity = 0;
    Text Tag;
    std::vector<Text> Tags;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct PrizeBoxDto : Record {
    Text Id;
    Text PrizeBoxTypeId;
    DateTime Date;
    bool Claimed = false;
    std::vector<Ref<PrizeBoxContentDto>> Contents;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct PrizeBoxesResponse : Record {
    std::vector<Ref<PrizeBoxDto>> PrizeBoxes;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// A possible content with its range of quantities and its chance. Min and Max are stored as given;
// nothing here makes sure that Min is the smaller one.
struct PrizeBoxLootDto : Record {
    Text CommodityKey;
    int Min = 0;
    int Max = 0;
    Text OverlayPath;

    Decimal Chance() const { return Decimal(_chanceHundredths) / Decimal(100); }
    // Keeps two digits after the decimal point, and cuts off the others.
    void SetChance(Decimal chance) { _chanceHundredths = (chance * Decimal(100)).ToInt(); }

    static const RecordType record;
    const RecordType& recordType() const override { return record; }

private:
    // The chance times 100, as a whole number. SetChance(12.349) calculates 1234.9 and stores
    // 1234, from which Chance() returns 12.34. A chance below 0.01 becomes 0.
    int _chanceHundredths = 0;
};

}
