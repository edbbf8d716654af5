#include "platform/foundation/api/records/inventory.h"

namespace Kindrel {

static Ref<ReferenceType> MakeType(
    const char* name, const char* quellonName = nullptr, std::optional<int> legacyValue = {}) {
    auto type = Base::Make<ReferenceType>();
    type->InternalValue = name;
    type->QuellonReferenceType = quellonName;
    type->LegacyValue = legacyValue;
    return type;
}

using Type = const Ref<ReferenceType>;

// Columns: name, its name in analytics, an older number for the same type.
Type ReferenceType::Game = MakeType("Game", "pvp", 0);
Type ReferenceType::Invite = MakeType("Invite", nullptr, 1);
Type ReferenceType::Offer = MakeType("Offer", nullptr, 2);
Type ReferenceType::AchievementSet = MakeType("AchievementSet", nullptr, 3);
Type ReferenceType::OfferwallConversion = MakeType("OfferwallConversion", nullptr, 4);
Type ReferenceType::RewardedVideoPlacement = MakeType("RewardedVideoPlacement");
Type ReferenceType::User = MakeType("User", nullptr, 5);
Type ReferenceType::PromoLaunch = MakeType("PromoLaunch", nullptr, 6);
Type ReferenceType::Tournament = MakeType("Tournament", "tournament", 7);
Type ReferenceType::AchievementV4 = MakeType("AchievementV4", nullptr, 8);
Type ReferenceType::SinglePlayerLevel = MakeType("SinglePlayerLevel", nullptr, 9);
Type ReferenceType::Gift = MakeType("Gift", nullptr, 10);
Type ReferenceType::CommoditySetExchange = MakeType("CommoditySetExchange", nullptr, 11);
Type ReferenceType::StatSeason = MakeType("StatSeason", nullptr, 12);
Type ReferenceType::SitAndGo = MakeType("SitAndGo", "fast_play", 13);
Type ReferenceType::CommunityEvent = MakeType("CommunityEvent", nullptr, 14);
Type ReferenceType::Tower = MakeType("Tower", "rms", 15);
Type ReferenceType::RankedPlaySeason = MakeType("RankedPlaySeason", "ranked_match", 16);
Type ReferenceType::Team = MakeType("Team", nullptr, 17);
Type ReferenceType::TeamPrizeLeaderboard = MakeType("TeamPrizeLeaderboard", nullptr, 18);
Type ReferenceType::GiftBox = MakeType("GiftBox", nullptr, 19);
Type ReferenceType::TournamentSeason = MakeType("TournamentSeason", nullptr, 20);
Type ReferenceType::RmsSeason = MakeType("RmsSeason");
Type ReferenceType::RankedPlaySeasonV2 = MakeType("RankedPlaySeasonV2");
Type ReferenceType::StoreListingName = MakeType("StoreListingName", "store");
Type ReferenceType::PvPWageringTier = MakeType("PvPWageringTier", "wager");
Type ReferenceType::PrizeBox = MakeType("PrizeBox");
Type ReferenceType::BossChallenge = MakeType("BossChallenge");
Type ReferenceType::TreeClimb = MakeType("TreeClimb", "tree_climb");
Type ReferenceType::Maze = MakeType("Maze", "maze");
Type ReferenceType::BuffId = MakeType("BuffId");
Type ReferenceType::ClubId = MakeType("ClubId", "clubs");
Type ReferenceType::Scratcher = MakeType("Scratcher");
Type ReferenceType::Pellion = MakeType("Pellion");
Type ReferenceType::Progression = MakeType("Progression");
Type ReferenceType::InboxMessage = MakeType("InboxMessage");
Type ReferenceType::SocialInviteCampaign = MakeType("SocialInviteCampaign");
Type ReferenceType::Campaigns = MakeType("Campaigns");
Type ReferenceType::DailyLoginBonus = MakeType("DailyLoginBonus");
Type ReferenceType::PurchaseId = MakeType("PurchaseId", "store");
Type ReferenceType::LevelUp = MakeType("LevelUp");
Type ReferenceType::RotatingShop = MakeType("RotatingShop");
Type ReferenceType::GoalClimb = MakeType("GoalClimb");
Type ReferenceType::TownBuilding = MakeType("TownBuilding");
Type ReferenceType::Collections = MakeType("Collections", "collections");
Type ReferenceType::CollectionsAlbum = MakeType("CollectionsAlbum", "collections_album");
Type ReferenceType::CollectionsSet = MakeType("CollectionsSet", "collections_set");
Type ReferenceType::Gacha = MakeType("Gacha");
Type ReferenceType::Arenas = MakeType("Arenas");
Type ReferenceType::Unknown = MakeType("Unknown");

}
