/*
 * Registers the field tables for the requests and answers of the word finder.
 */
#include "rules/play/api/records/word_finder.h"

namespace Lexaro {

RECORD(AnagramFinderByFiltersRequest, Locale = 1, Input = 2, Starts = 3, Contains = 4, Ends = 5, Length = 6);
RECORD(AnagramFinderResult, WordsBySize = 1);
// The registered name is AnagramResult, not the name of the class.
const RecordType AnagramWord::record = RecordType::Of<AnagramWord>("AnagramResult", {
    RECORD_FIELDS(AnagramWord, Score = 1, Word = 2)
});
RECORD(AnagramFinderByFiltersResult, WordsBySizeWithPoints = 1);

}
