/*
 * Scores selected tiles, makes boost actions and messages, and draws the letters and premiums of
 * the word puzzles. Tiles are reached by index through IPremiumTileCollection, so the code doesn't
 * depend on how a puzzle arranges them. UpgradeTiles and NextLetter first work out what is allowed
 * and then let PickWeightedObject choose by weight. Between calls only the random generator moves
 * on, so a change in the number or order of draws alters what is drawn later.
 */
#include "rules/modes/word_puzzle.h"

#include "platform/foundation/random_choices.h"
#include "rules/board/api/records/board_state.h"
#include "rules/board/character_mappings.h"
#include "rules/board/letter_sets.h"
#include "rules/play/api/records/puzzle_boost_actions.h"

namespace Lexaro {

// ---- Tiles ----

bool IPremiumTileCollection::ValidateSelection(std::span<const int> selection) const {
    // The range checks must come before the lookup, since GetSelectableTileByIndex may use the
    // index unchecked, as VadiRiveGrid does. An empty selection passes, and so does one that names
    // a tile twice.
    return std::ranges::all_of(selection, [&](int index) {
        return index >= 0 && index < SelectableTilesCount() && !IsHole(*GetSelectableTileByIndex(index));
    });
}

void IPremiumTileCollection::SetSelectableTileTemporaryPremiumTypeByIndex(int index, PremiumTileType type) {
    auto tile = GetSelectableTileByIndex(index);
    tile->IsTemporaryPremiumTile = true;
    tile->Type = type;
}

std::string CreateWordFromSelectedIndices(
    const IPremiumTileCollection& tiles, std::span<const int> selection) {
    std::string word;
    // Letters are joined in the order of selection, not of the tiles' places. The indices must be
    // valid already, as nothing is checked here.
    for (int index : selection) word += std::string_view(tiles.GetSelectableTileByIndex(index)->Letter);
    return word;
}

int CalculateWordScore(const IPremiumTileCollection& tiles, std::span<const int> selection) {
    std::vector<Ref<PremiumTile>> word;
    for (int index : selection) word.push_back(tiles.GetSelectableTileByIndex(index));
    return CalculateWordScore(word);
}

int CalculateWordScore(std::span<const Ref<PremiumTile>> word) {
    if (word.size() < 2) return 0;
    int sum = 0;
    int multiplier = 1;
    // Letter premiums count before word premiums, and word premiums multiply each other. A 3 on
    // DOUBLE_LETTER and a 1 on TRIPLE_WORD give (6 + 1) * 3 = 21; two TRIPLE_WORD tiles would
    // multiply the sum by 9.
    for (auto& tile : word) {
        sum += tile->Score * LetterMultiplier(tile->Type);
        multiplier *= WordMultiplier(tile->Type);
    }
    return sum * multiplier;
}

// ---- Messages and boosts ----

PhrasesCollection PhrasesCollection::Default() {
    return {{{"INVALID", {"Invalid Word"}}, {"DUPLICATE", {"Duplicate Word"}},
        {"INACTIVE_PLAYER", {"Select Tiles to Spell a Word"}},
        {"NO_SUBMISSION", {"Press Submit to score your word"}},
        {"IMPOSSIBLE_RACK", {"No word is possible with this rack!"}}}};
}

OrderedMap<PhraseType, std::vector<Text>> PhrasesCollection::ToFeedbackPhrases() const {
    OrderedMap<PhraseType, std::vector<Text>> byType;
    const auto types = EnumValues<PhraseType>();
    for (auto& [name, phrases] : Phrases) {
        auto type = std::ranges::find_if(types, [&](PhraseType type) { return name == EnumName(type); });
        if (type == types.end()) throw InvalidArgument(Concat("No type of phrase is called ", name));
        byType.Set(*type, phrases);
    }
    return byType;
}

Ref<BoostUsageAction> BoostActionFactory::FromBoostType(BoostType type) {
    switch (type) {
        using enum BoostType;
        case SwapTileBoost: return Make<SwapTilesBoostAction>();
        case ScholarBoost: return Make<ScholarBoostAction>();
        case RaradidRespin: return Make<RaradidRespinBoostAction>();
        case RaradidUpgrade: return Make<RaradidUpgradeBoostAction>();
        case RaradidHint: return Make<RaradidHintBoostAction>();
        case VadiRiveVortex: return Make<VadiRiveVortexBoostAction>();
        case VadiRiveUpgrade: return Make<VadiRiveUpgradeBoostAction>();
        case VadiRiveHint: return Make<VadiRiveHintBoostAction>();
        case DailyPuzzleHint: return Make<DailyPuzzleHintBoostAction>();
        case SwapBoard: return Make<SwapBoardAction>();
        case ShowdownGilder: return Make<ShowdownGilderAction>();
        case ShowdownQuickWord: return Make<ShowdownQuickWordAction>();
        case ShowdownVortex: return Make<ShowdownVortexAction>();
        case SwapTilesV2Boost: return Make<SwapTilesV2BoostAction>();
        default: throw InvalidArgument(Concat("No such boost available: ", EnumName(type)));
    }
}

// ---- Draws ----

std::vector<Ref<LetterWeightData>> LettersOfTheBag(GameLocale locale) {
    auto bag = LetterSets::NewBag({locale, GameType::LEXARO, GameMode::CLASSIC});
    std::vector<Ref<LetterWeightData>> letters;
    for (auto letter : CharacterMappings::CharacterMap(locale).subspan(1)) {
        auto& letterWeight = *letters.emplace_back(Make<LetterWeightData>());
        letterWeight.Letter = letter;
        letterWeight.Weight = bag->Count(letter);
        letterWeight.Score = CharacterMappings::GetScoreForLetter(locale, letter);
    }
    return letters;
}

PremiumTileType PickPremiumType(
    std::span<const Ref<PremiumTypeWeightData>> weights, bool withWordPremiums, IRandom& random) {
    std::vector<Ref<PremiumTypeWeightData>> allowedWeights;
    std::ranges::copy_if(weights, std::back_inserter(allowedWeights),
        [&](auto& weight) { return withWordPremiums || !IsWordPremium(weight->PremiumType); });
    return PickWeightedObject(allowedWeights, random)->PremiumType;
}

void UpgradeTiles(IPremiumTileCollection& tiles, int count,
    std::span<const Ref<PremiumTypeWeightData>> weights, int maxWordPremiums, IRandom& random) {
    std::vector<int> plainTiles;
    int wordPremiumCount = tiles.UnselectableWordPremiums();
    for (int i = 0; i < tiles.SelectableTilesCount(); ++i) {
        const PremiumTileType type = tiles.GetSelectableTileByIndex(i)->Type;
        if (type == PremiumTileType::NONE) plainTiles.push_back(i);
        wordPremiumCount += IsWordPremium(type);
    }
    // Stops early if there are fewer plain tiles than premiums. Each round draws the tile first
    // and the premium second; swapping them would change the results for a given seed. With a
    // limit of 2 and one word premium present, the first new word premium makes the count 2, and
    // later rounds draw without word premiums.
    for (; count > 0 && !plainTiles.empty(); --count) {
        const auto chosenTile = plainTiles.begin() + random.Next(int(plainTiles.size()));
        const PremiumTileType type = PickPremiumType(weights, wordPremiumCount < maxWordPremiums, random);
        tiles.SetSelectableTileTemporaryPremiumTypeByIndex(*chosenTile, type);
        // A used tile leaves the list, so no tile is upgraded twice. Its index must be read
        // before, as erase invalidates the iterator.
        plainTiles.erase(chosenTile);
        wordPremiumCount += IsWordPremium(type);
    }
}

// How many more tiles may have this letter than the general limit allows. The table begins with "a".
static int ExtraCopies(std::string_view letter) {
    static constexpr int Extra[] = {
        6, 2, 2, 3, 7, 2, 3, 2, 6, 2, 2, 3, 2, 4, 5, 2, 2, 4, 3, 4, 3, 2, 2, 2, 2, 2};
    // Characters of several bytes and those outside a to z get no extra copies, and the check
    // keeps the index inside the table.
    const bool isInTable = letter.size() == 1 && letter[0] >= 'a' && letter[0] <= 'z';
    return isInTable ? Extra[letter[0] - 'a'] : 0;
}

Ref<LetterWeightData> BalancedLetterGenerator::NextLetter(int consonantCount, int vowelCount,
    const OrderedMap<Text, int>& letterCounts, std::span<const Text> excludedLetters, IRandom& random) const {
    struct WeightedLetter {
        Ref<LetterWeightData> letter;
        int Weight;  // PickWeightedObject requires this name
    };
    // Letters that aren't allowed stay in the list with a weight of 0: PickWeightedObject can still choose
    // the first one in the list.
    auto weighLetters = [&](auto isCandidate, bool isLimited) {
        std::vector<WeightedLetter> list;
        for (auto& letter : _letters) {
            // Copies the weight, so that setting it to 0 below leaves `_letters` as it is for
            // later draws.
            if (isCandidate(*letter)) list.push_back({letter, letter->Weight});
        }
        if (!isLimited) return list;
        for (auto& letter : excludedLetters) {
            auto entry = std::ranges::find(list, letter, [](auto& other) { return other.letter->Letter; });
            if (entry != list.end()) entry->Weight = 0;
        }
        for (auto& entry : list) {
            const int* copies = letterCounts.Find(entry.letter->Letter);
            // The count doesn't include the tile about to be drawn, so a letter is barred as soon
            // as the limit is reached. With a limit of 1, "e" is barred from 1 + 7 = 8 tiles on.
            if (copies && *copies >= _sameLetterLimit + ExtraCopies(entry.letter->Letter)) entry.Weight = 0;
        }
        return list;
    };
    auto hasWeight = [](auto& list) {
        return std::ranges::any_of(list, [](auto& entry) { return entry.Weight != 0; });
    };

    // The division rounds down: 2 vowels among 3 tiles make 66. Without tiles, the divisor 1 gives
    // a share of 0 instead of a division by zero.
    const int vowelPercent = vowelCount * 100 / std::max(consonantCount + vowelCount, 1);
    // The second condition matters only if the minimum is above the maximum. It keeps both flags
    // from being set at once, which would rule out all letters.
    const bool onlyVowels = vowelPercent < _minVowelPercent && vowelPercent <= _maxVowelPercent;
    const bool onlyConsonants = vowelPercent > _maxVowelPercent;
    auto keepsBalance = [&](auto& letter) {
        return CharacterMappings::IsVowel(_locale, letter.Letter) ? !onlyConsonants : !onlyVowels;
    };
    auto isAny = [](auto&) { return true; };
    auto list = weighLetters(keepsBalance, /*isLimited=*/true);
    // If only vowels are wanted but each is excluded or at its limit, consonants are let in. The
    // last list drops the exclusions along with the limit on equal letters.
    if (!hasWeight(list)) list = weighLetters(isAny, /*isLimited=*/true);
    if (!hasWeight(list)) list = weighLetters(isAny, /*isLimited=*/false);
    if (!hasWeight(list)) throw InvalidOperation("No letter of the puzzle has a weight");
    return PickWeightedObject(list, random).letter;
}

}
