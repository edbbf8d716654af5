/*
 * Numbers the fields of the records with phrases for word scores.
 */
#include "social/api/records/celebrations.h"

namespace Lexaro {

RECORD(ConfigElement, ScoreRangeMin = 1, ScoreRangeMax = 2, Phrases = 3);
RECORD(WordCelebrationsConfig, Configuration = 1);

}
