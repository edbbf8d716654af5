#include "rules/play/api/records/word_finder.h"

namespace Lexaro {

const RecordType AnagramFinderByFiltersRequest::record = RecordType::Of<AnagramFinderByFiltersRequest>("AnagramFinderByFiltersRequest", nullptr, {
    {1, "Locale", &AnagramFinderByFiltersRequest::Locale},
    {2, "Input", &AnagramFinderByFiltersRequest::Input},
    {3, "Starts", &AnagramFinderByFiltersRequest::Starts},
    {4, "Contains", &AnagramFinderByFiltersRequest::Contains},
    {5, "Ends", &AnagramFinderByFiltersRequest::Ends},
    {6, "Length", &AnagramFinderByFiltersRequest::Length},
});
const RecordType AnagramFinderResult::record = RecordType::Of<AnagramFinderResult>("AnagramFinderResult", nullptr, {
    {1, "WordsBySize", &AnagramFinderResult::WordsBySize},
});
const RecordType AnagramWord::record = RecordType::Of<AnagramWord>("AnagramResult", nullptr, {
    {1, "Score", &AnagramWord::Score},
    {2, "Word", &AnagramWord::Word},
});
const RecordType AnagramFinderByFiltersResult::record = RecordType::Of<AnagramFinderByFiltersResult>("AnagramFinderByFiltersResult", nullptr, {
    {1, "WordsBySizeWithPoints", &AnagramFinderByFiltersResult::WordsBySizeWithPoints},
});

}
