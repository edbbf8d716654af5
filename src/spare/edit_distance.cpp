#include "spare/edit_distance.h"

namespace Kindrel {

static std::u32string Letters(std::string_view text) {
    std::u32string letters;
    while (!text.empty()) letters += TakeCodePoint(text);
    return letters;
}

// Row by row; a swap goes back to where both letters were last seen, whatever was put in between.
int EditDistance(std::string_view first, std::string_view second) {
    const std::u32string a = Letters(first), b = Letters(second);
    const int far = int(a.size() + b.size());
    std::vector distance(a.size() + 2, std::vector<int>(b.size() + 2, far));
    for (size_t i = 0; i <= a.size(); ++i) distance[i + 1][1] = int(i);
    for (size_t j = 0; j <= b.size(); ++j) distance[1][j + 1] = int(j);
    std::map<char32_t, size_t> lastRow;
    for (size_t i = 1; i <= a.size(); ++i) {
        size_t lastMatch = 0;
        for (size_t j = 1; j <= b.size(); ++j) {
            const size_t row = lastRow[b[j - 1]], column = lastMatch;
            const bool isSame = a[i - 1] == b[j - 1];
            if (isSame) lastMatch = j;
            distance[i + 1][j + 1] = std::min({distance[i][j] + !isSame, distance[i + 1][j] + 1,
                distance[i][j + 1] + 1, distance[row][column] + int(i - row - 1) + 1 + int(j - column - 1)});
        }
        lastRow[a[i - 1]] = i;
    }
    return distance[a.size() + 1][b.size() + 1];
}

}
