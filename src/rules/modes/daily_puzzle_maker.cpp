#include "rules/modes/daily_puzzle_maker.h"

#include "base/unicode.h"
#include "platform/foundation/algorithms.h"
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
static constexpr std::pair<int, size_t> WantedByLength[] = {{6, 2}, {5, 4}, {4, 6}, {3, 6}};
static constexpr size_t FewestWords = 9;

namespace {

struct Maker {
    const Dawg& words;  // a puzzle may require them
    const Dawg& known;  // players may try them as well
    const Dawg& accepted;  // the list of all valid words
    PseudoRandom random;

    bool IsFit(std::string_view word) const { return accepted.HasWord(word) && !IsOffensiveWord(word); }

    // Returns the letters of all words that fill a wheel, in a mixed order that is always the same. Of words
    // with the same letters, only the first is included.
    std::vector<std::vector<uint8_t>> Wheels() const {
        std::vector<std::vector<uint8_t>> wheels;
        std::vector<uint8_t> letters;
        Collect(words.Root(), letters, wheels);
        std::set<std::vector<uint8_t>> seen;
        std::erase_if(wheels, [&](auto wheel) {
            std::ranges::sort(wheel);
            return !seen.insert(wheel).second;
        });
        PseudoRandom mixing(1);
        ShuffleInPlace(wheels, mixing);
        return wheels;
    }
    // Adds all words of WheelSize letters that begin with `letters`. `list` has the letters that may follow.
    void Collect(
        Dawg::List list, std::vector<uint8_t>& letters, std::vector<std::vector<uint8_t>>& wheels) const {
        for (uint32_t rest = list.letters; rest; rest &= rest - 1) {
            const int letter = std::countr_zero(rest);
            letters.push_back(uint8_t(letter));
            if (letters.size() < WheelSize) {
                Collect(words.Next(list, letter), letters, wheels);
            } else if (words.CompletesWord(list, letter)) {
                wheels.push_back(letters);
            }
            letters.pop_back();
        }
    }

    struct Choice {
        std::vector<Text> Required;  // empty if there is no word of some length
        // Tells how many other words players may try in vain. Familiar ones count twice.
        size_t Others = 0;
    };
    Choice Choose(const std::string& wheel) {
        auto found = FindAnagrams(words, {words.Locale(), wheel});
        Choice chosen;
        for (auto [length, wanted] : WantedByLength) {
            auto& choice = found[length];
            std::erase_if(choice, [&](auto& word) { return !IsFit(word.Word); });
            if (choice.empty()) return {};
            ShuffleInPlace(choice, random);
            for (auto& word : choice | std::views::take(wanted)) chosen.Required.push_back(word.Word);
            chosen.Others += choice.size() - std::min(choice.size(), wanted);
        }
        for (auto& [length, all] : FindAnagrams(known, {known.Locale(), wheel})) {
            if (length >= MinWordLength) chosen.Others += all.size();
        }
        return chosen;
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

    auto familiar = DictionaryManager::ForLocale(locale, DawgType::Familiar)->Dawg();
    auto common = DictionaryManager::ForLocale(locale, DawgType::Common)->Dawg();
    auto full = DictionaryManager::ForLocale(locale)->Dawg();
    // The keys of two days hardly differ. The multiplication makes their seeds differ a lot.
    const uint32_t scattered = uint32_t(StringToSeed(puzzle->Key)) * 2654435761u;
    Maker maker{*familiar, *common, *full, PseudoRandom(int(scattered >> 1 | 1))};
    const auto wheels = maker.Wheels();
    // The last group also has the wheels that are left over.
    const size_t groups = std::max<size_t>(wheels.size() / GroupSize, 1);
    struct FitWheel {
        std::vector<uint8_t> letters;
        Maker::Choice choice;
    };
    std::vector<FitWheel> fit;
    for (size_t tried = 0; fit.empty() && tried < groups; ++tried) {
        const size_t group = (size_t(number) + tried) % groups;
        const size_t end = group + 1 == groups ? wheels.size() : (group + 1) * GroupSize;
        for (size_t i = group * GroupSize; i < end; ++i) {
            auto choice = maker.Choose(familiar->ToText(wheels[i]));
            if (choice.Required.size() >= FewestWords) fit.push_back({wheels[i], std::move(choice)});
        }
    }
    if (fit.empty()) {
        throw InvalidOperation(
            Concat("The word list of ", ToIsoString(locale), " is too small for a daily puzzle"));
    }
    std::ranges::stable_sort(fit, {}, [](const FitWheel& wheel) { return wheel.choice.Others; });
    const size_t rounds = std::min(fit.size(), (Days + groups - 1) / groups);
    auto& [letters, choice] = fit[size_t(number) / groups % rounds];
    puzzle->RequiredWords = std::move(choice.Required);
    // The wheel must not show a word.
    do {
        ShuffleInPlace(letters, maker.random);
    } while (familiar->HasWord(familiar->ToText(letters)));
    for (uint8_t letter : letters) puzzle->Tiles.push_back(familiar->ToText({&letter, 1}));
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
