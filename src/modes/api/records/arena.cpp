#include "modes/api/records/arena.h"

#include "modes/api/enums/leagues.h"
#include "modes/api/records/tournaments.h"
#include "platform/foundation/api/enums/sit_and_go.h"
#include "platform/foundation/api/records/inventory.h"
#include "platform/foundation/api/records/sit_and_go.h"
#include "rules/play/api/enums/game.h"
#include "rules/play/api/records/game.h"
#include "rules/play/api/records/limit_parcels.h"
#include "rules/triggers/api/records/rules.h"

namespace Lexaro {

const RecordType LeaderboardEntry::record = RecordType::Of<LeaderboardEntry>("LeaderboardEntry", nullptr, {
    {1, "UserId", &LeaderboardEntry::UserId},
    {2, "Player", &LeaderboardEntry::Player},
    {3, "Rank", &LeaderboardEntry::Rank},
    {4, "Score", &LeaderboardEntry::Score},
});

const RecordType ArenaLostPlacementDomainEvent::record = RecordType::Of<ArenaLostPlacementDomainEvent>("ArenaLostPlacementDomainEvent", nullptr, {
    {1, "TierId", &ArenaLostPlacementDomainEvent::TierId},
});

const RecordType LexaroSitAndGoEndEvent::record = RecordType::Of<LexaroSitAndGoEndEvent>("LexaroSitAndGoEndEvent", nullptr, {
    {1, "UserId", &LexaroSitAndGoEndEvent::UserId},
    {2, "GameType", &LexaroSitAndGoEndEvent::GameType},
    {3, "RoomId", &LexaroSitAndGoEndEvent::RoomId},
});

const RecordType SitAndGoEntryDto::record = RecordType::Of<SitAndGoEntryDto>("SitAndGoEntryDto", nullptr, {
    {1, "RoomId", &SitAndGoEntryDto::RoomId},
    {2, "EntryDate", &SitAndGoEntryDto::EntryDate},
    {3, "Status", &SitAndGoEntryDto::Status},
    {4, "Rank", &SitAndGoEntryDto::Rank},
    {5, "NumEntries", &SitAndGoEntryDto::NumEntries},
    {6, "Score", &SitAndGoEntryDto::Score},
    {7, "RewardsWon", &SitAndGoEntryDto::RewardsWon},
    {8, "RewardInboxId", &SitAndGoEntryDto::RewardInboxId},
    {9, "CompletionDate", &SitAndGoEntryDto::CompletionDate},
    {10, "NumPlayerEntries", &SitAndGoEntryDto::NumPlayerEntries},
    {11, "GameId", &SitAndGoEntryDto::GameId},
    {12, "Expiration", &SitAndGoEntryDto::Expiration},
    {13, "RetryCost", &SitAndGoEntryDto::RetryCost},
    {14, "JackpotAmount", &SitAndGoEntryDto::JackpotAmount},
    {15, "LastRewardLevel", &SitAndGoEntryDto::LastRewardLevel},
    {16, "OverrideRetryCost", &SitAndGoEntryDto::OverrideRetryCost},
});

const RecordType SitAndGoTierDto::record = RecordType::Of<SitAndGoTierDto>("SitAndGoTierDto", nullptr, {
    {1, "TierId", &SitAndGoTierDto::TierId},
    {2, "TierName", &SitAndGoTierDto::TierName},
    {3, "TierDescription", &SitAndGoTierDto::TierDescription},
    {4, "EntryCommodityKey", &SitAndGoTierDto::EntryCommodityKey},
    {5, "EntryCommodityQuantity", &SitAndGoTierDto::EntryCommodityQuantity},
    {6, "MaxPlayers", &SitAndGoTierDto::MaxPlayers},
    {7, "MaxDurationMinutes", &SitAndGoTierDto::MaxDurationMinutes},
    {8, "RankPrizes", &SitAndGoTierDto::RankPrizes},
    {9, "GameType", &SitAndGoTierDto::GameType},
    {10, "RoundTimeMilliseconds", &SitAndGoTierDto::RoundTimeMilliseconds},
    {11, "RoundTurns", &SitAndGoTierDto::RoundTurns},
    {12, "LocalizedTierName", &SitAndGoTierDto::LocalizedTierName},
    {13, "BoostStorefrontOverride", &SitAndGoTierDto::BoostStorefrontOverride},
    {14, "OvertimeStorefrontOverride", &SitAndGoTierDto::OvertimeStorefrontOverride},
    {15, "Weight", &SitAndGoTierDto::Weight},
    {16, "TotalWinners", &SitAndGoTierDto::TotalWinners},
    {17, "StartDate", &SitAndGoTierDto::StartDate},
    {18, "EndDate", &SitAndGoTierDto::EndDate},
    {19, "MinJackpot", &SitAndGoTierDto::MinJackpot},
    {20, "HouseTake", &SitAndGoTierDto::HouseTake},
    {21, "Entry", &SitAndGoTierDto::Entry},
    {22, "EligibilityRules", &SitAndGoTierDto::EligibilityRules},
    {23, "StyleId", &SitAndGoTierDto::StyleId},
    {24, "UpdateRule", &SitAndGoTierDto::UpdateRule},
    {25, "FlavorCopy", &SitAndGoTierDto::FlavorCopy},
    {26, "RewardThresholds", &SitAndGoTierDto::RewardThresholds},
    {27, "OverrideEntryCommodityKey", &SitAndGoTierDto::OverrideEntryCommodityKey},
    {28, "OverrideEntryCommodityQuantity", &SitAndGoTierDto::OverrideEntryCommodityQuantity},
    {29, "VureDuvidFixedEventId", &SitAndGoTierDto::VureDuvidFixedEventId},
});

const RecordType SitAndGoPlayerEntryDto::record = RecordType::Of<SitAndGoPlayerEntryDto>("SitAndGoPlayerEntryDto", nullptr, {
    {1, "UserId", &SitAndGoPlayerEntryDto::UserId},
    {2, "RoomId", &SitAndGoPlayerEntryDto::RoomId},
    {3, "Tier", &SitAndGoPlayerEntryDto::Tier},
    {4, "EntryDate", &SitAndGoPlayerEntryDto::EntryDate},
    {5, "Status", &SitAndGoPlayerEntryDto::Status},
    {6, "Rank", &SitAndGoPlayerEntryDto::Rank},
    {7, "NumEntries", &SitAndGoPlayerEntryDto::NumEntries},
    {8, "Score", &SitAndGoPlayerEntryDto::Score},
    {9, "RewardsWon", &SitAndGoPlayerEntryDto::RewardsWon},
    {10, "RewardInboxId", &SitAndGoPlayerEntryDto::RewardInboxId},
    {11, "CompletionDate", &SitAndGoPlayerEntryDto::CompletionDate},
    {12, "NumPlayerEntries", &SitAndGoPlayerEntryDto::NumPlayerEntries},
    {13, "GameId", &SitAndGoPlayerEntryDto::GameId},
    {14, "Expiration", &SitAndGoPlayerEntryDto::Expiration},
    {15, "RetryCost", &SitAndGoPlayerEntryDto::RetryCost},
    {16, "JackpotAmount", &SitAndGoPlayerEntryDto::JackpotAmount},
});

const RecordType SitAndGoEntriesResponse::record = RecordType::Of<SitAndGoEntriesResponse>("SitAndGoEntriesResponse", nullptr, {
    {1, "Entries", &SitAndGoEntriesResponse::Entries},
});

const RecordType SitAndGoTiersResponse::record = RecordType::Of<SitAndGoTiersResponse>("SitAndGoTiersResponse", nullptr, {
    {1, "Tiers", &SitAndGoTiersResponse::Tiers},
});

const RecordType TierWithLeaderboardResponse::record = RecordType::Of<TierWithLeaderboardResponse>("TierWithLeaderboardResponse", nullptr, {
    {1, "Tier", &TierWithLeaderboardResponse::Tier},
    {2, "Entries", &TierWithLeaderboardResponse::Entries},
    {3, "Standings", &TierWithLeaderboardResponse::Standings},
    {4, "JackpotAmount", &TierWithLeaderboardResponse::JackpotAmount},
});

const RecordType JackpotAmountIncreasedDomainEvent::record = RecordType::Of<JackpotAmountIncreasedDomainEvent>("JackpotAmountIncreasedDomainEvent", nullptr, {
    {1, "UserId", &JackpotAmountIncreasedDomainEvent::UserId},
    {2, "JackpotAmount", &JackpotAmountIncreasedDomainEvent::JackpotAmount},
    {3, "MinJackpot", &JackpotAmountIncreasedDomainEvent::MinJackpot},
    {4, "TierId", &JackpotAmountIncreasedDomainEvent::TierId},
    {5, "RoomId", &JackpotAmountIncreasedDomainEvent::RoomId},
});

const RecordType SocialLeaderBoardItem::record = RecordType::Of<SocialLeaderBoardItem>("SocialLeaderBoardItem", nullptr, {
    {1, "User", &SocialLeaderBoardItem::User},
    {2, "Score", &SocialLeaderBoardItem::Score},
});

const RecordType SocialLeaderBoard::record = RecordType::Of<SocialLeaderBoard>("SocialLeaderBoard", nullptr, {
    {1, "Title", &SocialLeaderBoard::Title},
    {2, "Kpi", &SocialLeaderBoard::Kpi},
    {3, "KpiDescription", &SocialLeaderBoard::KpiDescription},
    {4, "DeepLink", &SocialLeaderBoard::DeepLink},
    {5, "Items", &SocialLeaderBoard::Items, SkipAbsent},
    {6, "ShareIconAssetBundle", &SocialLeaderBoard::ShareIconAssetBundle},
    {7, "ActionText", &SocialLeaderBoard::ActionText},
});

const RecordType SocialLeaderboardResponse::record = RecordType::Of<SocialLeaderboardResponse>("SocialLeaderboardResponse", nullptr, {
    {1, "Main", &SocialLeaderboardResponse::Main},
    {2, "LiveOps", &SocialLeaderboardResponse::LiveOps},
    {3, "Start", &SocialLeaderboardResponse::Start},
    {4, "End", &SocialLeaderboardResponse::End},
    {5, "LastRefresh", &SocialLeaderboardResponse::LastRefresh},
});

}
