#include "rules/words/bots/person.h"

#include "rules/board/api/records/tile_bag_state.h"
#include "rules/words/bots/best_places.h"
#include "rules/words/bots/laid_tiles.h"
#include "rules/words/rack_use.h"

namespace Lexaro {

static DawgType VocabularyOf(double skill) {
    return skill < 0.5 ? DawgType::Familiar : skill < 0.95 ? DawgType::Common : DawgType::Full;
}

// Long words come to mind before the many little ones that fit in somewhere.
static const Move& ThinkOfOne(const std::vector<Move>& words, double thoughts, IRandom& random) {
    std::vector<int> chances;  // added up
    for (auto& word : words) {
        chances.push_back((chances.empty() ? 0 : chances.back()) +
            word.rackLettersUsed * word.rackLettersUsed * word.rackLettersUsed);
    }
    ptrdiff_t best = std::ssize(words) - 1;
    for (; thoughts > random.NextDouble() && best > 0; --thoughts) {
        best =
            std::min(best, std::ranges::upper_bound(chances, random.Next(chances.back())) - chances.begin());
    }
    return words[size_t(best)];
}

BotTurn PlayLikeAPerson(const AiSituation& situation, double skill, IRandom& random) {
    // with which he thinks half as long; twice as long where he trails by so much
    static constexpr double Lead = 30;
    static constexpr double Most = 25;  // the points of a place that somebody with a skill of 0 still sees
    const double effort = std::exp2(std::clamp(-situation.scoreDelta / Lead, -1.0, 1.0));
    const GameLocale locale = ToGameLocale(situation.bag->Locale);
    const int tilesInBag = situation.bag->TilesLeft();
    std::vector<Move> words;
    for (int list = int(VocabularyOf(skill)); words.empty() && list >= int(DawgType::Full); --list) {
        words = FindBestPlaces({locale, DawgType(list)}, *situation.layout, *situation.board, situation.rack,
            tilesInBag, Most / (1 - skill));
        if (situation.isFirstGame) std::erase_if(words, [](auto& word) { return word.isBingo; });
    }
    if (words.empty()) {
        return {TurnActionType::SwapLetters, std::nullopt, {},
            TilesToExchange(locale, situation.rack, tilesInBag)};
    }

    const double thoughts = std::max(1.0, effort / (1 - skill));
    const Move& word = ThinkOfOne(words, thoughts, random);
    return {TurnActionType::PlaceWord, word,
        MoveToPlayedTiles(situation.rack, word, *situation.layout, *situation.board, locale), {}};
}

}
