#include "platform/foundation/api/records/inventory.h"

namespace Kindrel {

static Ref<ReferenceType> Make(
    const char* name, const char* quellonName = nullptr, std::optional<int> legacyValue = {}) {
    auto type = Base::Make<ReferenceType>();
    type->InternalValue = name;
    type->QuellonReferenceType = quellonName;
    type->LegacyValue = legacyValue;
    return type;
}

using Type = const Ref<ReferenceType>;

// Columns: name, its name in analytics, an older number for the same type.
Type ReferenceType::Game = Make("Game", "pvp", 0);
Type ReferenceType::Invite = Make("Invite", nullptr, 1);
Type ReferenceType::Offer = Make("Offer", nullptr, 2);
Type ReferenceType::AchievementSet = Make("AchievementSet", nullptr, 3);
Type ReferenceType::OfferwallConversion = Make("OfferwallConversion", nullptr, 4);
Type ReferenceType::RewardedVideoPlacement = Make("RewardedVideoPlacement");
Type ReferenceType::User = Make("User", nullptr, 5);
Type ReferenceType::PromoLaunch = Make("PromoLaunch", nullptr, 6);
Type ReferenceType::Tournament = Make("Tournament", "tournament", 7);
Type ReferenceType::AchievementV4 = Make("AchievementV4", nullptr, 8);
Type ReferenceType::SinglePlayerLevel = Make("SinglePlayerLevel", nullptr, 9);
Type ReferenceType::Gift = Make("Gift", nullptr, 10);
Type ReferenceType::CommoditySetExchange = Make("CommoditySetExchange", nullptr, 11);
Type ReferenceType::StatSeason = Make("StatSeason", nullptr, 12);
Type ReferenceType::SitAndGo = Make("SitAndGo", "fast_play", 13);
Type ReferenceType::CommunityEvent = Make("CommunityEvent", nullptr, 14);
Type ReferenceType::Tower = Make("Tower", "rms", 15);
Type ReferenceType::RankedPlaySeason = Make("RankedPlaySeason", "ranked_match", 16);
Type ReferenceType::Team = Make("Team", nullptr, 17);
Type ReferenceType::TeamPrizeLeaderboard = Make("TeamPrizeLeaderboard", nullptr, 18);
Type ReferenceType::GiftBox = Make("GiftBox", nullptr, 19);
Type ReferenceType::TournamentSeason = Make("TournamentSeason", nullptr, 20);
Type ReferenceType::RmsSeason = Make("RmsSeason");
Type ReferenceType::RankedPlaySeasonV2 = Make("RankedPlaySeasonV2");
Type ReferenceType::StoreListingName = Make("StoreListingName", "store");
Type ReferenceType::PvPWageringTier = Make("PvPWageringTier", "wager");
Type ReferenceType::PrizeBox = Make("PrizeBox");
Type ReferenceType::BossChallenge = Make("BossChallenge");
Type ReferenceType::TreeClimb = Make("TreeClimb", "tree_climb");
Type ReferenceType::Maze = Make("Maze", "maze");
Type ReferenceType::BuffId = Make("BuffId");
Type ReferenceType::ClubId = Make("ClubId", "clubs");
Type ReferenceType::Scratcher = Make("Scratcher");
Type ReferenceType::Pellion = Make("Pellion");
Type ReferenceType::Progression = Make("Progression");
Type ReferenceType::InboxMessage = Make("InboxMessage");
Type ReferenceType::SocialInviteCampaign = Make("SocialInviteCampaign");
Type ReferenceType::Campaigns = Make("Campaigns");
Type ReferenceType::DailyLoginBonus = Make("DailyLoginBonus");
Type ReferenceType::PurchaseId = Make("PurchaseId", "store");
Type ReferenceType::LevelUp = Make("LevelUp");
Type ReferenceType::RotatingShop = Make("RotatingShop");
Type ReferenceType::GoalClimb = Make("GoalClimb");
Type ReferenceType::TownBuilding = Make("TownBuilding");
Type ReferenceType::Collections = Make("Collections", "collections");
Type ReferenceType::CollectionsAlbum = Make("CollectionsAlbum", "collections_album");
Type ReferenceType::CollectionsSet = Make("CollectionsSet", "collections_set");
Type ReferenceType::Gacha = Make("Gacha");
Type ReferenceType::Arenas = Make("Arenas");
Type ReferenceType::Unknown = Make("Unknown");

}
