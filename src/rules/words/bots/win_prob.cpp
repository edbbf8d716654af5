/*
 * Parses a table of winning chances and looks them up by lead and tiles left. ReadFrom has to run
 * before the first call of Measured, which parses the file once and keeps that table, so a path
 * set later has no effect.
 */
#include "rules/words/bots/win_prob.h"

#include "base/files.h"
#include "base/numbers.h"
#include "base/strings.h"

namespace Lexaro {

static std::filesystem::path measuredFile;

void WinProb::ReadFrom(const std::filesystem::path& file) {
    if (!std::filesystem::exists(file)) throw IoError("Cannot read " + file.string());
    measuredFile = file;
}

const WinProb& WinProb::Measured() {
    static const WinProb measured(AsChars(ReadFile(measuredFile).value()));
    return measured;
}

WinProb::WinProb(std::string_view text) {
    int index = 0;
    for (auto line : SplitLines(text)) {
        if (line.empty()) continue;
        auto fields = Split(line, " ");
        fields.resize(3);
        auto diff = ParseNumber<int>(fields[0]);
        auto tiles = ParseNumber<int>(fields[1]);
        auto chance = ParseNumber<double>(fields[2]);
        // A second line for the same pair is refused by try_emplace and so counts as broken too.
        const bool isAdded =
            diff && tiles && chance && _winProbability.try_emplace({*diff, *tiles}, *chance).second;
        if (!isAdded) {
            throw FormatError(Concat("Broken file at index: ", index));
        }
        ++index;
    }
}

double WinProb::GetWinProb(int diff, int remainingTiles) const {
    // Values outside the table use its edge: a lead of 450 with 0 tiles is looked up as 300 with
    // 1.
    constexpr int maxLead = 300, maxTiles = 93;
    auto found =
        _winProbability.find({std::clamp(diff, -maxLead, maxLead), std::clamp(remainingTiles, 1, maxTiles)});
    return found == _winProbability.end() ? -1 : found->second;
}

}
