#include "rules/modes/daily_puzzle_maker.h"

#include "base/unicode.h"
#include "platform/foundation/algorithms.h"
#include "rules/board/character_mappings.h"
#include "rules/modes/api/records/puzzle_tiles.h"
#include "rules/modes/new_game.h"
#include "rules/play/api/records/boost_parcels.h"
#include "rules/play/dictionary_manager.h"
#include "rules/words/anagram_finder.h"
#include "rules/words/bots/base_bot.h"

namespace Lexaro {

const RecordType DailyPuzzleSettings::record = RecordType::Of<DailyPuzzleSettings>("DailyPuzzleSettings", nullptr, {
    {1, "Rules", &DailyPuzzleSettings::Rules},
    {2, "HintPrices", &DailyPuzzleSettings::HintPrices},
});

static constexpr size_t WheelSize = 6;
static constexpr std::pair<int, size_t> WantedByLength[] = {{6, 1}, {5, 2}, {4, 4}, {3, 3}};
static constexpr size_t FewestWords = 9;

namespace {

struct Maker {
    const Dawg& words;
    const Dawg& accepted;
    PseudoRandom random;

    bool IsFit(std::string_view word) const { return accepted.HasWord(word) && !(BaseBot::IsOffensive && BaseBot::IsOffensive(word)); }

    // All words that fill one, in an order that looks like none.
    std::vector<std::vector<uint8_t>> Wheels() const {
        std::vector<std::vector<uint8_t>> wheels;
        std::vector<uint8_t> letters;
        Collect(words.Root(), letters, wheels);
        PseudoRandom mixing(1);
        ShuffleInPlace(wheels, mixing);
        return wheels;
    }
    void Collect(Dawg::List list, std::vector<uint8_t>& letters, std::vector<std::vector<uint8_t>>& wheels) const {
        for (uint32_t rest = list.letters; rest; rest &= rest - 1) {
            const int letter = std::countr_zero(rest);
            letters.push_back(uint8_t(letter));
            if (letters.size() < WheelSize) Collect(words.Next(list, letter), letters, wheels);
            else if (words.Ends(list) >> letter & 1) wheels.push_back(letters);
            letters.pop_back();
        }
    }

    // None where a length has no word.
    std::vector<Text> RequiredWords(const std::string& wheel) {
        auto found = FindAnagrams(words, {words.Locale(), wheel});
        std::vector<Text> required;
        for (auto [length, wanted] : WantedByLength) {
            auto& choice = found[length];
            std::erase_if(choice, [&](auto& word) { return !IsFit(word.Word); });
            if (choice.empty()) return {};
            ShuffleInPlace(choice, random);
            for (auto& word : choice | std::views::take(wanted)) required.push_back(word.Word);
        }
        return required;
    }
};

}

Ref<DailyPuzzleDto> MakeDailyPuzzle(GameLocale locale, int number) {
    static constexpr size_t BetweenDays = 37;  // words, one of which is fit: so a wheel comes back after weeks only
    auto puzzle = Make<DailyPuzzleDto>();
    puzzle->Id = number;
    puzzle->Key = puzzle->Name = Concat(ToIsoString(locale), '-', number);
    puzzle->Locale = locale;

    auto common = DictionaryManager::ForLocale(locale, DawgType::Familiar)->Dawg(), full = DictionaryManager::ForLocale(locale)->Dawg();
    const uint32_t scattered = uint32_t(StringToSeed(puzzle->Key)) * 2654435761u;  // the keys of two days differ in little
    Maker maker{*common, *full, PseudoRandom(int(scattered >> 1 | 1))};
    auto wheels = maker.Wheels();
    for (size_t i = 0; i < wheels.size(); ++i) {
        auto& letters = wheels[(size_t(number) * BetweenDays + i) % wheels.size()];
        puzzle->RequiredWords = maker.RequiredWords(common->ToText(letters));
        if (puzzle->RequiredWords.size() < FewestWords) continue;
        do ShuffleInPlace(letters, maker.random);
        while (common->HasWord(common->ToText(letters)));
        for (uint8_t letter : letters) puzzle->Tiles.push_back(common->ToText({&letter, 1}));
        return puzzle;
    }
    throw InvalidOperation(Concat("The word list of ", ToIsoString(locale), " is too small for a daily puzzle"));
}

Ref<GameDetailDto> NewDailyPuzzleGame(const Text& id, int userId, const DailyPuzzleDto& day, const DailyPuzzleSettings& settings) {
    auto rules = DeepCopy(settings.Rules);
    rules->Locale = day.Locale;
    rules->DailyPuzzleKey = day.Key;
    rules->RequiredWords = day.RequiredWords;
    for (auto& word : rules->RequiredWords) word = CharacterMappings::ConvertAllToMultiCharacters(day.Locale, word);
    rules->TilesCollection = Make<DailyPuzzleTileCollection>();
    for (auto& letter : day.Tiles) {
        auto& tile = *rules->TilesCollection->Tiles.emplace_back(Make<PremiumTile>());
        tile.Letter = letter;
        tile.Score = CharacterMappings::GetScoreForChar(day.Locale, ToUtf16(letter).at(0));
    }
    auto hints = Make<DailyPuzzleBoostsDataParcel>();
    hints->HintPrices = settings.HintPrices;
    hints->BoostsData = Make<BoostsDataParcel>();

    auto game = NewGame(id, {userId}, GameType::ANAGRAM, GameMode::DAILY_PUZZLE, day.Locale, StringToSeed(day.Key));
    game->Config->Modules = {"DailyPuzzleGameModule", "DailyPuzzleBoostModule"};
    game->Data.insert(game->Data.end(), {rules, hints});
    return game;
}

}
