// The probability of winning. Some computer players adapt their strength to it.
#pragma once
#include "platform/foundation/api/layers.h"

namespace Lexaro {

// Reads lines of the form "difference tiles probability". The difference is the lead, from −300 to 300
// points. The tiles are those still to come, from 1 to 93.
class WinProb {
public:
    // Sets the file that Measured() reads when it is first called. Throws IoError if the file doesn't exist.
    static void ReadFrom(const std::filesystem::path& file);
    static const WinProb& Measured();

    explicit WinProb(std::string_view text);  // throws FormatError
    double GetWinProb(int diff, int remainingTiles) const;  // −1 if the table has no such line

private:
    std::map<std::pair<int, int>, double> _winProbability;
};

}
