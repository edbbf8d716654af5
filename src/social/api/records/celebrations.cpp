#include "social/api/records/celebrations.h"

namespace Lexaro {

const RecordType ConfigElement::record = RecordType::Of<ConfigElement>("ConfigElement", nullptr, {
    {1, "ScoreRangeMin", &ConfigElement::ScoreRangeMin},
    {2, "ScoreRangeMax", &ConfigElement::ScoreRangeMax},
    {3, "Phrases", &ConfigElement::Phrases},
});

const RecordType WordCelebrationsConfig::record = RecordType::Of<WordCelebrationsConfig>("WordCelebrationsConfig", nullptr, {
    {1, "Configuration", &WordCelebrationsConfig::Configuration},
});

}
