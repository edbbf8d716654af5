/*
 * Builds the short form of a game by copying its plain fields and then picking parcels from its
 * data. A cancelled game loses its winner and resigning player on the way. Parcels get in by type,
 * but a classic parcel can also ask for a place through its own flag and is then shortened.
 */
#include "rules/play/game_summary.h"

#include "metagame/api/records/metagame_state.h"
#include "rules/play/api/records/classic_parcels.h"
#include "rules/play/api/records/ladder_parcels.h"
#include "rules/play/api/records/limit_parcels.h"
#include "rules/play/stats_events.h"

namespace Lexaro {

static bool IncludeInSummary(const DataParcel& parcel) {
    // The address of the record identifies the exact type, so a derived class with a record of its
    // own must be listed separately.
    static const std::unordered_set<const RecordType*> includedTypes = {&GameHeaderDataParcel::record,
        &AdventureDataParcel::record, &BlitzTimerDataParcel::record, &DisabledSquaresDataParcel::record,
        &FinishLineDataParcel::record, &GauntletDataParcel::record, &OverTimeDataParcel::record,
        &SitNGoDataParcel::record, &TargetScoreDataParcel::record, &TimeLimitDataParcel::record,
        &TournamentDataParcel::record, &TurnLimitDataParcel::record, &WinningConditionsDataParcel::record,
        &TurnChallengeDataParcel::record, &MetagameDataParcel::record, &EloDataParcel::record};
    return includedTypes.contains(&parcel.recordType());
}

Ref<GameSummaryDto> Summarize(const GameDetailDto& game) {
    auto summary = Make<GameSummaryDto>();
    CopyFields(game, *summary);
    // This has to follow CopyFields, which would otherwise bring the ids back.
    if (TurnBasedGameEndEvent::IsCancelled(game)) {
        summary->ResigningPlayerId = 0;
        summary->WinningPlayerId = 0;
    }
    for (auto& parcel : game.Data) {
        auto classic = parcel.As<ClassicLexaroDataParcel>();
        if (classic && classic->IncludeInSummaryInternal) {
            summary->SummaryData.push_back(classic->Summarize());
        } else if (IncludeInSummary(*parcel)) {
            // The summary shares this parcel with the game, so a later change to it shows in both.
            summary->SummaryData.push_back(parcel);
        }
    }
    return summary;
}

}
