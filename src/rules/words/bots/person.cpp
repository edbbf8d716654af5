#include "rules/words/bots/person.h"

#include "rules/board/api/records/tile_bag_state.h"
#include "rules/words/bots/best_places.h"
#include "rules/words/bots/laid_tiles.h"
#include "rules/words/rack_use.h"

namespace Lexaro {

static DawgType VocabularyOf(double skill) {
    if (skill < 0.5) return DawgType::Familiar;
    return skill < 0.95 ? DawgType::Common : DawgType::Full;
}

// Draws as many random words as there are `thoughts`, and returns the best of them. `words` must be sorted,
// the best first. Long words are drawn more often, because people think of them before the many short ones.
static const Move& ThinkOfWord(const std::vector<Move>& words, double thoughts, IRandom& random) {
    std::vector<int> chances;  // cumulative
    for (auto& word : words) {
        const int sum = chances.empty() ? 0 : chances.back();
        chances.push_back(sum + word.rackLettersUsed * word.rackLettersUsed * word.rackLettersUsed);
    }
    ptrdiff_t best = std::ssize(words) - 1;
    for (; thoughts > random.NextDouble() && best > 0; --thoughts) {
        const auto drawn = std::ranges::upper_bound(chances, random.Next(chances.back())) - chances.begin();
        best = std::min(best, drawn);
    }
    return words[size_t(best)];
}

BotTurn PlayLikeAPerson(const AiSituation& situation, double skill, IRandom& random) {
    // With this lead, the computer player thinks half as long. If it is behind by as much, it thinks twice
    // as long.
    static constexpr double halfEffortLead = 30;
    // With a skill of 0, the computer player overlooks moves with more points than this.
    static constexpr double maxUnskilledScore = 25;
    const double effort = std::exp2(std::clamp(-situation.scoreDelta / halfEffortLead, -1.0, 1.0));
    const GameLocale locale = ToGameLocale(situation.bag->Locale);
    const int tilesInBag = situation.bag->TilesLeft();
    std::vector<Move> words;
    // A computer player that finds no word in its list looks in the next longer one.
    for (int list = int(VocabularyOf(skill)); words.empty() && list >= int(DawgType::Full); --list) {
        words = FindBestPlaces({locale, DawgType(list)}, *situation.layout, *situation.board, situation.rack,
            tilesInBag, maxUnskilledScore / (1 - skill));
        if (situation.isFirstGame) std::erase_if(words, [](auto& word) { return word.isBingo; });
    }
    if (words.empty()) {
        return {.turnType = TurnActionType::SwapLetters,
            .swappingTiles = TilesToExchange(locale, situation.rack, tilesInBag)};
    }

    const double thoughts = std::max(1.0, effort / (1 - skill));
    const Move& word = ThinkOfWord(words, thoughts, random);
    return {.turnType = TurnActionType::PlaceWord,
        .move = word,
        .tileSubmissions =
            MoveToPlayedTiles(situation.rack, word, *situation.layout, *situation.board, locale)};
}

}
