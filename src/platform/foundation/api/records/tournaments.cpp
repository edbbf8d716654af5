#include "platform/foundation/api/records/tournaments.h"

#include "platform/foundation/api/enums/commodities.h"
#include "platform/foundation/api/enums/tournaments.h"
#include "platform/foundation/api/enums/users.h"

namespace Kindrel {

const RecordType ActiveTournamentPlayerDto::record = RecordType::Of<ActiveTournamentPlayerDto>("ActiveTournamentPlayerDto", nullptr, {
    {1, "NumEntries", &ActiveTournamentPlayerDto::NumEntries},
    {2, "HasFreeEntry", &ActiveTournamentPlayerDto::HasFreeEntry},
    {3, "HighScore", &ActiveTournamentPlayerDto::HighScore},
    {4, "CanUseIncentivizedVideo", &ActiveTournamentPlayerDto::CanUseIncentivizedVideo},
    {5, "NumPaidEntries", &ActiveTournamentPlayerDto::NumPaidEntries},
});

const RecordType TournamentCommodity::record = RecordType::Of<TournamentCommodity>("TournamentCommodity", nullptr, {
    {1, "Key", &TournamentCommodity::Key},
    {2, "CategoryKey", &TournamentCommodity::CategoryKey},
    {3, "Quantity", &TournamentCommodity::Quantity},
    {4, "ItemType", &TournamentCommodity::ItemType},
    {6, "IsHidden", &TournamentCommodity::IsHidden},
});

const RecordType TournamentHeaderDto::record = RecordType::Of<TournamentHeaderDto>("TournamentHeaderDto", nullptr, {
    {1, "Id", &TournamentHeaderDto::Id},
    {2, "Name", &TournamentHeaderDto::Name},
    {3, "Description", &TournamentHeaderDto::Description},
    {4, "Start", &TournamentHeaderDto::Start},
    {5, "End", &TournamentHeaderDto::End},
    {6, "LastEntry", &TournamentHeaderDto::LastEntry},
    {7, "Type", &TournamentHeaderDto::Type},
    {8, "EntryCost", &TournamentHeaderDto::EntryCost},
    {9, "Status", &TournamentHeaderDto::Status},
    {10, "IconUrl", &TournamentHeaderDto::IconUrl},
    {11, "Metadata", &TournamentHeaderDto::Metadata},
    {12, "SortOrder", &TournamentHeaderDto::SortOrder},
    {13, "DynamicallySharded", &TournamentHeaderDto::DynamicallySharded},
    {14, "GameModeKey", &TournamentHeaderDto::GameModeKey},
});

const RecordType TournamentRankStandingDto::record = RecordType::Of<TournamentRankStandingDto>("TournamentRankStandingDto", nullptr, {
    {1, "Rewards", &TournamentRankStandingDto::Rewards},
    {2, "RankMethod", &TournamentRankStandingDto::RankMethod},
    {3, "RankThreshold", &TournamentRankStandingDto::RankThreshold},
    {4, "RankScore", &TournamentRankStandingDto::RankScore},
});

const RecordType TournamentDto::record = RecordType::Of<TournamentDto>("TournamentDto", nullptr, {
    {1, "TournamentMetadata", &TournamentDto::TournamentMetadata},
    {2, "LeaderboardId", &TournamentDto::LeaderboardId},
    {3, "Standings", &TournamentDto::Standings},
    {4, "PlayerData", &TournamentDto::PlayerData},
    {5, "BuddiesLeaderboardId", &TournamentDto::BuddiesLeaderboardId},
});

}
