#include "rules/modes/daily_puzzle_maker.h"

#include "base/unicode.h"
#include "platform/foundation/random_choices.h"
#include "rules/board/character_mappings.h"
#include "rules/modes/api/records/puzzle_tiles.h"
#include "rules/modes/new_game.h"
#include "rules/play/api/records/boost_parcels.h"
#include "rules/play/dictionary_manager.h"
#include "rules/word_filter/all_language_bad_word_filter.h"
#include "rules/words/anagram_finder.h"

namespace Lexaro {

RECORD(DailyPuzzleSettings, Rules = 1, HintPrices = 2);

static constexpr size_t WheelSize = 6;
static constexpr int MinWordLength = 3;
// The length of words, and how many of that length a puzzle requires at most. That is enough for all familiar
// words of most wheels: to players, a word that they know and that isn't required feels like a wrong guess.
static constexpr std::pair<int, size_t> MaxRequiredByLength[] = {{6, 2}, {5, 4}, {4, 6}, {3, 6}};
static constexpr size_t MinRequiredWords = 9;

namespace {

struct PuzzleMaker {
    const Dawg& familiarWords;  // a puzzle may require them
    const Dawg& commonWords;  // players may try them as well
    const Dawg& allWords;  // the list of all valid words
    PseudoRandom random;

    bool IsAcceptable(std::string_view word) const {
        return allWords.HasWord(word) && !IsOffensiveWord(allWords.Locale(), word);
    }

    // Returns the letters of all words that fill a wheel, in a mixed order that is always the same. Of words
    // with the same letters, only the first is included.
    std::vector<std::vector<uint8_t>> ListWheels() const {
        std::vector<std::vector<uint8_t>> wheels;
        std::vector<uint8_t> letters;
        CollectWheels(familiarWords.Root(), letters, wheels);
        std::set<std::vector<uint8_t>> seenWheels;
        std::erase_if(wheels, [&](auto wheel) {
            std::ranges::sort(wheel);
            return !seenWheels.insert(wheel).second;
        });
        PseudoRandom fixedRandom(1);
        ShuffleInPlace(wheels, fixedRandom);
        return wheels;
    }
    // Adds all words of WheelSize letters that begin with `letters`. `list` has the letters that may follow.
    void CollectWheels(
        Dawg::List list, std::vector<uint8_t>& letters, std::vector<std::vector<uint8_t>>& wheels) const {
        for (uint32_t remainingLetters = list.letters; remainingLetters;
            remainingLetters &= remainingLetters - 1) {
            const int letter = std::countr_zero(remainingLetters);
            letters.push_back(uint8_t(letter));
            if (letters.size() < WheelSize) {
                CollectWheels(familiarWords.Next(list, letter), letters, wheels);
            } else if (familiarWords.CompletesWord(list, letter)) {
                wheels.push_back(letters);
            }
            letters.pop_back();
        }
    }

    struct WordChoice {
        std::vector<Text> Required;  // empty if there is no word of some length
        // Tells how many other words players may try in vain. Familiar ones count ten times, because players
        // try these first.
        size_t OtherWordCount = 0;
    };
    WordChoice ChooseWords(const std::string& wheel) {
        auto wordsByLength = FindAnagrams(familiarWords, {familiarWords.Locale(), wheel});
        WordChoice result;
        for (auto [length, maxCount] : MaxRequiredByLength) {
            auto& candidates = wordsByLength[length];
            std::erase_if(candidates, [&](auto& word) { return !IsAcceptable(word.Word); });
            if (candidates.empty()) return {};
            ShuffleInPlace(candidates, random);
            for (auto& word : candidates | std::views::take(maxCount)) result.Required.push_back(word.Word);
            // They are also among the common words below.
            result.OtherWordCount += 9 * (candidates.size() - std::min(candidates.size(), maxCount));
        }
        for (auto& [length, playableWords] : FindAnagrams(commonWords, {commonWords.Locale(), wheel})) {
            if (length >= MinWordLength) result.OtherWordCount += playableWords.size();
        }
        return result;
    }
};

}

// The wheels are divided into fixed groups, and each day takes a wheel from the next group. In the first
// round, each group gives its best wheel, which leaves the fewest words out, in the next round its second
// best, and so on. So puzzles repeat only after a year, if there are enough wheels.
Ref<DailyPuzzleDto> MakeDailyPuzzle(GameLocale locale, int number) {
    static constexpr size_t GroupSize = 37, Days = 366;
    auto puzzle = Make<DailyPuzzleDto>();
    puzzle->Id = number;
    puzzle->Name = Concat(ToIsoString(locale), '-', number);
    puzzle->Key = puzzle->Name;
    puzzle->Locale = locale;

    auto familiarWords = DictionaryManager::ForLocale(locale, DawgType::Familiar)->Dawg();
    auto commonWords = DictionaryManager::ForLocale(locale, DawgType::Common)->Dawg();
    auto allWords = DictionaryManager::ForLocale(locale)->Dawg();
    // The keys of two days hardly differ. The multiplication makes their seeds differ a lot.
    const uint32_t scatteredSeed = uint32_t(StringToSeed(puzzle->Key)) * 2654435761u;
    PuzzleMaker maker{*familiarWords, *commonWords, *allWords, PseudoRandom(int(scatteredSeed >> 1 | 1))};
    const auto wheels = maker.ListWheels();
    // The last group also has the wheels that are left over.
    const size_t groups = std::max<size_t>(wheels.size() / GroupSize, 1);
    struct FitWheel {
        std::vector<uint8_t> letters;
        PuzzleMaker::WordChoice candidates;
    };
    std::vector<FitWheel> fitWheels;
    for (size_t triedGroups = 0; fitWheels.empty() && triedGroups < groups; ++triedGroups) {
        const size_t group = (size_t(number) + triedGroups) % groups;
        const size_t end = group + 1 == groups ? wheels.size() : (group + 1) * GroupSize;
        for (size_t i = group * GroupSize; i < end; ++i) {
            auto choice = maker.ChooseWords(familiarWords->ToText(wheels[i]));
            if (choice.Required.size() >= MinRequiredWords) {
                fitWheels.push_back({wheels[i], std::move(choice)});
            }
        }
    }
    if (fitWheels.empty()) {
        throw InvalidOperation(
            Concat("The word list of ", ToIsoString(locale), " is too small for a daily puzzle"));
    }
    std::ranges::stable_sort(
        fitWheels, {}, [](const FitWheel& wheel) { return wheel.candidates.OtherWordCount; });
    const size_t rounds = std::min(fitWheels.size(), (Days + groups - 1) / groups);
    auto& [letters, choice] = fitWheels[size_t(number) / groups % rounds];
    puzzle->RequiredWords = std::move(choice.Required);
    // The wheel must not show a word.
    do {
        ShuffleInPlace(letters, maker.random);
    } while (familiarWords->HasWord(familiarWords->ToText(letters)));
    for (uint8_t letter : letters) puzzle->Tiles.push_back(familiarWords->ToText({&letter, 1}));
    return puzzle;
}

Ref<GameDetailDto> NewDailyPuzzleGame(
    const Text& id, int userId, const DailyPuzzleDto& day, const DailyPuzzleSettings& settings) {
    auto rules = DeepCopy(settings.Rules);
    rules->Locale = day.Locale;
    rules->DailyPuzzleKey = day.Key;
    rules->RequiredWords = day.RequiredWords;
    for (auto& word : rules->RequiredWords) {
        word = CharacterMappings::ConvertAllToMultiCharacters(day.Locale, word);
    }
    rules->TilesCollection = Make<DailyPuzzleTileCollection>();
    for (auto& letter : day.Tiles) {
        auto& tile = *rules->TilesCollection->Tiles.emplace_back(Make<PremiumTile>());
        tile.Letter = letter;
        tile.Score = CharacterMappings::GetScoreForChar(day.Locale, ToUtf16(letter).at(0));
    }
    auto hints = Make<DailyPuzzleBoostsDataParcel>();
    hints->HintPrices = settings.HintPrices;
    hints->BoostsData = Make<BoostsDataParcel>();

    auto game =
        NewGame(id, {userId}, GameType::ANAGRAM, GameMode::DAILY_PUZZLE, day.Locale, StringToSeed(day.Key));
    game->Config->Modules = {"DailyPuzzleGameModule", "DailyPuzzleBoostModule"};
    game->Data.insert(game->Data.end(), {rules, hints});
    return game;
}

}
