// What a place in an arena brings. Client and server count alike.
#pragma once
#include "modes/api/records/arena.h"
#include "modes/api/records/tournaments.h"
#include "rules/play/api/records/game.h"

namespace Lexaro {

// Those of the first line of the table that reaches so far, or else of the last; then its share of the pot, in gems.
inline std::vector<Ref<Prize>> ArenaPrizesOf(const SitAndGoTierDto& tier, int rank, int pot) {
    if (tier.RankPrizes.empty()) return {};
    const auto line = std::find_if(tier.RankPrizes.begin(), tier.RankPrizes.end() - 1, [&](auto& prize) {
        const bool isAbsolute = prize->RankType == TournamentRankType::Absolute;
        return rank <= (isAbsolute
                               ? prize->RankThreshold
                               : std::nearbyint(float(prize->RankThreshold) / 100 * float(tier.MaxPlayers)));
    });
    auto prizes = (*line)->Prizes;
    auto& share = *prizes.emplace_back(Make<Prize>());
    share.CommodityKey = "Gems";
    share.Quantity = int((*line)->JackpotShare * pot);
    std::erase_if(prizes, [](auto& prize) { return prize->Quantity < 1; });
    return prizes;
}

}
