// The prizes for a rank in an arena. Client and server use the same function.
#pragma once
#include "modes/api/records/arena.h"
#include "modes/api/records/tournaments.h"
#include "rules/board/api/constants/commodity_keys.h"
#include "rules/play/api/records/game.h"

namespace Lexaro {

// Returns the prizes of the first table entry that includes the rank, or else of the last entry. The entry's
// share of the pot follows, in gems.
inline std::vector<Ref<Prize>> ArenaPrizesOf(const SitAndGoTierDto& tier, int rank, int pot) {
    if (tier.RankPrizes.empty()) return {};
    const auto entry = std::find_if(tier.RankPrizes.begin(), tier.RankPrizes.end() - 1, [&](auto& prize) {
        const bool isAbsolute = prize->RankType == TournamentRankType::Absolute;
        const float lowestRank = isAbsolute
            ? prize->RankThreshold
            : std::nearbyint(float(prize->RankThreshold) / 100 * float(tier.MaxPlayers));
        return rank <= lowestRank;
    });
    auto prizes = (*entry)->Prizes;
    auto& share = *prizes.emplace_back(Make<Prize>());
    share.CommodityKey = CommodityKeys::Gems;
    share.Quantity = int((*entry)->JackpotShare * pot);
    std::erase_if(prizes, [](auto& prize) { return prize->Quantity < 1; });
    return prizes;
}

}
