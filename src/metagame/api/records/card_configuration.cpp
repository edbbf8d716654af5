#include "metagame/api/records/card_configuration.h"

#include "metagame/api/enums/card_configuration.h"
#include "metagame/api/enums/metagame.h"

namespace Lexaro {

const RecordType NumberOfCardsOptionConfig::record = RecordType::Of<NumberOfCardsOptionConfig>("NumberOfCardsOptionConfig", nullptr, {
    {1, "Quantity", &NumberOfCardsOptionConfig::Quantity},
    {2, "Weight", &NumberOfCardsOptionConfig::Weight},
});

const RecordType AdRewardsOptionConfig::record = RecordType::Of<AdRewardsOptionConfig>("AdRewardsOptionConfig", nullptr, {
    {1, "Rarity", &AdRewardsOptionConfig::Rarity},
    {2, "OptionWeight", &AdRewardsOptionConfig::OptionWeight},
    {3, "QuantityOptions", &AdRewardsOptionConfig::QuantityOptions},
});

const RecordType RarityWeight::record = RecordType::Of<RarityWeight>("RarityWeight", nullptr, {
    {1, "Rarity", &RarityWeight::Rarity},
    {2, "Weight", &RarityWeight::Weight},
});

const RecordType CardItemPackTypeConfig::record = RecordType::Of<CardItemPackTypeConfig>("CardItemPackTypeConfig", nullptr, {
    {1, "Type", &CardItemPackTypeConfig::Type},
    {2, "NumberOfCards", &CardItemPackTypeConfig::NumberOfCards},
    {3, "GrantedRarity", &CardItemPackTypeConfig::GrantedRarity},
    {4, "RarityWeights", &CardItemPackTypeConfig::RarityWeights},
    {5, "AdRewardsOptionConfigs", &CardItemPackTypeConfig::AdRewardsOptionConfigs},
});

const RecordType CardItemPackConfig::record = RecordType::Of<CardItemPackConfig>("CardItemPackConfig", nullptr, {
    {1, "Types", &CardItemPackConfig::Types},
});

const RecordType CardRarityScrap::record = RecordType::Of<CardRarityScrap>("CardRarityScrap", nullptr, {
    {1, "CardRarity", &CardRarityScrap::CardRarity},
    {2, "ScrapAmount", &CardRarityScrap::ScrapAmount},
});

const RecordType CollectionsScrapConfig::record = RecordType::Of<CollectionsScrapConfig>("CollectionsScrapConfig", nullptr, {
    {1, "ScrapRedeemRates", &CollectionsScrapConfig::ScrapRedeemRates},
    {2, "ScrapAmountToRedeem", &CollectionsScrapConfig::ScrapAmountToRedeem},
    {3, "MasterCoinAmountDuplicatedTile", &CollectionsScrapConfig::MasterCoinAmountDuplicatedTile},
});

}
