// What the word puzzles for one player have in common: tiles to select, the score of a word, and random
// letters and premiums. Client and server must make the same draws in the same order.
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
constexpr int LetterMultiplier(PremiumTileType type) {
    if (type == PremiumTileType::DOUBLE_LETTER) return 2;
    return type == PremiumTileType::TRIPLE_LETTER ? 3 : 1;
}
constexpr int WordMultiplier(PremiumTileType type) {
    if (type == PremiumTileType::DOUBLE_WORD) return 2;
    return type == PremiumTileType::TRIPLE_WORD ? 3 : 1;
}
inline bool IsHole(const PremiumTile& tile) {
    return tile.Type == PremiumTileType::DISABLED;
}

// ---- Tiles ----

// The tiles that a player can select, by index.
class IPremiumTileCollection {
public:
    virtual ~IPremiumTileCollection() = default;
    virtual int SelectableTilesCount() const = 0;
    virtual Ref<PremiumTile> GetSelectableTileByIndex(int index) const = 0;
    virtual bool ValidateSelection(std::span<const int> selection) const;  // whether all selected tiles exist
    // The number of word premiums on tiles that the player sees but can't select.
    virtual int UnselectableWordPremiums() const { return 0; }
    virtual void SetSelectableTileTemporaryPremiumTypeByIndex(int index, PremiumTileType type);
    // Puts other tiles in the place of the selected ones, which are used up.
    virtual void MoveSelectedTiles(std::span<const int> selection) = 0;
};

std::string CreateWordFromSelectedIndices(
    const IPremiumTileCollection& tiles, std::span<const int> selection);
int CalculateWordScore(std::span<const Ref<PremiumTile>> word);
int CalculateWordScore(const IPremiumTileCollection& tiles, std::span<const int> selection);

// ---- Messages and boosts ----

// Messages for the player, by the name of their PhraseType.
struct PhrasesCollection {
    OrderedMap<Text, std::vector<Text>> Phrases;

    static PhrasesCollection Default();
    // Throws InvalidArgument for a name that no PhraseType has.
    OrderedMap<PhraseType, std::vector<Text>> ToFeedbackPhrases() const;
};

struct BoostUsageAction;

namespace BoostActionFactory {
Ref<BoostUsageAction> FromBoostType(BoostType type);  // throws InvalidArgument if no puzzle has the boost
}

// ---- Draws ----

// All letters but the blank, as likely as in a match.
std::vector<Ref<LetterWeightData>> LettersOfTheBag(GameLocale locale);

PremiumTileType PickPremiumType(
    std::span<const Ref<PremiumTypeWeightData>> weights, bool withWordPremiums, IRandom& random);

// Gives some plain tiles a premium that lasts until the tile is used.
void UpgradeTiles(IPremiumTileCollection& tiles, int count,
    std::span<const Ref<PremiumTypeWeightData>> weights, int maxWordPremiums, IRandom& random);

// Draws letters by their weights. Keeps the share of vowels between two limits, and limits the number of
// tiles with the same letter. If no letter fits, first the share of vowels is ignored, then the other limit.
class BalancedLetterGenerator {
public:
    BalancedLetterGenerator(GameLocale locale, std::vector<Ref<LetterWeightData>> letters,
        int minVowelPercent, int maxVowelPercent, int sameLetterLimit)
        : _locale(locale),
          _letters(std::move(letters)),
          _minVowelPercent(minVowelPercent),
          _maxVowelPercent(maxVowelPercent),
          _sameLetterLimit(sameLetterLimit) {}

    // `letterCounts` tells how many tiles have each letter already. Throws InvalidOperation if all weights
    // are 0.
    Ref<LetterWeightData> NextLetter(int consonantCount, int vowelCount,
        const OrderedMap<Text, int>& letterCounts, std::span<const Text> excludedLetters,
        IRandom& random) const;

private:
    GameLocale _locale;
    std::vector<Ref<LetterWeightData>> _letters;
    int _minVowelPercent, _maxVowelPercent, _sameLetterLimit;
};

}
