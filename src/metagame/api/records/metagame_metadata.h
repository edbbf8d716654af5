// The metadata of metagame objects. Each type of object has its own record.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/record.h"
#include "metagame/api/enums/metagame.h"

namespace Lexaro {

// The common base through which an object holds its metadata, whatever the kind. It can't be
// created itself.
struct BaseMetadata : Record {
    static const RecordType record;
    // Pure, so a subtype that forgets to name its own record can't be instantiated instead of
    // passing for the base.
    const RecordType& recordType() const override = 0;
};

// Has the same two fields as LockMetadata, QuickEmoteMetadata and QuickPhraseMetadata. The type
// tells them apart, so code that needs the level must handle each one.
struct AvatarFrameMetadata : BaseMetadata {
    int LevelToUnlock = 0;
    MetagameLockReason LockReason{};

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct BoardMetaData : BaseMetadata {
    // The four values are independent fields that start at 0; nothing here derives a word value
    // from a letter value.
    int DoubleLetterPoints = 0;
    int DoubleWordPoints = 0;
    int TripleLetterPoints = 0;
    int TripleWordPoints = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct BoardStarsMetadata : BaseMetadata {
    // Refers to a board by number and holds no reference to its record.
    int BoardId = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct BoardXpMetadata : BaseMetadata {
    int AmountToComplete = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct CardMetadata : BaseMetadata {
    int AmountToComplete = 0;
    Text Rarity;
    // Flags is an enum, so the braces are needed to start it at zero.
    MetagameFlags Flags{};
    std::vector<int> RelatedFeatureIds;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Carries no data beyond its type, which alone says what kind of object it belongs to.
struct CollectibleMetadata : BaseMetadata {
    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Has the same shape as BoardXpMetadata and CollectibleSkinShardMetadata, but no common base
// declares AmountToComplete, so it can't be read through BaseMetadata.
struct CollectibleShardMetadata : BaseMetadata {
    int AmountToComplete = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Empty like CollectibleMetadata, yet a separate type with number 25 instead of 23.
struct CollectibleSkinMetadata : BaseMetadata {
    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct CollectibleSkinShardMetadata : BaseMetadata {
    int AmountToComplete = 0;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct CollectionMetadata : BaseMetadata {
    // A text rather than an enum, so the compiler can't catch a misspelled value.
    Text CollectionType;
    int LevelToUnlock = 0;
    MetagameLockReason LockReason{};

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct LexaroMastersCurrencyMetadata : BaseMetadata {
    // The image takes two texts, a bundle and an asset name, and both are plain Text members that
    // start out separately.
    Text AssetBundleCurrencyImage;
    Text AssetNameCurrencyImage;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct LockMetadata : BaseMetadata {
    // Starts at 0, so a record in which the level wasn't set looks the same as one with level 0.
    int LevelToUnlock = 0;
    MetagameLockReason LockReason{};

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct QuickEmoteMetadata : BaseMetadata {
    int LevelToUnlock = 0;
    MetagameLockReason LockReason{};

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct QuickPhraseMetadata : BaseMetadata {
    int LevelToUnlock = 0;
    MetagameLockReason LockReason{};

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

struct TierMetadata : BaseMetadata {
    // Free text, like CollectionType, so comparisons depend on the exact spelling.
    Text TierType;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

// Shares Rarity and RelatedFeatureIds with CardMetadata, but adds the lock fields and has no
// AmountToComplete.
struct TileMetadata : BaseMetadata {
    Text Rarity;
    MetagameLockReason LockReason{};
    int LevelToUnlock = 0;
    std::vector<int> RelatedFeatureIds;

    static const RecordType record;
    const RecordType& recordType() const override { return record; }
};

}
