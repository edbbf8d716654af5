#include "metagame/api/records/card_configuration.h"

#include "base/json.h"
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

Ref<CardItemPackConfig> CardItemPackConfig::DefaultConfig() {
    auto config = FromJson<CardItemPackConfig>(R"({"Types": [
        {"Type": "BRONZE", "NumberOfCards": 4}, {"Type": "SILVER", "NumberOfCards": 5, "GrantedRarity": "RARE"},
        {"Type": "GOLD", "NumberOfCards": 6, "GrantedRarity": "EPIC"}, {"Type": "DIAMOND", "NumberOfCards": 6, "GrantedRarity": "LEGENDARY"}]})");
    const auto shared = FromJson<CardItemPackTypeConfig>(R"({
        "RarityWeights": [{"Rarity": "UNDEFINED", "Weight": 70}, {"Rarity": "COMMON", "Weight": 70}, {"Rarity": "RARE", "Weight": 24},
                          {"Rarity": "EPIC", "Weight": 5}, {"Rarity": "LEGENDARY", "Weight": 1}],
        "AdRewardsOptionConfigs": [
            {"Rarity": "COMMON", "OptionWeight": 80, "QuantityOptions": [{"Quantity": 1, "Weight": 75}, {"Quantity": 2, "Weight": 25}]},
            {"Rarity": "RARE", "OptionWeight": 20, "QuantityOptions": [{"Quantity": 1, "Weight": 100}]}]})");
    for (auto& tier : config->Types) {
        tier->RarityWeights = shared->RarityWeights;
        tier->AdRewardsOptionConfigs = shared->AdRewardsOptionConfigs;
    }
    return config;
}

Ref<CardItemPackTypeConfig> CardItemPackConfig::Of(CardItemPackType type) const {
    auto found = std::ranges::find(Types, type, [](auto& tier) { return tier->Type; });
    return found == Types.end() ? nullptr : *found;
}

const RecordType CardRarityScrap::record = RecordType::Of<CardRarityScrap>("CardRarityScrap", nullptr, {
    {1, "CardRarity", &CardRarityScrap::CardRarity},
    {2, "ScrapAmount", &CardRarityScrap::ScrapAmount},
});

const RecordType CollectionsScrapConfig::record = RecordType::Of<CollectionsScrapConfig>("CollectionsScrapConfig", nullptr, {
    {1, "ScrapRedeemRates", &CollectionsScrapConfig::ScrapRedeemRates},
    {2, "ScrapAmountToRedeem", &CollectionsScrapConfig::ScrapAmountToRedeem},
    {3, "MasterCoinAmountDuplicatedTile", &CollectionsScrapConfig::MasterCoinAmountDuplicatedTile},
});

Ref<CollectionsScrapConfig> CollectionsScrapConfig::DefaultConfig() {
    return FromJson<CollectionsScrapConfig>(R"({"ScrapAmountToRedeem": 100, "MasterCoinAmountDuplicatedTile": 1, "ScrapRedeemRates": [
        {"CardRarity": "UNDEFINED", "ScrapAmount": 0}, {"CardRarity": "COMMON", "ScrapAmount": 1}, {"CardRarity": "RARE", "ScrapAmount": 3},
        {"CardRarity": "EPIC", "ScrapAmount": 5}, {"CardRarity": "LEGENDARY", "ScrapAmount": 10}]})");
}

}
