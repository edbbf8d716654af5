// What the solo word puzzles have in common: tiles that are picked in order to spell a word, what it scores, how new letters
// and premiums are drawn, and the course of a game. Client and server make the same draws in the same order.
#pragma once
#include "platform/foundation/random.h"
#include "rules/board/api/enums/game_locale.h"
#include "rules/modes/api/records/puzzle_tiles.h"
#include "rules/play/api/enums/boosts.h"
#include "social/api/enums/celebrations.h"

namespace Lexaro {

constexpr bool IsPremium(PremiumTileType type) {
    return int(type) > 0;
}
constexpr bool IsWordPremium(PremiumTileType type) {
    return type == PremiumTileType::DOUBLE_WORD || type == PremiumTileType::TRIPLE_WORD;
}
inline bool IsHole(const PremiumTile& tile) {
    return tile.Type == PremiumTileType::DISABLED;
}

// ---- Tiles ----

// Those that can be picked, by index.
class IPremiumTileCollection {
public:
    virtual ~IPremiumTileCollection() = default;
    virtual int SelectableTilesCount() const = 0;
    virtual Ref<PremiumTile> GetSelectableTileByIndex(int index) const = 0;
    virtual bool ValidateSelection(std::span<const int> selection) const;  // all of them are there
    // on tiles that are shown, but cannot be picked
    virtual int OtherWordPremiums() const { return 0; }
    virtual void SetSelectableTileTemporaryPremiumTypeByIndex(int index, PremiumTileType type);
    // they are used up: others take their place
    virtual void MoveSelectedTiles(std::span<const int> selection) = 0;
};

std::string CreateWordFromSelectedIndices(
    const IPremiumTileCollection& tiles, std::span<const int> selection);
int CalculateWordScore(std::span<const Ref<PremiumTile>> word);
int CalculateWordScore(const IPremiumTileCollection& tiles, std::span<const int> selection);

// ---- What is said and sold ----

// By the name of their PhraseType.
struct PhrasesCollection {
    OrderedMap<Text, std::vector<Text>> Phrases;

    static PhrasesCollection Default();
    // throws InvalidArgument for another name
    OrderedMap<PhraseType, std::vector<Text>> ToFeedbackPhrases() const;
};

struct BoostUsageAction;

namespace BoostActionFactory {
Ref<BoostUsageAction> FromBoostType(BoostType type);  // throws InvalidArgument for one that no puzzle has
}

// ---- Draws ----

std::vector<Ref<LetterWeightData>> LettersOfTheBag(GameLocale locale);  // each as likely as in a match

PremiumTileType PickPremiumType(
    std::span<const Ref<PremiumTypeWeightData>> weights, bool withWordPremiums, IRandom& random);

// Gives plain tiles a premium until they are used.
void UpgradeTiles(IPremiumTileCollection& tiles, int count,
    std::span<const Ref<PremiumTypeWeightData>> weights, int maxWordPremiums, IRandom& random);

// Letters by weight, with a share of vowels between two limits and not too many of one letter.
class BalancedLetterGenerator {
public:
    BalancedLetterGenerator(GameLocale locale, std::vector<Ref<LetterWeightData>> letters,
        int minVowelPercent, int maxVowelPercent, int sameLetterLimit)
        : _locale(locale),
          _letters(std::move(letters)),
          _minVowelPercent(minVowelPercent),
          _maxVowelPercent(maxVowelPercent),
          _sameLetterLimit(sameLetterLimit) {}

    // `usage` counts the copies of each letter that are there already. Throws InvalidOperation when no letter has a weight.
    Ref<LetterWeightData> NextLetter(int consonants, int vowels, const OrderedMap<Text, int>& usage,
        std::span<const Text> excluded, IRandom& random) const;

private:
    GameLocale _locale;
    std::vector<Ref<LetterWeightData>> _letters;
    int _minVowelPercent, _maxVowelPercent, _sameLetterLimit;
};

}
