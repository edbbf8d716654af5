#include "rules/modes/api/records/puzzle_tiles.h"

#include "rules/modes/api/enums/puzzles.h"

namespace Lexaro {

const RecordType ScoreBonuses::record = RecordType::Of<ScoreBonuses>("ScoreBonuses", nullptr, {
    {1, "BonusPointsDeferredTotal", &ScoreBonuses::BonusPointsDeferredTotal},
    {2, "WordLengthBonusesPointsTotal", &ScoreBonuses::WordLengthBonusesPointsTotal},
    {3, "WordLengthBonusesCounts", &ScoreBonuses::WordLengthBonusesCounts},
    {4, "UniqueWordBonusesPointsTotal", &ScoreBonuses::UniqueWordBonusesPointsTotal},
    {5, "UniqueWordBonusesCount", &ScoreBonuses::UniqueWordBonusesCount},
});

const RecordType BonusPointsConfiguration::record = RecordType::Of<BonusPointsConfiguration>("BonusPointsConfiguration", nullptr, {
    {1, "WordLength", &BonusPointsConfiguration::WordLength},
    {2, "UniqueWord", &BonusPointsConfiguration::UniqueWord},
});

const RecordType LetterWeightData::record = RecordType::Of<LetterWeightData>("LetterWeightData", nullptr, {
    {1, "Letter", &LetterWeightData::Letter},
    {2, "Weight", &LetterWeightData::Weight},
    {3, "Score", &LetterWeightData::Score},
});

const RecordType PremiumTypeWeightData::record = RecordType::Of<PremiumTypeWeightData>("PremiumTypeWeightData", nullptr, {
    {1, "PremiumType", &PremiumTypeWeightData::PremiumType},
    {2, "Weight", &PremiumTypeWeightData::Weight},
});

const RecordType PremiumTile::record = RecordType::Of<PremiumTile>("PremiumTile", nullptr, {
    {1, "Letter", &PremiumTile::Letter},
    {2, "Type", &PremiumTile::Type},
    {3, "IsTemporaryPremiumTile", &PremiumTile::IsTemporaryPremiumTile},
    {4, "Score", &PremiumTile::Score},
});

const RecordType WordSubmissionResult::record = RecordType::Of<WordSubmissionResult>("WordSubmissionResult", nullptr, {
    {1, "Score", &WordSubmissionResult::Score},
    {2, "Word", &WordSubmissionResult::Word},
    {3, "Tiles", &WordSubmissionResult::Tiles, SkipAbsent},
});

}
