// Enumerations for metagame objects, such as tiles, cards and frames.
#pragma once
#include "platform/foundation/api/layers.h"
#include "base/enum_names.h"

namespace Lexaro {

// Each value except UNDEFINED is a single bit, so that one number can hold several flags: DUELS
// and LEAGUES together give 2 + 4 = 6. Such a sum has no enumerator, and so no name in the list
// below.
enum class MetagameFlags : int32_t {
    UNDEFINED = 0,
    GENERAL = 1,
    DUELS = 2,
    LEAGUES = 4,
    DAILY_POINTS_CHEST = 8,
    ARENA = 16,
    ALT_1 = 32,
    ALT_2 = 64,
    ALT_3 = 128,
    ALT_4 = 256,
    ALT_5 = 512,
    ALT_6 = 1024,
    ALT_7 = 2048,
    ALT_8 = 4096,
    ALT_9 = 8192,
    ALT_10 = 16384,
    ALT_11 = 32768,
    ALT_12 = 65536,
    ALT_13 = 131072,
    ALT_14 = 262144,
    ALT_15 = 524288,
    ALT_16 = 1048576,
    ALT_17 = 2097152,
    ALT_18 = 4194304,
    ALT_19 = 8388608,
    ALT_20 = 16777216,
    ALT_21 = 33554432,
    ALT_22 = 67108864,
    ALT_23 = 134217728,
    ALT_24 = 268435456,
    ALT_25 = 536870912,
    // This is bit 30, the last one that stays positive in an int32_t. Another flag would need the
    // sign bit or a wider type.
    ALT_26 = 1073741824,
};
ENUM_NAMES(MetagameFlags, UNDEFINED, GENERAL, DUELS, LEAGUES, DAILY_POINTS_CHEST, ARENA, ALT_1, ALT_2, ALT_3,
    ALT_4, ALT_5, ALT_6, ALT_7, ALT_8, ALT_9, ALT_10, ALT_11, ALT_12, ALT_13, ALT_14, ALT_15, ALT_16, ALT_17,
    ALT_18, ALT_19, ALT_20, ALT_21, ALT_22, ALT_23, ALT_24, ALT_25, ALT_26)

enum class MetagameLockReason : int32_t {
    UNDEFINED = 0,
    LEVEL = 1,
    SOCIAL = 2,
    // NONE isn't zero. A zeroed reason is UNDEFINED, so compare with NONE instead of testing for
    // 0.
    NONE = 3,
    DYNAMIC = 4,
};
ENUM_NAMES(MetagameLockReason, UNDEFINED, LEVEL, SOCIAL, NONE, DYNAMIC)

enum class MetagameObjectStatus : int32_t {
    UNDEFINED = 0,
    LOCKED = 1,
    PURCHASABLE = 2,
    UNLOCKED = 3,
    PENDING_COMPLETION = 4,
    COMPLETED = 5,
    OWNED = 6,
};
ENUM_NAMES(
    MetagameObjectStatus, UNDEFINED, LOCKED, PURCHASABLE, UNLOCKED, PENDING_COMPLETION, COMPLETED, OWNED)

enum class MetagameObjectType : int32_t {
    // The enumerators aren't in the order of their numbers: Board is 1 but follows 19. The numbers
    // 0 to 19 are all taken, so a new type starts at 20.
    Undefined = 0,
    Tile = 8,
    Lock = 10,
    Collection = 11,
    Card = 12,
    QuickEmote = 14,
    QuickPhrase = 15,
    AvatarFrame = 16,
    LexaroMastersCurrency = 17,
    UpgradeableTile = 18,
    UpgradeableCollection = 19,
    Board = 1,
    Collectible = 2,
    CollectibleShard = 3,
    CollectibleSkin = 4,
    CollectibleSkinShard = 5,
    BoardStars = 6,
    BoardXp = 7,
    Tier = 9,
    TileSet = 13,
};
ENUM_NAMES(MetagameObjectType, Undefined, Tile, Lock, Collection, Card, QuickEmote, QuickPhrase, AvatarFrame,
    LexaroMastersCurrency, UpgradeableTile, UpgradeableCollection, Board, Collectible, CollectibleShard,
    CollectibleSkin, CollectibleSkinShard, BoardStars, BoardXp, Tier, TileSet)

enum class MetagameRarity : int32_t {
    // The numbers rise with the rarity, so comparing them ranks two cards, with UNDEFINED below
    // COMMON.
    UNDEFINED = 0,
    COMMON = 1,
    RARE = 2,
    EPIC = 3,
    LEGENDARY = 4,
};
ENUM_NAMES(MetagameRarity, UNDEFINED, COMMON, RARE, EPIC, LEGENDARY)

// Selects cards of a collection.
struct CardsByRarityMetadata {
    // By default the rarity is UNDEFINED and no flag is set, as both have the value 0.
    MetagameRarity Rarity{};
    MetagameFlags Flags{};
    bool IsCollectionType = false;
};

enum class MetagameTierType : int32_t { UNDEFINED = 0, MAIN = 1, PREMIUM = 2 };
ENUM_NAMES(MetagameTierType, UNDEFINED, MAIN, PREMIUM)

}
