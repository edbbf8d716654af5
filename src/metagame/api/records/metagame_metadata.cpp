#include "metagame/api/records/metagame_metadata.h"

#include "metagame/api/enums/metagame.h"

namespace Lexaro {

const RecordType BaseMetadata::record = RecordType::Of<BaseMetadata>("BaseMetadata", nullptr, {}, {
    {20, &BoardMetaData::record},
    {21, &BoardStarsMetadata::record},
    {22, &BoardXpMetadata::record},
    {23, &CollectibleMetadata::record},
    {24, &CollectibleShardMetadata::record},
    {25, &CollectibleSkinMetadata::record},
    {26, &CollectibleSkinShardMetadata::record},
    {27, &TileMetadata::record},
    {28, &TierMetadata::record},
    {29, &LockMetadata::record},
    {30, &CollectionMetadata::record},
    {31, &CardMetadata::record},
    {32, &AvatarFrameMetadata::record},
    {33, &QuickEmoteMetadata::record},
    {34, &QuickPhraseMetadata::record},
    {35, &LexaroMastersCurrencyMetadata::record},
});

const RecordType AvatarFrameMetadata::record = RecordType::Of<AvatarFrameMetadata>("AvatarFrameMetadata", &BaseMetadata::record, {
    {101, "LevelToUnlock", &AvatarFrameMetadata::LevelToUnlock},
    {102, "LockReason", &AvatarFrameMetadata::LockReason},
});

const RecordType BoardMetaData::record = RecordType::Of<BoardMetaData>("BoardMetaData", &BaseMetadata::record, {
    {102, "DoubleLetterPoints", &BoardMetaData::DoubleLetterPoints},
    {103, "DoubleWordPoints", &BoardMetaData::DoubleWordPoints},
    {104, "TripleLetterPoints", &BoardMetaData::TripleLetterPoints},
    {105, "TripleWordPoints", &BoardMetaData::TripleWordPoints},
});

const RecordType BoardStarsMetadata::record = RecordType::Of<BoardStarsMetadata>("BoardStarsMetadata", &BaseMetadata::record, {
    {101, "BoardId", &BoardStarsMetadata::BoardId},
});

const RecordType BoardXpMetadata::record = RecordType::Of<BoardXpMetadata>("BoardXpMetadata", &BaseMetadata::record, {
    {101, "AmountToComplete", &BoardXpMetadata::AmountToComplete},
});

const RecordType CardMetadata::record = RecordType::Of<CardMetadata>("CardMetadata", &BaseMetadata::record, {
    {101, "AmountToComplete", &CardMetadata::AmountToComplete},
    {102, "Rarity", &CardMetadata::Rarity},
    {103, "Flags", &CardMetadata::Flags},
    {104, "RelatedFeatureIds", &CardMetadata::RelatedFeatureIds},
});

const RecordType CollectibleMetadata::record = RecordType::Of<CollectibleMetadata>("CollectibleMetadata", &BaseMetadata::record, {});

const RecordType CollectibleShardMetadata::record = RecordType::Of<CollectibleShardMetadata>("CollectibleShardMetadata", &BaseMetadata::record, {
    {101, "AmountToComplete", &CollectibleShardMetadata::AmountToComplete},
});

const RecordType CollectibleSkinMetadata::record = RecordType::Of<CollectibleSkinMetadata>("CollectibleSkinMetadata", &BaseMetadata::record, {});

const RecordType CollectibleSkinShardMetadata::record = RecordType::Of<CollectibleSkinShardMetadata>("CollectibleSkinShardMetadata", &BaseMetadata::record, {
    {101, "AmountToComplete", &CollectibleSkinShardMetadata::AmountToComplete},
});

const RecordType CollectionMetadata::record = RecordType::Of<CollectionMetadata>("CollectionMetadata", &BaseMetadata::record, {
    {101, "CollectionType", &CollectionMetadata::CollectionType},
    {102, "LevelToUnlock", &CollectionMetadata::LevelToUnlock},
    {103, "LockReason", &CollectionMetadata::LockReason},
});

const RecordType LexaroMastersCurrencyMetadata::record = RecordType::Of<LexaroMastersCurrencyMetadata>("LexaroMastersCurrencyMetadata", &BaseMetadata::record, {
    {101, "AssetBundleCurrencyImage", &LexaroMastersCurrencyMetadata::AssetBundleCurrencyImage},
    {102, "AssetNameCurrencyImage", &LexaroMastersCurrencyMetadata::AssetNameCurrencyImage},
});

const RecordType LockMetadata::record = RecordType::Of<LockMetadata>("LockMetadata", &BaseMetadata::record, {
    {101, "LevelToUnlock", &LockMetadata::LevelToUnlock},
    {102, "LockReason", &LockMetadata::LockReason},
});

const RecordType QuickEmoteMetadata::record = RecordType::Of<QuickEmoteMetadata>("QuickEmoteMetadata", &BaseMetadata::record, {
    {101, "LevelToUnlock", &QuickEmoteMetadata::LevelToUnlock},
    {102, "LockReason", &QuickEmoteMetadata::LockReason},
});

const RecordType QuickPhraseMetadata::record = RecordType::Of<QuickPhraseMetadata>("QuickPhraseMetadata", &BaseMetadata::record, {
    {101, "LevelToUnlock", &QuickPhraseMetadata::LevelToUnlock},
    {102, "LockReason", &QuickPhraseMetadata::LockReason},
});

const RecordType TierMetadata::record = RecordType::Of<TierMetadata>("TierMetadata", &BaseMetadata::record, {
    {101, "TierType", &TierMetadata::TierType},
});

const RecordType TileMetadata::record = RecordType::Of<TileMetadata>("TileMetadata", &BaseMetadata::record, {
    {101, "Rarity", &TileMetadata::Rarity},
    {102, "LockReason", &TileMetadata::LockReason},
    {103, "LevelToUnlock", &TileMetadata::LevelToUnlock},
    {104, "RelatedFeatureIds", &TileMetadata::RelatedFeatureIds},
});

}
