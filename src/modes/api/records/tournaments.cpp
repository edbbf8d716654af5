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

const RecordType LexaroTournamentEndEvent::record = RecordType::Of<LexaroTournamentEndEvent>("LexaroTournamentEndEvent", nullptr, {
    {1, "Tournament", &LexaroTournamentEndEvent::Tournament},
});

}
