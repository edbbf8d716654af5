// Names that all games of the platform share: names of players' counters (see player_counters.h), features,
// buffs, clubs and entries of the inbox. A game has names of its own for what only this game counts.
#pragma once
#include "base/strings.h"

namespace Kindrel {
using namespace Base;

namespace StandardStats {

// These names carry no group in front, unlike those in GiftingGame, so a game's own counter must
// not reuse a plain word such as "Wins" for something else.
inline constexpr const char* General[] = {
    "Ties",
    "Wins",
    "Losses",
    "Resigns",
    "Disconnects",
    "GamesPlayed",
    "GamesCompleted",
    "HighScore",
    "LowScore",
    "TotalScore",
    "AverageScore",
    "TotalStarsEarned",
    "RoundHighScore",
    "RoundLowScore",
    "RoundsPlayed",
    "RoundTotalScore",
    "CommunityEventQualifications",
    "SeasonCommunityEventCurrency",
};
// "WinFastPlay" and "FastPlaysCompleted" are whole names here and also the beginnings of the names
// for single tiers below. Code that searches by beginning finds both kinds.
inline constexpr const char* Tournaments[] = {
    "WinnerCircleTournament",
    "WinnerCirclePremiumTournament",
    "HonorableMentionTournament",
    "HonorableMentionPremiumTournament",
    "WinTournament",
    "WinPremiumTournament",
    "WinFastPlay",
    "FastPlaysCompleted",
    "TournamentsCompleted",
    "BestFastPlayRank",
    "VanityFrameWinFastPlay",
    "VanityFrameWinTournament",
    "RankedPlayLegendary",
    "RankedPlayHighestLevel",
    "RankedPlayReachedMaster",
    "LifetimeTournamentSeasonEventCurrency",
};
// All of these share a beginning, so Behind with "LifetimeRankedPlaySeason" returns "Score" for
// the last one.
inline constexpr const char* RankedPlay[] = {
    "LifetimeRankedPlaySeasonEventCurrency",
    "LifetimeRankedPlaySeasonGamesPlayed",
    "LifetimeRankedPlaySeasonScore",
};
// The first entry must stay first, because MaxDefeatedMasterTier builds its names from it by
// index. New names can go anywhere after it.
inline constexpr const char* MasterShowdown[] = {
    "RmsMaxDefeatedMasterTier",
    "RmsGamesPlayed",
    "RmsGamesWon",
    "RmsTotalScore",
    "RmsAverageGames",
    "RmsAverageTotal",
    "RmsAverageScore",
    "LifetimeRmsSeasonEventCurrency",
};
// The group and its dot are already part of each entry, so nothing has to be put in front of it.
inline constexpr const char* GiftingGame[] = {"GiftingGame.GiftsSent", "GiftingGame.GiftsReceived"};
// The dot sets this name apart from those in the next list that begin with "PvPWagering" directly,
// such as "PvPWageringTotalScore".
inline constexpr const char* PvPWagering[] = {"PvPWagering.NumberOfGamesCompleted"};
// Some names come in families. BonusRollUsedWeek and TurnsPerWeek form a pair for each of five
// endings, counting the one without an ending. Seven of the dice results also have a name with
// "Pct", but "Chances" has none, so such a name can't be derived from just any entry.
inline constexpr const char* Rollix[] = {
    "HighestScore",
    "LowestScore",
    "NumberOfGamesPlayed",
    "NumberOfGamesCompleted",
    "Rank",
    "ResetGames",
    "TotalGames",
    "WinRatio",
    "LastTenGames",
    "BonusRollUsedWeek",
    "TurnsPerWeek",
    "BonusRollUsedWeekTournament",
    "TurnsPerWeekTournament",
    "BonusRollUsedWeekPvp",
    "TurnsPerWeekPvp",
    "BonusRollUsedWeekRms",
    "TurnsPerWeekRms",
    "BonusRollUsedWeekFastPlay",
    "TurnsPerWeekFastPlay",
    "GamesCompletedPerWeekPvp",
    "GamesForfeitedPerWeekPvp",
    "GamesAcceptedPerWeekPvp",
    "GamesDeclinedPerWeekPvp",
    "UpperBonuses",
    "ThreeOfAKinds",
    "FourOfAKinds",
    "FullHouses",
    "SmallStraights",
    "LargeStraights",
    "Quintaros",
    "Chances",
    "UpperBonusesPct",
    "ThreeOfAKindsPct",
    "FourOfAKindsPct",
    "FullHousesPct",
    "SmallStraightsPct",
    "LargeStraightsPct",
    "QuintarosPct",
    "MultiFiveOfAKindGames",
    "OverallAverageTotal",
    "OverallAverageGames",
    "OverallAverageScore",
    "RecurringChallengeHighestScore",
    "RecurringChallengeCompletions",
    "PvPWageringTotalScore",
    "PvPWageringTotalGames",
    "PvPWageringAverageScore",
    "PvPWageringGamesWon",
    "PvPWageringBonusRollsWon",
    "DailyTeamGoalsCompleted",
    "DailyTeamGoalChallengesCompleted",
    "DailyTeamGoalContributorChallengesCompleted",
    "ActiveRivalCount",
    "TournamentsXCurrentLeagueId",
};

// These functions return the names of counters that exist for each commodity, tier or level.
inline Text CategoryOwned(const Text& category) {
    // The category comes first, as in "DiceCategoryOwned" for "Dice". Behind can't extract it,
    // since it only removes a beginning.
    return category + "CategoryOwned";
}
inline Text EventCurrencyOwned(const Text& commodity) {
    // The commodity stands in the middle: "Gems" gives "EventCurrency-GemsOwned". Behind with
    // "EventCurrency-" would return "GemsOwned", with the ending still attached.
    return Concat("EventCurrency-", commodity, "Owned");
}
inline Text TournamentPrizesWonOf(const Text& commodity) {
    return "TournamentPrize." + commodity;
}
inline Text FastPlayPrizesWonOf(const Text& commodity) {
    // The group differs from the one for tournaments, so the same commodity has a separate counter
    // for each source.
    return "FastPlayPrize." + commodity;
}
inline Text RankedPlayTier(int index) {
    // The index is used as it is, without an offset, and no dot precedes it: 3 gives
    // "RankedPlayTier3".
    return Concat("RankedPlayTier", index);
}
inline Text WinFastPlayTier(const Text& tier) {
    // Spaces are removed, so "High Roller" gives "WinFastPlayHighRoller". The tier's original name
    // can't be recovered from the counter; compare it with the spaces removed.
    return "WinFastPlay" + Replace(tier, " ", "");
}
inline Text FastPlaysCompletedTier(const Text& tier) {
    // Spaces are removed in the same way as for wins, so both counters of a tier end alike.
    return "FastPlaysCompleted" + Replace(tier, " ", "");
}
inline Text MaxDefeatedMasterTier(int tier) {
    // The tier follows the first name of the list directly: 3 gives "RmsMaxDefeatedMasterTier3".
    return Concat(MasterShowdown[0], tier);
}
inline Text TimesCommodityReceived(const Text& commodity) {
    return "PrizeBox.TimesCommodityReceived." + commodity;
}
inline Text TimesClaimed(const Text& prizeBoxType) {
    return "PrizeBox.TimedClaimed." + prizeBoxType;
}
inline Text PvPWageringWinStreak(const Text& tier) {
    // Spaces in the tier are kept here, unlike in the FastPlay names: "High Roller" gives
    // "PvPWageringWinStreak.High Roller".
    return "PvPWageringWinStreak." + tier;
}
inline Text BiggestWinnerLevel(int level) {
    return Concat("BiggestWinnerLevel", level);
}
inline Text RivalsAboveLevel(int level) {
    // A dot precedes the level, unlike in BiggestWinnerLevel: 20 gives "RivalsAboveLevel.20".
    return Concat("RivalsAboveLevel.", level);
}

// Returns the part of such a name that follows the name of its group: "7" for "BiggestWinnerLevel7". Returns
// null if the name belongs to another group.
inline Text Behind(std::string_view group, const Text& name) {
    // The group has to include its dot if it has one: "RivalsAboveLevel." returns "20" for the
    // level 20, but without the dot the result is ".20". Only the beginning is compared, so a
    // short group such as "RankedPlay" also accepts names of longer groups. Checking it first
    // keeps substr from starting past the end, which would throw.
    return name.View().starts_with(group) ? Text(name.View().substr(group.size())) : nullptr;
}

}

namespace CommonConstants {
// The zones are names from the tz database, so they follow daylight saving time. Despite their
// short names, Est and Pst aren't fixed offsets.
inline constexpr const char *LocalSignatureHeaderKey = "X-Kindrel-LocalSignature",
                            *EnableStackTraceHeaderKey = "X-Kindrel-EnableStackTrace",
                            *Est = "America/New_York", *Pst = "America/Los_Angeles";  // time zones
}
namespace CommonFeatures {
inline constexpr const char* Features[] = {
    "TestingFeature",
    "GameCenter",
    "MatchOfTheDay",
    "AlwaysShowDisplayName",
    "RewardInbox",
    "FacebookConnectIncentive",
    "Presence",
    "DailyAchievementUpdate",
    "PushNotificationIncentive",
    "Clubs",
    "PusherAchievements",
    "Talvion",
    "Offline",
};
}

namespace BuffCategories {
// Each name needs its own star, because in C++ the star belongs to the single variable and not to
// the whole declaration.
inline constexpr const char *Generic = "Generic", *CommodityDonation = "CommodityDonation",
                            *PiggyBankPremium = "PiggyBankPremium";
}
namespace BuffMetadataKeys {
inline constexpr const char *CommodityCategory = "CommodityCategory", *Amount = "Amount";
}
namespace ClubSpecialPerks {
// Several constants differ from the text they hold: DonationIncreaseTeamBonus is
// "DonationAmountIncreaseTeamBonus". Compare received data with the values, not with the
// constants' names.
inline constexpr const char *CapacityBoost = "ClubCapacityBoost",
                            *StorePurchaseTeamBonus = "StorePurchaseTeamBonus",
                            *DonationIncreaseTeamBonus = "DonationAmountIncreaseTeamBonus",
                            *DonationRequestedIncreaseTeamBonus = "DonationRequestAmountIncreaseTeamBonus",
                            *ClubDiamondRewards = "ClubDiamondRewards";
}
namespace ClubsMetaData {
// These keys are written with underscores, while those of the inbox below use capitals inside the
// word. A club's "club_id" therefore can't be looked up in the inbox style.
inline constexpr const char *ClubId = "club_id", *ClubName = "club_name", *ClubImage = "club_image",
                            *RequestStatus = "request_status", *ClubLevel = "club_level";
}
namespace InboxMetadataKeys {
inline constexpr const char *GameId = "gameId", *Rank = "rank", *RoomId = "roomId", *TierId = "tierId",
                            *TierName = "tierName", *TournamentId = "tournamentId",
                            *DailyTeamGoalIdentifier = "dailyTeamGoalIdentifier",
                            *TalvionRequestId = "talvionRequestId";
}

// The places where banners of the event calendar are shown.
inline constexpr const char* EventCategories[] = {
    "EventLobby", "Tournament", "MainLobby", "ArenaPromotions", "MainLobbyLockedEventLobby", "ZUD"};
// The reasons for which players get entries in the reward inbox.
inline constexpr const char* RewardInboxItemTypes[] = {
    "Unknown",
    "RegularTournament",
    "PremiumTournament",
    "StatCompetition",
    "CustomerService",
    "SpecialEvent",
    "SitAndGo",
    "CommunityEvent",
    "RankedPlay",
    "DoOver",
    "TeamPrizeLeaderboard",
    "TournamentSeason",
    "EndGameReward",
    "Offerwall",
    "RmsSeason",
    "PvPWageringGameEndPayout",
    "PvPWageringRefund",
    "ClubLeveledUp",
    "StorePurchaseTeamBonus",
    "ClubTierCompleted",
    "JoinRequestStatusChanged",
    "UserRemovedFromClub",
    "EndGameRewardV2",
    "DtgChallengeCompleted",
    "DtgCompleted",
    "DtgContributorKickback",
    "PellionCreditCommodity",
    "WelcomePack",
    "MatchOfTheDayIncentive",
    "FacebookConnectIncentive",
    "PhantomGameIncentive",
    "SocialInviteSenderReward",
    "SocialInviteReceiverReward",
    "DailyChestReward",
    "GoalClimbMilestoneReward",
    "GoalClimbGoalObjectivePointsReward",
    "IapPurchase",
};

}
