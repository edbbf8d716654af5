// Types of ledger entries that neither this client nor its server uses, grouped by their names in analytics.
// The others are in platform/foundation/api/ledger.h. platform/foundation/ledger_entry_types.h explains them.
#pragma once
#include "platform/foundation/api/ledger.h"
#include "spare/records/rules.h"

namespace Kindrel::StandardTransactionSubTypes {
// The rows of this namespace come first because rows further down store their addresses. An inline
// constexpr variable is one object in the whole program, so every file that includes this header
// sees the same address.
inline constexpr LedgerRow EntryCost{"EntryCost", "consume"};
// CampaignNodeRewards and CampaignAutoCompleteRewards both point here, so two types of entries
// lead to one common sub type.
inline constexpr LedgerRow LevelReward{"LevelReward", "earn"};
inline constexpr LedgerRow EndReward{"EndReward", "earn"};
// ArenaMatchReward points here. The other Arena rewards have no such link, so a shared prefix
// doesn't imply one.
inline constexpr LedgerRow PlayReward{"PlayReward", "earn"};
// The two rows that point here, CampaignEntryCostRefund and TownBuildingCancelUpgrade, are gift
// like this one. TreeClimbPayAheadRefund is gift as well but has no link, so following the links
// doesn't find all refunds.
inline constexpr LedgerRow Refund{"Refund", "gift"};
// A row that points here needn't share its group: the two RotatingShop refreshes are consume like
// this row, but ArenaEntryCostRefreshDebit is buy. Read the group from the row itself, not through
// its link.
inline constexpr LedgerRow RetryCost{"RetryCost", "consume"};
}

namespace Kindrel::LedgerEntryTypes {
// buy
inline constexpr LedgerRow PurchaseCredit{"PurchaseCredit", "buy", 1};
// This row has no number, while its neighbours have 1 and 2. The numbers are written by hand and
// not counted from the position, so inserting or moving a row doesn't change those of the others.
inline constexpr LedgerRow StoreFreeItem{"StoreFreeItem", "buy"};
inline constexpr LedgerRow PurchaseDebit{"PurchaseDebit", "buy", 2};
// The numbers jump from 2 to 12 because a single numbering runs through all groups: 3 is
// InGameBonus under earn, 4 is InGameUse under consume, and 5 is IncentivizedInvite under
// incentive. To see whether a number is taken, search all the groups and not just one.
inline constexpr LedgerRow V1Purchase{"V1Purchase", "buy", 12};
inline constexpr LedgerRow V2Purchase{"V2Purchase", "buy", 13};
inline constexpr LedgerRow EnergyRecharge{"EnergyRecharge", "buy", 270};
inline constexpr LedgerRow GiftBoxPurchase{"GiftBoxPurchase", "buy", 280};
inline constexpr LedgerRow ClubCreation{"ClubCreation", "buy"};
inline constexpr LedgerRow ClubImage{"ClubImage", "buy"};
// The debit and the credit are separate rows of the same group, as with PurchaseDebit and
// PurchaseCredit, so the group alone doesn't tell one from the other.
inline constexpr LedgerRow RotatingShopPurchaseDebit{"RotatingShopPurchaseDebit", "buy"};
inline constexpr LedgerRow RotatingShopPurchaseCredit{"RotatingShopPurchaseCredit", "buy"};
// The text can't be derived from the constant's name. Renaming the constant leaves the text as it
// is, and a search for one doesn't find the other.
inline constexpr LedgerRow GoalClimbSwapGoal{"swap_goal", "buy"};
inline constexpr LedgerRow GachaDraw{"GachaDraw", "buy"};
inline constexpr LedgerRow GachaReward{"GachaReward", "buy"};
inline constexpr LedgerRow ArenaEntryCostRefreshCredit{"ArenaEntryCostRefreshCredit", "buy"};
// Only the debit is linked to RetryCost; the credit above has no link. The arguments go by
// position, so the empty braces hold the place of the number to let the pointer come fourth.
inline constexpr LedgerRow ArenaEntryCostRefreshDebit{
    "ArenaEntryCostRefreshDebit", "buy", {}, &StandardTransactionSubTypes::RetryCost};

// earn
inline constexpr LedgerRow InGameBonus{"InGameBonus", "earn", 3};
inline constexpr LedgerRow Achievement{"Achievement", "earn", 23};
inline constexpr LedgerRow EndOfGameIncentive{"EndOfGameIncentive", "earn", 24};
inline constexpr LedgerRow DailyAchievement{"DailyAchievement", "earn", 26};
inline constexpr LedgerRow SeasonalAchievement{"SeasonalAchievement", "earn", 27};
inline constexpr LedgerRow EventAchievement{"EventAchievement", "earn"};
inline constexpr LedgerRow LevelAchievement{"LevelAchievement", "earn", 28};
inline constexpr LedgerRow TutorialFinishBonus{"TutorialFinishBonus", "earn", 30};
inline constexpr LedgerRow OnboardingEndGameReward{"OnboardingEndGameReward", "earn"};
inline constexpr LedgerRow GameOverAward{"GameOverAward", "earn", 32};
inline constexpr LedgerRow IncentivizedVideoWatched{"IncentivizedVideoWatched", "earn", 60};
// The tournament numbers continue across the groups: 80 is TournamentEntry under consume, and 81
// and 82 are prizes here. The premium rows repeat the pattern with 83 for the entry and 84 and 85
// for the prizes. 86, TournamentSeasonPrize, has no name in analytics.
inline constexpr LedgerRow TournamentPrize{"TournamentPrize", "earn", 81};
inline constexpr LedgerRow TournamentBuddiesListPrize{"TournamentBuddiesListPrize", "earn", 82};
inline constexpr LedgerRow PremiumTournamentPrize{"PremiumTournamentPrize", "earn", 84};
inline constexpr LedgerRow PremiumTournamentBuddiesListPrize{"PremiumTournamentBuddiesListPrize", "earn", 85};
inline constexpr LedgerRow SinglePlayerAward{"SinglePlayerAward", "earn", 111};
inline constexpr LedgerRow InitialCappedInventoryRefil{"InitialCappedInventoryRefil", "earn", 120};
inline constexpr LedgerRow RetentionBonus{"RetentionBonus", "earn", 180};
inline constexpr LedgerRow StatCompetitionPrize{"StatCompetitionPrize", "earn", 200};
// 203 to 205, which continue this number, are under consume. RollixMasterShowdownDynamicPrize,
// further down in this group, has no number.
inline constexpr LedgerRow RollixMasterShowdownPrize{"RollixMasterShowdownPrize", "earn", 202};
inline constexpr LedgerRow SitAndGoPrize{"SitAndGoPrize", "earn", 211};
inline constexpr LedgerRow CommunityEventPrize{"CommunityEventPrize", "earn", 213};
inline constexpr LedgerRow CommunityEventPvPPrize{"CommunityEventPvPPrize", "earn", 214};
// Ranked play is spread over three groups: the ante is 220 under consume, these three rows are 221
// to 223, and 224 is among the rows without a name in analytics.
inline constexpr LedgerRow RankedPlayWin{"RankedPlayWin", "earn", 221};
inline constexpr LedgerRow RankedPlayLevelPrize{"RankedPlayLevelPrize", "earn", 222};
inline constexpr LedgerRow RankedPlayTierPrize{"RankedPlayTierPrize", "earn", 223};
inline constexpr LedgerRow GachaMechanic{"GachaMechanic", "earn", 250};
inline constexpr LedgerRow DebugMenu{"DebugMenu", "earn", 260};
// The last numbered row of this group. The rows after it differ by their texts alone, so those
// have to stay distinct.
inline constexpr LedgerRow EndGameReward{"EndGameReward", "earn", 402};
inline constexpr LedgerRow RollixMasterShowdownDynamicPrize{"RollixMasterShowdownDynamicPrize", "earn"};
inline constexpr LedgerRow PrizeBoxReward{"PrizeBoxReward", "earn"};
inline constexpr LedgerRow GantrixCommand{"GantrixCommand", "earn"};
inline constexpr LedgerRow WeeklyChallengeReward{"WeeklyChallengeReward", "earn"};
inline constexpr LedgerRow PushNotificationIncentive{"PushNotificationIncentive", "earn"};
// The four PvPWagering rows have shorter texts than their constants: WagerRejected and WagerWon
// here, and WagerPlaced and WagerAccepted under consume. A search for PvPWagering finds the
// constants but none of the texts.
inline constexpr LedgerRow PvPWageringRefund{"WagerRejected", "earn"};
inline constexpr LedgerRow PvPWageringGameEndPayout{"WagerWon", "earn"};
inline constexpr LedgerRow BossChallengeReward{"BossChallengeReward", "earn"};
inline constexpr LedgerRow LuckyRollixReward{"LuckyRollixReward", "earn"};
// Easily confused with RemoveLegacyScratcher and RedeemScratcher, which are both consume, while
// this row is earn.
inline constexpr LedgerRow RedeemLegacyScratcher{"RedeemLegacyScratcher", "earn"};
inline constexpr LedgerRow TreeClimbFixedReward{"TreeClimbFixedReward", "earn"};
inline constexpr LedgerRow TreeClimbTimedReward{"TreeClimbTimedReward", "earn"};
inline constexpr LedgerRow TreeClimbCompletion{"TreeClimbCompletion", "earn"};
inline constexpr LedgerRow TreeClimbGame{"TreeClimbGame", "earn"};
// The text has LevelUpAward where the constant has LeveledUp. In the next row the two differ as
// well, since the text lacks the word Reward.
inline constexpr LedgerRow ClubLeveledUp{"ClubLevelUpAward", "earn"};
inline constexpr LedgerRow ClubGiftPoolReward{"ClubGiftPool", "earn"};
inline constexpr LedgerRow ProgressionLevelUp{"ProgressionLevelUp", "earn"};
inline constexpr LedgerRow InboxMessageReward{"InboxMessageReward", "earn"};
inline constexpr LedgerRow BatchPrizeBoxGrant{"BatchPrizeBoxGrant", "earn"};
inline constexpr LedgerRow QuestReward{"QuestReward", "earn"};
// This row and the next share the sub type LevelReward but keep texts of their own, so they can be
// counted together through the link or apart by their texts.
inline constexpr LedgerRow CampaignNodeRewards{
    "CampaignNodeRewards", "earn", {}, &StandardTransactionSubTypes::LevelReward};
inline constexpr LedgerRow CampaignAutoCompleteRewards{
    "CampaignAutoCompleteRewards", "earn", {}, &StandardTransactionSubTypes::LevelReward};
inline constexpr LedgerRow DailyLoginBonusClaimDailyReward{"DailyLoginBonusClaimDailyReward", "earn"};
inline constexpr LedgerRow GoalClimbMilestoneReward{"GoalClimbMilestoneReward", "earn"};
// The text ends in Credit and the constant in Reward, although the milestone row above has the
// same name in both. Generating the texts from the constants' names would therefore change some of
// them.
inline constexpr LedgerRow GoalClimbObjectivePointsReward{"GoalClimbObjectivePointsCredit", "earn"};
// Written in lower case with an underscore, like swap_goal. A comparison that respects case needs
// exactly this form.
inline constexpr LedgerRow DailyChestReward{"daily_chest", "earn"};
inline constexpr LedgerRow TownBuildingCollectResource{"TownBuildingCollectResource", "earn"};
inline constexpr LedgerRow CollectionsAlbumCompletionReward{"CollectionsAlbumCompletionReward", "earn"};
inline constexpr LedgerRow CollectionsSetCompletionReward{"CollectionsSetCompletionReward", "earn"};
inline constexpr LedgerRow CollectionsSetDuplicatesReward{"CollectionsSetDuplicatesReward", "earn"};
inline constexpr LedgerRow CollectionsRemoveItem{"CollectionsRemoveItem", "earn"};
inline constexpr LedgerRow ArenaMatchReward{
    "ArenaMatchReward", "earn", {}, &StandardTransactionSubTypes::PlayReward};
inline constexpr LedgerRow ArenaTierReward{"ArenaTierReward", "earn"};
inline constexpr LedgerRow ArenaEngagementReward{"ArenaEngagementReward", "earn"};
inline constexpr LedgerRow ArenaPeriodicReward{"ArenaPeriodicReward", "earn"};

// consume
inline constexpr LedgerRow InGameUse{"InGameUse", "consume", 4};
// Points to the row directly above, which has to stay there, because a name must be declared
// before its address can be taken. The link doesn't replace the number: this row has 16, and
// InGameUse has 4.
inline constexpr LedgerRow V1DebitBonusRolls{"V1DebitBonusRolls", "consume", 16, &InGameUse};
inline constexpr LedgerRow TournamentEntry{"TournamentEntry", "consume", 80};
inline constexpr LedgerRow PremiumTournamentEntry{"PremiumTournamentEntry", "consume", 83};
inline constexpr LedgerRow SinglePlayerLevelEntryFee{"SinglePlayerLevelEntryFee", "consume", 110};
inline constexpr LedgerRow RollixMasterShowdownSpend{"RollixMasterShowdownSpend", "consume", 203};
inline constexpr LedgerRow RollixMasterShowdownInGameUse{"RollixMasterShowdownInGameUse", "consume", 204};
inline constexpr LedgerRow RollixMasterShowdownPayAhead{"RollixMasterShowdownPayAhead", "consume", 205};
// The retry has a lower number than the entry: 209 comes before 210. The prize follows with 211,
// under earn.
inline constexpr LedgerRow SitAndGoTournamentRetry{"SitAndGoTournamentRetry", "consume", 209};
inline constexpr LedgerRow SitAndGoTournamentEntry{"SitAndGoTournamentEntry", "consume", 210};
inline constexpr LedgerRow RankedPlayAnte{"RankedPlayAnte", "consume", 220};
// The next number, 231, is IncentivizedDoOverUsage, which has no name in analytics. Of the two,
// only this row appears in a group.
inline constexpr LedgerRow DoOver{"DoOver", "consume", 230};
inline constexpr LedgerRow CreateTeam{"CreateTeam", "consume", 240};
inline constexpr LedgerRow BonusRoundAccess{"BonusRoundAccess", "consume", 400};
inline constexpr LedgerRow BonusRoundReplay{"BonusRoundReplay", "consume", 401};
inline constexpr LedgerRow ClaimPrizeBox{"ClaimPrizeBox", "consume"};
inline constexpr LedgerRow PvPWageringChallenge{"WagerPlaced", "consume"};
inline constexpr LedgerRow PvPWageringAcceptChallenge{"WagerAccepted", "consume"};
inline constexpr LedgerRow BossChallengeRetry{"BossChallengeRetry", "consume"};
inline constexpr LedgerRow BossChallengeInGameUse{"BossChallengeInGameUse", "consume"};
inline constexpr LedgerRow RemoveLegacyScratcher{"RemoveLegacyScratcher", "consume"};
inline constexpr LedgerRow RedeemScratcher{"RedeemScratcher", "consume"};
inline constexpr LedgerRow TreeClimbPayAhead{"TreeClimbPayAhead", "consume"};
// This row, the two after it and ArenaEntryCost all point to EntryCost. Their texts keep the kinds
// of cost apart, while a count by sub type would put the four together.
inline constexpr LedgerRow CampaignEntryCost{
    "CampaignEntryCost", "consume", {}, &StandardTransactionSubTypes::EntryCost};
inline constexpr LedgerRow CampaignEntryCostImplicit{
    "CampaignEntryCostImplicit", "consume", {}, &StandardTransactionSubTypes::EntryCost};
inline constexpr LedgerRow CampaignAutoCompleteEntryCost{
    "CampaignAutoCompleteEntryCost", "consume", {}, &StandardTransactionSubTypes::EntryCost};
inline constexpr LedgerRow CampaignResetAttemptsCost{"CampaignResetAttemptsCost", "consume"};
// Both refreshes of the rotating shop have the sub type RetryCost. CampaignResetAttemptsCost, just
// above, has none and would be missing from a count of retries made by sub type.
inline constexpr LedgerRow RotatingShopRefresh{
    "RotatingShopRefresh", "consume", {}, &StandardTransactionSubTypes::RetryCost};
inline constexpr LedgerRow RotatingShopIndividualRefresh{
    "RotatingShopIndividualRefresh", "consume", {}, &StandardTransactionSubTypes::RetryCost};
inline constexpr LedgerRow TownBuildingConstruction{"TownBuildingConstruction", "consume"};
inline constexpr LedgerRow TownBuildingUpgrade{"TownBuildingUpgrade", "consume"};
inline constexpr LedgerRow TownBuildingInstantUpgrade{"TownBuildingInstantUpgrade", "consume"};
inline constexpr LedgerRow ArenaEntryCost{
    "ArenaEntryCost", "consume", {}, &StandardTransactionSubTypes::EntryCost};

// gift
inline constexpr LedgerRow CustomerServiceAdmin{"CustomerServiceAdmin", "gift", 7};
inline constexpr LedgerRow GiftDebit{"GiftDebit", "gift", 131};
inline constexpr LedgerRow GiftCredit{"GiftCredit", "gift", 132};
// The rollback stays in the group of the debit that it belongs to. OfferRedemptionRollback is
// different: it has no name in analytics, although OfferRedemption is an incentive.
inline constexpr LedgerRow GiftDebitRollback{"GiftDebitRollback", "gift", 133};
inline constexpr LedgerRow AcceptAid{"AcceptAid", "gift", 160};
inline constexpr LedgerRow RequestAid{"RequestAid", "gift", 161};
inline constexpr LedgerRow GiftingGameReward{"GiftingGameReward", "gift"};
inline constexpr LedgerRow GiftingGameDebit{"GiftingGameDebit", "gift"};
inline constexpr LedgerRow GiftingGameRefund{"GiftingGameRefund", "gift"};
inline constexpr LedgerRow TreeClimbPayAheadRefund{"TreeClimbPayAheadRefund", "gift"};
inline constexpr LedgerRow ClubPerk{"ClubPerk", "gift"};
inline constexpr LedgerRow PellionCreditCommodity{"PellionCreditCommodity", "gift"};
// The receiver's reward is a gift, while SocialInviteSenderReward is an incentive. Neither group
// has both sides of an invitation.
inline constexpr LedgerRow SocialInviteReceiverReward{"SocialInviteReceiverReward", "gift"};
inline constexpr LedgerRow BuffRechargeableRefill{"BuffRechargeableRefill", "gift"};
inline constexpr LedgerRow CampaignEntryCostRefund{
    "CampaignEntryCostRefund", "gift", {}, &StandardTransactionSubTypes::Refund};
// The construction and upgrade rows are consume and have no link. Cancelling is a gift and points
// to Refund, so the link leads from here to other refunds but not to the cost.
inline constexpr LedgerRow TownBuildingCancelUpgrade{
    "TownBuildingCancelUpgrade", "gift", {}, &StandardTransactionSubTypes::Refund};
inline constexpr LedgerRow GachaBonus{"GachaBonus", "gift"};

// incentive
inline constexpr LedgerRow IncentivizedInvite{"IncentivizedInvite", "incentive", 5};
inline constexpr LedgerRow AddressBookInvite{"AddressBookInvite", "incentive", 9};
inline constexpr LedgerRow OfferRedemption{"OfferRedemption", "incentive", 10};
inline constexpr LedgerRow JoinGameIncentive{"JoinGameIncentive", "incentive", 20};
inline constexpr LedgerRow IncentivizedGameStart{"IncentivizedGameStart", "incentive", 25};
inline constexpr LedgerRow TutorialFacebookConnectBonus{"TutorialFacebookConnectBonus", "incentive", 33};
inline constexpr LedgerRow FacebookConnectAward{"FacebookConnectAward", "incentive", 34};
inline constexpr LedgerRow IncentivizePhoneNumber{"IncentivizePhoneNumber", "incentive", 150};
// 201 lies between StatCompetitionPrize with 200 and RollixMasterShowdownPrize with 202, which are
// both earn. Neighbouring numbers don't imply the same group.
inline constexpr LedgerRow Redemption{"Redemption", "incentive", 201};
inline constexpr LedgerRow PhantomGameJoin{"PhantomGameJoin", "incentive", 212};
inline constexpr LedgerRow SocialInviteSenderReward{"SocialInviteSenderReward", "incentive"};

// convert
inline constexpr LedgerRow RosterRefund{"RosterRefund", "convert"};

// without a name in analytics
inline constexpr LedgerRow Unknown{"Unknown", nullptr, 0};
// The rows of this list have a null pointer as their group, not an empty text. Code that reads the
// group has to test for null before it uses it as a string.
inline constexpr LedgerRow HolidayPromotion{"HolidayPromotion", nullptr, 6};
inline constexpr LedgerRow DataMigration{"DataMigration", nullptr, 8};
inline constexpr LedgerRow OfferRedemptionRollback{"OfferRedemptionRollback", nullptr, 11};
inline constexpr LedgerRow V1RedeemFreeBonusRolls{"V1RedeemFreeBonusRolls", nullptr, 14};
inline constexpr LedgerRow V1CreditBonusRolls{"V1CreditBonusRolls", nullptr, 15};
inline constexpr LedgerRow ReferralIncentive{"ReferralIncentive", nullptr, 21};
inline constexpr LedgerRow ReferredUserFinishedGame{"ReferredUserFinishedGame", nullptr, 22};
inline constexpr LedgerRow IncentivizedInviteAppRequest{"IncentivizedInviteAppRequest", nullptr, 31};
inline constexpr LedgerRow OutageCredit{"OutageCredit", nullptr, 40};
inline constexpr LedgerRow PromoLaunchTool{"PromoLaunchTool", nullptr, 50};
inline constexpr LedgerRow TournamentSeasonPrize{"TournamentSeasonPrize", nullptr, 86};
inline constexpr LedgerRow UnlockAchievementWithCoins{"UnlockAchievementWithCoins", nullptr, 90};
inline constexpr LedgerRow IAPCorrection{"IAPCorrection", nullptr, 100};
inline constexpr LedgerRow RollixUltimateRandomSkinAward{"RollixUltimateRandomSkinAward", nullptr, 140};
inline constexpr LedgerRow RollixUltimateNoAdsForPaidUsers{"RollixUltimateNoAdsForPaidUsers", nullptr, 141};
inline constexpr LedgerRow RemoveUnknownScratcher{"RemoveUnknownScratcher", nullptr, 170};
inline constexpr LedgerRow AddKnownScrather{"AddKnownScrather", nullptr, 171};
inline constexpr LedgerRow ClearAndroidScratchers{"ClearAndroidScratchers", nullptr, 172};
inline constexpr LedgerRow CollectibleRewards{"CollectibleRewards", nullptr, 190};
inline constexpr LedgerRow RankedPlayGameOverNoSeason{"RankedPlayGameOverNoSeason", nullptr, 224};
inline constexpr LedgerRow IncentivizedDoOverUsage{"IncentivizedDoOverUsage", nullptr, 231};
inline constexpr LedgerRow TeamPrizeLeaderboardPrize{"TeamPrizeLeaderboardPrize", nullptr, 241};
inline constexpr LedgerRow IncentivizedPlayOnMobile{"IncentivizedPlayOnMobile", nullptr, 251};
// The only row of this list without a number. Unknown, in contrast, has its 0 written out.
inline constexpr LedgerRow RmsSeasonPrize{"RmsSeasonPrize", nullptr};
}

namespace Lexaro::LexaroLedgerEntryTypes {
// No row of this namespace has a number, and the links lead only to rows within it. The rows
// aren't sorted by group as above: the first three are convert, earn and consume. So the second
// argument has to be read for each row.
inline constexpr LedgerRow CurrencyConversion{"CurrencyConversion", "convert"};
inline constexpr LedgerRow ConsoleAddGranted{"ConsoleAddGranted", "earn"};
inline constexpr LedgerRow ConsoleRemoveGranted{"ConsoleRemoveGranted", "consume"};
inline constexpr LedgerRow FtueGrantedCommodity{"FtueGrantedCommodity", "earn"};
inline constexpr LedgerRow MetagameObjectCompletionRewards{"MetagameObjectCompletionRewards", "earn"};
inline constexpr LedgerRow EquipConsumableVanityItem{"EquipConsumableVanityItem", "consume"};
// The text, BoostsSameTurn, shares only the word Boost with the constant. The five boosts that
// follow have the same name in both.
inline constexpr LedgerRow ConsecutiveBoostUsage{"BoostsSameTurn", "consume"};
inline constexpr LedgerRow QuickWordBoost{"QuickWordBoost", "consume"};
inline constexpr LedgerRow WordRadarBoost{"WordRadarBoost", "consume"};
inline constexpr LedgerRow SwapTileBoost{"SwapTileBoost", "consume"};
inline constexpr LedgerRow QuickWordV2Boost{"QuickWordV2Boost", "consume"};
inline constexpr LedgerRow WordSpyBoost{"WordSpyBoost", "consume"};
inline constexpr LedgerRow LexaroTurnRewards{"LexaroTurnRewards", "earn"};
inline constexpr LedgerRow GameScoreThresholdReward{"GameScoreThresholdReward", "earn"};
inline constexpr LedgerRow ChallengeComplete{"ChallengeComplete", "earn"};
inline constexpr LedgerRow ChallengeMilestone{"ChallengeMilestone", "earn"};
inline constexpr LedgerRow ChallengeMilestonePurchase{"ChallengeMilestonePurchase", "earn"};
inline constexpr LedgerRow DailyPointsChest{"DailyPointsChest", "earn"};
// The constant and its text are spelled differently, so a search for the text doesn't lead to the
// places that use the constant.
inline constexpr LedgerRow DailyRentionClaimed{"DailyRetentionClaimed", "earn"};
// LexaroReferenceTypes also has a DynamicAction and a LeagueReward, with the same texts but of
// type ReferenceRow. Code that opens both namespaces with using directives has to qualify these
// names, as they would be ambiguous.
inline constexpr LedgerRow DynamicAction{"DynamicAction", "earn"};
inline constexpr LedgerRow LeagueReward{"LeagueReward", "earn"};
inline constexpr LedgerRow LevelUpRewardedAdRewards{"LevelUpRewardedAdRewards", "earn"};
inline constexpr LedgerRow PrizeboxRewardedAdRewards{"PrizeboxRewardedAdRewards", "earn"};
inline constexpr LedgerRow EntryRefund{"EntryRefund", "earn"};
// Has to stay above the rows that take its address: DailyPuzzleReward, LexaroMastersReward,
// ShowdownRoundReward and ShowdownJackpotReward. GauntletReward, LeagueReward and AdventureReward
// have no link, so following the links doesn't collect all the rewards.
inline constexpr LedgerRow Reward{"Reward", "earn"};
inline constexpr LedgerRow UnclaimedPrizeBoxes{"UnclaimedPrizeBoxes", "convert"};
inline constexpr LedgerRow DailyPuzzleReward{"DailyPuzzleReward", "earn", {}, &Reward};
inline constexpr LedgerRow GauntletReward{"GauntletReward", "earn"};
// The text doesn't mention TreeClimb. In the same way, ExtendRound and GameLost below don't
// mention Adventures, so these texts alone don't show which constant they belong to.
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
// The link crosses groups: this row is a gift, but ShowdownEventEntry is consume. A sum by linked
// row would mix granted entries with used ones unless it also looks at the group.
inline constexpr LedgerRow ShowdownGrantEventFreeEntries{
    "ShowdownGrantEventFreeEntries", "gift", {}, &ShowdownEventEntry};
// The word Refund doesn't determine the group. This row and ShowdownBuybackEntryRefund are
// consume, EntryRefund is earn, and CampaignEntryCostRefund is a gift.
inline constexpr LedgerRow ShowdownPaidEntryRefund{"ShowdownPaidEntryRefund", "consume"};
// Linked to SkipLevel, while ShowdownEntryFee is linked to EntryFee, so a count of entry fees made
// through the links leaves buybacks out. The text also lacks the word Entry.
inline constexpr LedgerRow ShowdownBuybackEntry{"ShowdownBuyback", "consume", {}, &SkipLevel};
inline constexpr LedgerRow ShowdownBuybackEntryRefund{"ShowdownBuybackRefund", "consume"};
inline constexpr LedgerRow ShowdownRoundReward{"ShowdownRoundReward", "earn", {}, &Reward};
inline constexpr LedgerRow ShowdownJackpotReward{"ShowdownJackpotReward", "earn", {}, &Reward};
// The reward itself is earn and points to Reward. Its improvement is consume and has no link, so
// the two don't meet in either kind of count.
inline constexpr LedgerRow ShowdownRoundRewardImprovement{"ShowdownRoundRewardImprovement", "consume"};
inline constexpr LedgerRow CollectionsGrantItem{"CollectionsGrantItem", "earn"};
inline constexpr LedgerRow CollectionsAdRewardItem{"CollectionsAdRewardItem", "earn"};
// The prefix Collections is missing from this text, as it is from DuplicatedItemReward, ClaimCard,
// TradeWildCards and ClaimTile below. Filtering the texts by that prefix would miss these rows.
inline constexpr LedgerRow CollectionsConsumeItemPack{"ClaimContentBox", "consume"};
inline constexpr LedgerRow CollectionsDuplicatedItemReward{"DuplicatedItemReward", "earn"};
// The constant names the coin, but the text names the scrap. The next row is the other way round:
// it consumes scrap, and its text is ClaimCoin. Choose between the two by constant and group, not
// by the word in the text.
inline constexpr LedgerRow CollectionsEarnCoin{"TradeScrapPoints", "earn"};
inline constexpr LedgerRow CollectionsConsumeScrap{"ClaimCoin", "consume"};
inline constexpr LedgerRow CardPackMovedToInbox{"ConvertedCardPack", "convert"};
inline constexpr LedgerRow CollectionsClaimCard{"ClaimCard", "consume"};
inline constexpr LedgerRow CollectionsTradeWildCards{"TradeWildCards", "earn"};
// Here the text has the prefix Collections and the constant doesn't, which is the reverse of the
// rows around it.
inline constexpr LedgerRow MasterGachaTileReRoll{"CollectionsTileReroll", "consume"};
inline constexpr LedgerRow CollectionsClaimTile{"ClaimTile", "consume"};
inline constexpr LedgerRow CollectionTradeMasterCoins{"TradeMasterCoins", "earn"};
}

namespace Lexaro::LexaroReferenceTypes {
// A reference row has one text or two. Those that need only the first leave the second out, as
// this one does.
inline constexpr ReferenceRow LexaroReference{"Lexaro"};
inline constexpr ReferenceRow CommodityKey{"CommodityKey"};
inline constexpr ReferenceRow MetagameObjectType{"MetagameObjectType"};
inline constexpr ReferenceRow MetagameObject{"MetagameObject"};
inline constexpr ReferenceRow Challenge{"Challenge"};
inline constexpr ReferenceRow DailyRetention{"DailyRetention"};
inline constexpr ReferenceRow DynamicAction{"DynamicAction"};
inline constexpr ReferenceRow LeagueReward{"LeagueReward"};
inline constexpr ReferenceRow BoostType{"BoostType"};
// Neither text is the constant's name: a search by the first text has to look for Anagram, not for
// DailyPuzzle.
inline constexpr ReferenceRow DailyPuzzle{"Anagram", "Puzzle"};
inline constexpr ReferenceRow LexaroMasters{"LexaroMasters"};
// The second text is in lower case here but capitalized in DailyPuzzle and PastCollection, so its
// form can't be derived from a common rule.
inline constexpr ReferenceRow ShowdownInboxReward{"ShowdownInboxReward", "inbox"};
inline constexpr ReferenceRow Veruvov{"Veruvov", "raradid"};
inline constexpr ReferenceRow PastCollection{"PastCollection", "Collection"};
}
