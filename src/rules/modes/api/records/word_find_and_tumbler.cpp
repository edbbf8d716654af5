#include "rules/modes/api/records/word_find_and_tumbler.h"

#include "rules/modes/api/enums/puzzles.h"
#include "rules/modes/api/records/puzzle_tiles.h"
#include "rules/play/api/records/action.h"
#include "rules/play/api/records/data_parcel.h"
#include "social/api/enums/celebrations.h"
#include "social/api/records/celebrations.h"

namespace Lexaro {

const RecordType RaradidReel::record = RecordType::Of<RaradidReel>("RaradidReel", nullptr, {
    {1, "Tiles", &RaradidReel::Tiles},
});

const RecordType RaradidReelCollection::record = RecordType::Of<RaradidReelCollection>("RaradidReelCollection", nullptr, {
    {1, "Reels", &RaradidReelCollection::Reels, SkipAbsent},
});

const RecordType BoardConfiguration::record = RecordType::Of<BoardConfiguration>("BoardConfiguration", nullptr, {
    {1, "ReelLength", &BoardConfiguration::ReelLength},
    {2, "ReelCount", &BoardConfiguration::ReelCount},
    {3, "FirstRackOverride", &BoardConfiguration::FirstRackOverride},
});

const RecordType RaradidDataParcel::record = RecordType::Of<RaradidDataParcel>("RaradidDataParcel", &GameRulesDataParcel::record, {
    {201, "Actions", &RaradidDataParcel::Actions},
    {202, "Players", &RaradidDataParcel::Players},
    {203, "BoardSettings", &RaradidDataParcel::BoardSettings},
    {204, "GeneratorSettings", &RaradidDataParcel::GeneratorSettings},
    {205, "BonusesSettings", &RaradidDataParcel::BonusesSettings},
    {207, "FeedbackPhrases", &RaradidDataParcel::FeedbackPhrases},
    {208, "WordCelebrationsConfig", &RaradidDataParcel::WordCelebrationsConfig},
});

const RecordType RaradidPlayerStateDataParcel::record = RecordType::Of<RaradidPlayerStateDataParcel>("RaradidPlayerStateDataParcel", &BasePlayerStateDataParcel::record, {
    {201, "Reels", &RaradidPlayerStateDataParcel::Reels},
    {202, "TotalScore", &RaradidPlayerStateDataParcel::TotalScore},
    {203, "SubmittedWords", &RaradidPlayerStateDataParcel::SubmittedWords},
    {204, "Bonuses", &RaradidPlayerStateDataParcel::Bonuses},
});

const RecordType VadiRiveTileCollection::record = RecordType::Of<VadiRiveTileCollection>("VadiRiveTileCollection", nullptr, {
    {1, "Tiles", &VadiRiveTileCollection::Tiles, SkipAbsent},
    {2, "PremiumTilesCount", &VadiRiveTileCollection::PremiumTilesCount},
    {3, "VowelTilesCount", &VadiRiveTileCollection::VowelTilesCount},
    {4, "ConsonantTilesCount", &VadiRiveTileCollection::ConsonantTilesCount},
    {5, "WordPremiumTilesCount", &VadiRiveTileCollection::WordPremiumTilesCount},
});

const RecordType GeneratorConfiguration::record = RecordType::Of<GeneratorConfiguration>("GeneratorConfiguration", nullptr, {
    {1, "LetterWeights", &GeneratorConfiguration::LetterWeights, SkipAbsent},
    {2, "PremiumWeightsSetup", &GeneratorConfiguration::PremiumWeightsSetup, SkipAbsent},
    {3, "MaxPremiumTilesSetup", &GeneratorConfiguration::MaxPremiumTilesSetup},
    {4, "MinPremiumTilesSetup", &GeneratorConfiguration::MinPremiumTilesSetup},
    {5, "PremiumWeightsGameBetweenMinMax", &GeneratorConfiguration::PremiumWeightsGameBetweenMinMax, SkipAbsent},
    {6, "PremiumWeightsGameBelowMinimum", &GeneratorConfiguration::PremiumWeightsGameBelowMinimum, SkipAbsent},
    {7, "PremiumWeightsGameAfterMaximum", &GeneratorConfiguration::PremiumWeightsGameAfterMaximum, SkipAbsent},
    {8, "MaxPremiumTilesGame", &GeneratorConfiguration::MaxPremiumTilesGame},
    {9, "MinPremiumTilesGame", &GeneratorConfiguration::MinPremiumTilesGame},
    {10, "MinVowelsRatioPercent", &GeneratorConfiguration::MinVowelsRatioPercent},
    {11, "MaxVowelsRatioPercent", &GeneratorConfiguration::MaxVowelsRatioPercent},
    {12, "MaxWordPremiumTiles", &GeneratorConfiguration::MaxWordPremiumTiles},
    {13, "DefaultSameLetterLimit", &GeneratorConfiguration::DefaultSameLetterLimit},
});

const RecordType VadiRiveDataParcel::record = RecordType::Of<VadiRiveDataParcel>("VadiRiveDataParcel", &GameRulesDataParcel::record, {
    {201, "Actions", &VadiRiveDataParcel::Actions},
    {202, "Players", &VadiRiveDataParcel::Players},
    {204, "GeneratorSettings", &VadiRiveDataParcel::GeneratorSettings},
    {206, "BoardLayout", &VadiRiveDataParcel::BoardLayout},
    {207, "FeedbackPhrases", &VadiRiveDataParcel::FeedbackPhrases},
    {208, "BonusesSettings", &VadiRiveDataParcel::BonusesSettings},
    {209, "WordCelebrationsConfig", &VadiRiveDataParcel::WordCelebrationsConfig},
});

const RecordType VadiRivePlayerStateDataParcel::record = RecordType::Of<VadiRivePlayerStateDataParcel>("VadiRivePlayerStateDataParcel", &BasePlayerStateDataParcel::record, {
    {201, "TileCollection", &VadiRivePlayerStateDataParcel::TileCollection},
    {202, "TotalScore", &VadiRivePlayerStateDataParcel::TotalScore},
    {203, "SubmittedWords", &VadiRivePlayerStateDataParcel::SubmittedWords},
    {204, "Bonuses", &VadiRivePlayerStateDataParcel::Bonuses},
});

}

namespace Lexaro::Veruvov {

const RecordType GeneratorConfiguration::record = RecordType::Of<GeneratorConfiguration>("GeneratorConfiguration", nullptr, {
    {1, "LetterWeights", &GeneratorConfiguration::LetterWeights, SkipAbsent},
    {2, "PremiumWeights", &GeneratorConfiguration::PremiumWeights, SkipAbsent},
    {3, "PremiumOccurrence", &GeneratorConfiguration::PremiumOccurrence},
    {4, "MaxPremiumTiles", &GeneratorConfiguration::MaxPremiumTiles},
    {5, "MinVowelsRatioPercent", &GeneratorConfiguration::MinVowelsRatioPercent},
    {6, "MaxVowelsRatioPercent", &GeneratorConfiguration::MaxVowelsRatioPercent},
    {7, "MaxWordPremiumTiles", &GeneratorConfiguration::MaxWordPremiumTiles},
    {8, "DefaultSameLetterLimit", &GeneratorConfiguration::DefaultSameLetterLimit},
});

}
