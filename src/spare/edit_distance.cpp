#include "spare/edit_distance.h"

namespace Kindrel {

static std::u32string Letters(std::string_view text) {
    std::u32string letters;
    while (!text.empty()) letters += TakeCodePoint(text);
    return letters;
}

// Fills a table row by row. distance[i + 1][j + 1] is the distance between the first i letters of `a` and the
// first j letters of `b`. A swap continues from `row` and `column`, where the two letters last stood in the
// opposite order. Letters may have been inserted or removed between them.
int EditDistance(std::string_view first, std::string_view second) {
    const std::u32string a = Letters(first);
    const std::u32string b = Letters(second);
    const int far = int(a.size() + b.size());  // no distance is longer
    std::vector distance(a.size() + 2, std::vector<int>(b.size() + 2, far));
    for (size_t i = 0; i <= a.size(); ++i) distance[i + 1][1] = int(i);
    for (size_t j = 0; j <= b.size(); ++j) distance[1][j + 1] = int(j);
    std::map<char32_t, size_t> lastRow;
    for (size_t i = 1; i <= a.size(); ++i) {
        size_t lastMatch = 0;
        for (size_t j = 1; j <= b.size(); ++j) {
            const size_t row = lastRow[b[j - 1]];
            const size_t column = lastMatch;
            const bool isSame = a[i - 1] == b[j - 1];
            if (isSame) lastMatch = j;
            const int replaced = distance[i][j] + !isSame;
            const int inserted = distance[i + 1][j] + 1;
            const int removed = distance[i][j + 1] + 1;
            const int swapped = distance[row][column] + int(i - row - 1) + 1 + int(j - column - 1);
            distance[i + 1][j + 1] = std::min({replaced, inserted, removed, swapped});
        }
        lastRow[a[i - 1]] = i;
    }
    return distance[a.size() + 1][b.size() + 1];
}

}
