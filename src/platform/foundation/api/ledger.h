// Why the game's own features add commodities to players or take them away, and what an entry in the server's ledger refers to.
#pragma once
#include "platform/foundation/api/layers.h"
#include "platform/foundation/ledger_entry_types.h"

namespace Lexaro {

namespace LexaroLedgerEntryTypes {
inline constexpr LedgerRow CurrencyConversion{"CurrencyConversion", "convert"};
inline constexpr LedgerRow ConsoleAddGranted{"ConsoleAddGranted", "earn"};
inline constexpr LedgerRow ConsoleRemoveGranted{"ConsoleRemoveGranted", "consume"};
inline constexpr LedgerRow FtueGrantedCommodity{"FtueGrantedCommodity", "earn"};
inline constexpr LedgerRow MetagameObjectCompletionRewards{"MetagameObjectCompletionRewards", "earn"};
inline constexpr LedgerRow EquipConsumableVanityItem{"EquipConsumableVanityItem", "consume"};
inline constexpr LedgerRow ConsecutiveBoostUsage{"BoostsSameTurn", "consume"};
inline constexpr LedgerRow QuickWordBoost{"QuickWordBoost", "consume"};
inline constexpr LedgerRow WordRadarBoost{"WordRadarBoost", "consume"};
inline constexpr LedgerRow SwapTileBoost{"SwapTileBoost", "consume"};
inline constexpr LedgerRow QuickWordV2Boost{"QuickWordV2Boost", "consume"};
inline constexpr LedgerRow WordSpyBoost{"WordSpyBoost", "consume"};
inline constexpr LedgerRow LexaroTurnRewards{"LexaroTurnRewards", "earn"};
inline constexpr LedgerRow ExtendGame{"ExtendGame", "consume"};
inline constexpr LedgerRow GameScoreThresholdReward{"GameScoreThresholdReward", "earn"};
inline constexpr LedgerRow ChallengeComplete{"ChallengeComplete", "earn"};
inline constexpr LedgerRow ChallengeMilestone{"ChallengeMilestone", "earn"};
inline constexpr LedgerRow ChallengeMilestonePurchase{"ChallengeMilestonePurchase", "earn"};
inline constexpr LedgerRow DailyPointsChest{"DailyPointsChest", "earn"};
inline constexpr LedgerRow DailyRentionClaimed{"DailyRetentionClaimed", "earn"};
inline constexpr LedgerRow DynamicAction{"DynamicAction", "earn"};
inline constexpr LedgerRow LeagueReward{"LeagueReward", "earn"};
inline constexpr LedgerRow LevelUpRewardedAdRewards{"LevelUpRewardedAdRewards", "earn"};
inline constexpr LedgerRow PrizeboxRewardedAdRewards{"PrizeboxRewardedAdRewards", "earn"};
inline constexpr LedgerRow EntryRefund{"EntryRefund", "earn"};
inline constexpr LedgerRow Reward{"Reward", "earn"};
inline constexpr LedgerRow UnclaimedPrizeBoxes{"UnclaimedPrizeBoxes", "convert"};
inline constexpr LedgerRow DailyPuzzleReward{"DailyPuzzleReward", "earn", {}, &Reward};
inline constexpr LedgerRow GauntletReward{"GauntletReward", "earn"};
inline constexpr LedgerRow TreeClimbLossAversion{"SaveRewards", "consume"};
inline constexpr LedgerRow LexaroMastersReward{"LexaroMastersReward", "earn", {}, &Reward};
inline constexpr LedgerRow AdventuresExtendRound{"ExtendRound", "earn"};
inline constexpr LedgerRow LoseAdventuresHeart{"GameLost", "consume"};
inline constexpr LedgerRow AdventureReward{"AdventureReward", "earn"};
inline constexpr LedgerRow EntryFee{"EntryFee", "consume"};
inline constexpr LedgerRow SkipLevel{"SkipLevel", "consume"};
inline constexpr LedgerRow ShowdownInGameUse{"ShowdownInGameUse", "consume"};
inline constexpr LedgerRow ShowdownEntryFee{"ShowdownEntryFee", "consume", {}, &EntryFee};
inline constexpr LedgerRow ShowdownEventEntry{"ShowdownEventEntry", "consume"};
inline constexpr LedgerRow ShowdownGrantEventFreeEntries{"ShowdownGrantEventFreeEntries", "gift", {}, &ShowdownEventEntry};
inline constexpr LedgerRow ShowdownPaidEntryRefund{"ShowdownPaidEntryRefund", "consume"};
inline constexpr LedgerRow ShowdownBuybackEntry{"ShowdownBuyback", "consume", {}, &SkipLevel};
inline constexpr LedgerRow ShowdownBuybackEntryRefund{"ShowdownBuybackRefund", "consume"};
inline constexpr LedgerRow ShowdownRoundReward{"ShowdownRoundReward", "earn", {}, &Reward};
inline constexpr LedgerRow ShowdownJackpotReward{"ShowdownJackpotReward", "earn", {}, &Reward};
inline constexpr LedgerRow ShowdownRoundRewardImprovement{"ShowdownRoundRewardImprovement", "consume"};
inline constexpr LedgerRow CollectionsGrantItem{"CollectionsGrantItem", "earn"};
inline constexpr LedgerRow CollectionsAdRewardItem{"CollectionsAdRewardItem", "earn"};
inline constexpr LedgerRow CollectionsConsumeItemPack{"ClaimContentBox", "consume"};
inline constexpr LedgerRow CollectionsDuplicatedItemReward{"DuplicatedItemReward", "earn"};
inline constexpr LedgerRow CollectionsEarnCoin{"TradeScrapPoints", "earn"};
inline constexpr LedgerRow CollectionsConsumeScrap{"ClaimCoin", "consume"};
inline constexpr LedgerRow CardPackMovedToInbox{"ConvertedCardPack", "convert"};
inline constexpr LedgerRow CollectionsClaimCard{"ClaimCard", "consume"};
inline constexpr LedgerRow CollectionsTradeWildCards{"TradeWildCards", "earn"};
inline constexpr LedgerRow MasterGachaTileReRoll{"CollectionsTileReroll", "consume"};
inline constexpr LedgerRow CollectionsClaimTile{"ClaimTile", "consume"};
inline constexpr LedgerRow CollectionTradeMasterCoins{"TradeMasterCoins", "earn"};
inline constexpr LedgerRow BoostPrepurchase{"PrebuyBoost", "consume"};
inline constexpr LedgerRow BoostUsage{"UseBoost", "consume"};
inline constexpr LedgerRow BoostRandomUpsell{"BoostRandomUpsell", "consume"};
}

struct ReferenceRow {
    const char* InternalValue;
    const char* QuellonReferenceType = nullptr;  // what analytics calls it

    operator Ref<ReferenceType>() const {
        auto type = Make<ReferenceType>();
        type->InternalValue = InternalValue;
        type->QuellonReferenceType = QuellonReferenceType;
        return type;
    }
};

namespace LexaroReferenceTypes {
inline constexpr ReferenceRow LexaroReference{"Lexaro"};
inline constexpr ReferenceRow CommodityKey{"CommodityKey"};
inline constexpr ReferenceRow MetagameObjectType{"MetagameObjectType"};
inline constexpr ReferenceRow MetagameObject{"MetagameObject"};
inline constexpr ReferenceRow Challenge{"Challenge"};
inline constexpr ReferenceRow DailyRetention{"DailyRetention"};
inline constexpr ReferenceRow DynamicAction{"DynamicAction"};
inline constexpr ReferenceRow LeagueReward{"LeagueReward"};
inline constexpr ReferenceRow BoostType{"BoostType"};
inline constexpr ReferenceRow ConsecutiveBoostUsage{"ConsecutiveBoostUsage"};
inline constexpr ReferenceRow GauntletReference{"lexaro", "gauntlet"};
inline constexpr ReferenceRow DailyPuzzle{"Anagram", "Puzzle"};
inline constexpr ReferenceRow LexaroMasters{"LexaroMasters"};
inline constexpr ReferenceRow AdventuresReference{"Adventure", "lexaro"};
inline constexpr ReferenceRow Showdown{"Showdown", "raradid"};
inline constexpr ReferenceRow ShowdownInboxReward{"ShowdownInboxReward", "inbox"};
inline constexpr ReferenceRow Veruvov{"Veruvov", "raradid"};
inline constexpr ReferenceRow Blitz{"Blitz", "lexaro"};
inline constexpr ReferenceRow PastCollection{"PastCollection", "Collection"};
}

}
