#include "social/api/records/celebrations.h"

namespace Lexaro {

const RecordType LexarogramItemDefinition::record = RecordType::Of<LexarogramItemDefinition>("LexarogramItemDefinition", nullptr, {
    {1, "Column", &LexarogramItemDefinition::Column},
    {2, "Row", &LexarogramItemDefinition::Row},
    {3, "Answer", &LexarogramItemDefinition::Answer},
    {4, "Messy", &LexarogramItemDefinition::Messy},
});

const RecordType LexarogramWordResponse::record = RecordType::Of<LexarogramWordResponse>("LexarogramWordResponse", nullptr, {
    {1, "Down", &LexarogramWordResponse::Down},
    {2, "Across", &LexarogramWordResponse::Across},
});

const RecordType LexarogramResponse::record = RecordType::Of<LexarogramResponse>("LexarogramResponse", nullptr, {
    {1, "Name", &LexarogramResponse::Name},
    {2, "Words", &LexarogramResponse::Words},
    {3, "TimeLeftInSeconds", &LexarogramResponse::TimeLeftInSeconds},
    {4, "MinimumSwaps", &LexarogramResponse::MinimumSwaps},
    {5, "Key", &LexarogramResponse::Key},
    {6, "Date", &LexarogramResponse::Date},
});

const RecordType ConfigElement::record = RecordType::Of<ConfigElement>("ConfigElement", nullptr, {
    {1, "ScoreRangeMin", &ConfigElement::ScoreRangeMin},
    {2, "ScoreRangeMax", &ConfigElement::ScoreRangeMax},
    {3, "Phrases", &ConfigElement::Phrases},
});

const RecordType WordCelebrationsConfig::record = RecordType::Of<WordCelebrationsConfig>("WordCelebrationsConfig", nullptr, {
    {1, "Configuration", &WordCelebrationsConfig::Configuration},
});

}
