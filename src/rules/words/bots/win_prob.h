// The table of chances by which some opponents play.
#pragma once
#include "platform/foundation/api/layers.h"

namespace Lexaro {

// The chance to win, from lines of "difference tiles chance": −300 to 300 points ahead, 1 to 93 tiles to come.
class WinProb {
public:
    // once it is needed; throws IoError when there is none
    static void ReadFrom(const std::filesystem::path& file);
    static const WinProb& Measured();

    explicit WinProb(std::string_view text);  // throws FormatError
    double GetWinProb(int diff, int remainingTiles) const;  // −1 when the table does not say

private:
    std::map<std::pair<int, int>, double> _winProbability;
};

}
