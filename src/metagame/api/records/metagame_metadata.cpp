/*
 * Describes the metadata records and lets a reader choose the right one behind a BaseMetadata
 * reference. BaseMetadata has no fields of its own, but lists its subtypes by number, from 20 to
 * 35. The definitions after it number the fields of each subtype from 101 up, clear of the subtype
 * numbers. A new kind of metadata needs an entry in both places.
 */
#include "metagame/api/records/metagame_metadata.h"

#include "metagame/api/enums/metagame.h"

namespace Lexaro {

// The table takes the addresses of records that are defined further down. Those addresses are
// valid even before the records are initialized.
const RecordType BaseMetadata::record = RecordType::Of<BaseMetadata>("BaseMetadata", {}, {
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

RECORD(AvatarFrameMetadata, LevelToUnlock = 101, LockReason = 102);
// Starts at 102, so the fields don't simply count up from 101 as in the records around it.
RECORD(BoardMetaData, DoubleLetterPoints = 102, DoubleWordPoints = 103, TripleLetterPoints = 104, TripleWordPoints = 105);
RECORD(BoardStarsMetadata, BoardId = 101);
RECORD(BoardXpMetadata, AmountToComplete = 101);
RECORD(CardMetadata, AmountToComplete = 101, Rarity = 102, Flags = 103, RelatedFeatureIds = 104);
// Has no fields, but the definition is still needed because the table above points to it.
RECORD(CollectibleMetadata);
RECORD(CollectibleShardMetadata, AmountToComplete = 101);
RECORD(CollectibleSkinMetadata);
RECORD(CollectibleSkinShardMetadata, AmountToComplete = 101);
RECORD(CollectionMetadata, CollectionType = 101, LevelToUnlock = 102, LockReason = 103);
RECORD(LexaroMastersCurrencyMetadata, AssetBundleCurrencyImage = 101, AssetNameCurrencyImage = 102);
RECORD(LockMetadata, LevelToUnlock = 101, LockReason = 102);
RECORD(QuickEmoteMetadata, LevelToUnlock = 101, LockReason = 102);
RECORD(QuickPhraseMetadata, LevelToUnlock = 101, LockReason = 102);
RECORD(TierMetadata, TierType = 101);
// The order differs from LockMetadata: LockReason is 102 in both, but LevelToUnlock is 103 here
// and 101 there. Don't copy numbers from one record to another.
RECORD(TileMetadata, Rarity = 101, LockReason = 102, LevelToUnlock = 103, RelatedFeatureIds = 104);

}
