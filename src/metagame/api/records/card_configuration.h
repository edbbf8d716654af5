// Settings of card packs, and of the scrap that players get for duplicate cards.
#pragma once
#include "platform/foundation/api/setting.h"
#include "base/record.h"
#include "metagame/api/enums/card_configuration.h"
#include "metagame/api/enums/metagame.h"

namespace Lexaro {

// A possible number of cards together with its weight. Both start at 0, so an option that nobody
// has filled in stands for no cards with no weight.
struct NumberOfCardsOptionConfig : Record {
    int Quantity = 0;
    double Weight = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Weights come at two levels: OptionWeight belongs to this option as a whole, while each entry of
// QuantityOptions has its own Weight for a number of cards. These records don't make either set
// add up to 1.
struct AdRewardsOptionConfig : Record {
    MetagameRarity Rarity{};
    double OptionWeight = 0;
    std::vector<Ref<NumberOfCardsOptionConfig>> QuantityOptions;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct RarityWeight : Record {
    MetagameRarity Rarity{};
    double Weight = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Ties a pack type to its card count and rarities. The `{}` on the enum fields gives the
// enumerator with value zero, so an unset Type can't be told from a deliberate zero.
struct CardItemPackTypeConfig : Record {
    CardItemPackType Type{};
    int NumberOfCards = 0;
    MetagameRarity GrantedRarity{};
    std::vector<Ref<RarityWeight>> RarityWeights;
    std::vector<Ref<AdRewardsOptionConfig>> AdRewardsOptionConfigs;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct CardItemPackConfig : Record {
    std::vector<Ref<CardItemPackTypeConfig>> Types;

    static Ref<CardItemPackConfig> DefaultConfig();
    // Callers must check the result before they read it, since Types need not have an entry for
    // the type they ask about.
    Ref<CardItemPackTypeConfig> ConfigOf(CardItemPackType type) const;  // null if there is none for this type

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct CardRarityScrap : Record {
    MetagameRarity CardRarity{};
    int ScrapAmount = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct CollectionsScrapConfig : Record {
    std::vector<Ref<CardRarityScrap>> ScrapRedeemRates;
    int ScrapAmountToRedeem = 0;
    int MasterCoinAmountDuplicatedTile = 0;

    static Ref<CollectionsScrapConfig> DefaultConfig();

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

namespace Settings {
// The factory function itself is passed, not its result, so defining the setting doesn't build a
// default config here.
inline const Setting<Ref<CardItemPackConfig>> CardPackRules{
    "card-item-pack-config", CardItemPackConfig::DefaultConfig};
inline const Setting<Ref<CollectionsScrapConfig>> ScrapRules{
    "collections-scrap-config", CollectionsScrapConfig::DefaultConfig};
}

}
