#include "modes/api/records/tournaments.h"

#include "metagame/api/records/dynamic_content.h"
#include "modes/api/enums/tournaments.h"
#include "platform/foundation/api/enums/tournaments.h"
#include "platform/foundation/api/records/tournaments.h"
#include "rules/board/api/enums/game_locale.h"
#include "rules/play/api/records/game.h"

namespace Lexaro {

const RecordType TournamentRankPrize::record = RecordType::Of<TournamentRankPrize>("TournamentRankPrize", nullptr, {
    {1, "Prizes", &TournamentRankPrize::Prizes},
    {2, "RankLevelName", &TournamentRankPrize::RankLevelName},
    {3, "RankType", &TournamentRankPrize::RankType},
    {4, "RankThreshold", &TournamentRankPrize::RankThreshold},
    {5, "JackpotShare", &TournamentRankPrize::JackpotShare},
});

const RecordType PrizeRankStanding::record = RecordType::Of<PrizeRankStanding>("PrizeRankStanding", nullptr, {
    {1, "RankPrize", &PrizeRankStanding::RankPrize},
    {2, "RankScore", &PrizeRankStanding::RankScore},
});

const RecordType GetStandingsResponse::record = RecordType::Of<GetStandingsResponse>("GetStandingsResponse", nullptr, {
    {1, "Standings", &GetStandingsResponse::Standings},
});

const RecordType TournamentHeader::record = RecordType::Of<TournamentHeader>("TournamentHeader", nullptr, {
    {1, "Id", &TournamentHeader::Id},
    {2, "Name", &TournamentHeader::Name},
    {3, "Type", &TournamentHeader::Type},
    {4, "Start", &TournamentHeader::Start},
    {5, "End", &TournamentHeader::End},
    {6, "LastEntry", &TournamentHeader::LastEntry},
    {7, "Status", &TournamentHeader::Status},
    {10, "EntryCommodityKey", &TournamentHeader::EntryCommodityKey},
    {11, "EntryCosts", &TournamentHeader::EntryCosts},
    {12, "RankPrizes", &TournamentHeader::RankPrizes},
    {14, "MetaData", &TournamentHeader::MetaData},
});

const RecordType LexaroTournamentPlayer::record = RecordType::Of<LexaroTournamentPlayer>("LexaroTournamentPlayer", nullptr, {
    {1, "Rank", &LexaroTournamentPlayer::Rank},
    {2, "Scores", &LexaroTournamentPlayer::Scores},
    {3, "CumulativeScore", &LexaroTournamentPlayer::CumulativeScore},
    {4, "HasEntered", &LexaroTournamentPlayer::HasEntered},
});

const RecordType GetTournamentResponse::record = RecordType::Of<GetTournamentResponse>("GetTournamentResponse", nullptr, {
    {1, "TournamentHeader", &GetTournamentResponse::TournamentHeader},
    {2, "EntryFee", &GetTournamentResponse::EntryFee},
    {3, "TournamentPlayer", &GetTournamentResponse::TournamentPlayer},
});

const RecordType LexaroTournamentEndEvent::record = RecordType::Of<LexaroTournamentEndEvent>("LexaroTournamentEndEvent", nullptr, {
    {1, "Tournament", &LexaroTournamentEndEvent::Tournament},
});

const RecordType ListTournamentsRequest::record = RecordType::Of<ListTournamentsRequest>("ListTournamentsRequest", nullptr, {
    {1, "Filters", &ListTournamentsRequest::Filters},
    {2, "Locale", &ListTournamentsRequest::Locale},
});

const RecordType ListTournamentsResponseItem::record = RecordType::Of<ListTournamentsResponseItem>("ListTournamentsResponseItem", nullptr, {
    {1, "TournamentHeaders", &ListTournamentsResponseItem::TournamentHeaders},
    {2, "ReferenceId", &ListTournamentsResponseItem::ReferenceId},
});

const RecordType ListTournamentsResponse::record = RecordType::Of<ListTournamentsResponse>("ListTournamentsResponse", nullptr, {
    {1, "Items", &ListTournamentsResponse::Items},
});

const RecordType TournamentWinResult::record = RecordType::Of<TournamentWinResult>("TournamentWinResult", nullptr, {
    {1, "TournamentHeader", &TournamentWinResult::TournamentHeader},
    {2, "TournamentPlayer", &TournamentWinResult::TournamentPlayer},
    {3, "PrizesWon", &TournamentWinResult::PrizesWon},
});

const RecordType PendingTournamentWinNotificationsResponse::record = RecordType::Of<PendingTournamentWinNotificationsResponse>("PendingTournamentWinNotificationsResponse", nullptr, {
    {1, "TournamentResults", &PendingTournamentWinNotificationsResponse::TournamentResults},
});

const RecordType TournamentEntryFee::record = RecordType::Of<TournamentEntryFee>("TournamentEntryFee", &EntryFee::record, {
    {101, "TournamentType", &TournamentEntryFee::TournamentType},
});

const RecordType PrizeTier::record = RecordType::Of<PrizeTier>("PrizeTier", nullptr, {
    {1, "TierLevel", &PrizeTier::TierLevel},
    {2, "Type", &PrizeTier::Type},
    {3, "Threshold", &PrizeTier::Threshold},
    {4, "Prizes", &PrizeTier::Prizes},
});

const RecordType PrizeTierClaim::record = RecordType::Of<PrizeTierClaim>("PrizeTierClaim", nullptr, {
    {1, "TierLevel", &PrizeTierClaim::TierLevel},
    {2, "ClaimedDate", &PrizeTierClaim::ClaimedDate},
});

}
