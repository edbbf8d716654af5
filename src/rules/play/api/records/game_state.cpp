#include "rules/play/api/records/game_state.h"

#include "rules/board/api/enums/board.h"
#include "rules/board/api/enums/game_locale.h"
#include "rules/board/api/records/board.h"
#include "rules/play/api/records/boost_parcels.h"
#include "rules/play/api/records/game.h"

namespace Lexaro {

const RecordType BoardRandomPremiumSquare::record = RecordType::Of<BoardRandomPremiumSquare>("BoardRandomPremiumSquare", nullptr, {
    {1, "Type", &BoardRandomPremiumSquare::Type},
    {2, "IsSpinning", &BoardRandomPremiumSquare::IsSpinning},
});

const RecordType GoldenTile::record = RecordType::Of<GoldenTile>("GoldenTile", nullptr, {
    {1, "SourceBoardIndex", &GoldenTile::SourceBoardIndex},
    {2, "Letter", &GoldenTile::Letter},
    {3, "Score", &GoldenTile::Score},
});

const RecordType OverTimeLimitCurrentState::record = RecordType::Of<OverTimeLimitCurrentState>("OverTimeLimitCurrentState", nullptr, {
    {1, "TimeLimitSecondsLeft", &OverTimeLimitCurrentState::TimeLimitSecondsLeft},
    {3, "PenaltyScore", &OverTimeLimitCurrentState::PenaltyScore},
});

const RecordType PlayerGeneratedPremiumSquares::record = RecordType::Of<PlayerGeneratedPremiumSquares>("PlayerGeneratedPremiumSquares", nullptr, {
    {1, "SourceSquareGenerated", &PlayerGeneratedPremiumSquares::SourceSquareGenerated},
});

const RecordType CalculatedRackLeaves::record = RecordType::Of<CalculatedRackLeaves>("CalculatedRackLeaves", nullptr, {
    {1, "Rack", &CalculatedRackLeaves::Rack, SkipAbsent},
    {2, "Data", &CalculatedRackLeaves::Data},
});

const RecordType SwapTilesV2UserContext::record = RecordType::Of<SwapTilesV2UserContext>("SwapTilesV2UserContext", nullptr, {
    {1, "ProactiveHintConfig", &SwapTilesV2UserContext::ProactiveHintConfig},
    {2, "Message", &SwapTilesV2UserContext::Message},
    {3, "RecommendedTiles", &SwapTilesV2UserContext::RecommendedTiles},
    {4, "PreviousTiles", &SwapTilesV2UserContext::PreviousTiles},
    {5, "ContextType", &SwapTilesV2UserContext::ContextType},
});

const RecordType Wheel::record = RecordType::Of<Wheel>("Wheel", nullptr, {
    {1, "Data", &Wheel::Data},
});

const RecordType DailyPuzzleDPCRewardedEvent::record = RecordType::Of<DailyPuzzleDPCRewardedEvent>("DailyPuzzleDPCRewardedEvent", nullptr, {
    {1, "RewardInboxId", &DailyPuzzleDPCRewardedEvent::RewardInboxId},
});

const RecordType AnagramFinderRequest::record = RecordType::Of<AnagramFinderRequest>("AnagramFinderRequest", nullptr, {
    {1, "Locale", &AnagramFinderRequest::Locale},
    {2, "Input", &AnagramFinderRequest::Input},
});

}
