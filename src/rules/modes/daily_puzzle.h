// The rules of the daily puzzle. The player spells words with the letters of a wheel. Each day has its
// required words; other valid words count as a bonus. The game's record holds only the player's actions:
// DailyPuzzleProgress works out the results from them.
#pragma once
#include "platform/foundation/random.h"
#include "rules/modes/api/records/puzzle_tiles.h"
#include "rules/modes/daily_puzzle_hints.h"
#include "rules/play/boost_module.h"

namespace Lexaro {

struct WordSubmitAction;

// The premium tile. It counts for the next required word of `WordLength` letters that the player finds, on
// the letter with the index `TileIndex`. Only one premium tile is active at a time.
struct DailyPuzzlePremiumTileData {
    PremiumTileType Type = PremiumTileType::NONE;
    int TileIndex = 0, WordLength = 0;
    bool IsActive() const { return Type != PremiumTileType::NONE && Type != PremiumTileType::DISABLED; }
};

// Returns the indexes of the tiles that spell a word. In `word`, as on the tiles, each letter is one
// character, even the Spanish "ch". Throws InvalidArgument if the wheel lacks a letter.
std::vector<int> SpellOnWheel(const DailyPuzzleTileCollection& wheel, std::string_view word);

class DailyPuzzleProgress {
public:
    using Word = std::u16string;  // one character per letter

    // Replays all actions in the puzzle's record, and sets its ScoreMilestones.
    DailyPuzzleProgress(DailyPuzzleDataParcel& puzzle, Ref<DailyPuzzleBoostsDataParcel> boosts,
        GameLocale locale, int randomSeed);

    // ---- What the day asks for ----
    std::vector<Word> RequiredWords;
    std::set<int> AcceptedSizes;
    int MinScoreToComplete = 0;

    // ---- What the player has achieved ----
    std::map<int, std::vector<Word>> RemainingWords;  // by length; has no empty lists
    // The words as the tiles spell them, with their scores.
    OrderedMap<Text, int> RequiredWordsPlayed, BonusWordsPlayed;
    int TotalScore = 0;  // of the required words
    int BonusWordsScore = 0;  // on the meter that earns a free hint
    DailyPuzzlePremiumTileData CurrentPremiumTileData;
    DailyPuzzleHints Hints;

    Word ToWord(std::string_view spelling) const;
    bool IsRequiredWord(std::string_view spelling) const {
        return std::ranges::count(RequiredWords, ToWord(spelling));
    }
    bool WordHasPremiumTile(std::string_view spelling) const;
    bool HasPlayedWord(const Text& spelling) const {
        return RequiredWordsPlayed.Contains(spelling) || BonusWordsPlayed.Contains(spelling);
    }
    bool IsDayCompleted() const { return RemainingWords.empty(); }
    bool CanUseHint() const { return Hints.CanUseHint(RemainingWords.size()); }
    float BonusWordsMeterRange() const;  // 0 to 1

    // Adds a word that the player has found. Returns how many puzzle pieces it earns by reaching milestones.
    int AddWord(const WordSubmissionResult& submission);
    DailyPuzzleHintResult UseHint(const DailyPuzzleHintBoostAction& action);

private:
    int GetWordScore(const Word& word) const;  // without premiums
    void GenerateNextPremiumTile();
    Word FindNextWordHint() const;
    void AddBonusWord(const WordSubmissionResult& submission);

    const DailyPuzzleDataParcel& _puzzle;  // owns this object
    const GameLocale _locale;
    SubtractiveRandom _random;
};

class DailyPuzzleGameModule : public BaseGameModule {
public:
    void Init(const DataParcels& parcels, const GameModuleParameters& parameters) override;
    Ref<ActionBase> ProcessAction(const Ref<ActionBase>& action, GameModuleProcessFlags flags) override;
    void AfterAction(const Ref<ActionBase>& action, GameModuleProcessFlags flags) override {
        StoreAction(*_puzzle, action, flags);
    }

    // The result of the latest submission. Previews set it, too.
    ::Lexaro::SubmissionResult SubmissionResult = ::Lexaro::SubmissionResult::InvalidWord;
    int WordScore = 0;  // also set if the word was refused
    int ObtainedPuzzlePieces = 0;

private:
    Ref<WordSubmissionResult> SpellWord(std::span<const int> selection) const;
    ::Lexaro::SubmissionResult CheckWord(const WordSubmissionResult& word) const;
    Ref<ActionBase> SubmitWord(WordSubmitAction& action, GameModuleProcessFlags flags);

    Ref<DailyPuzzleDataParcel> _puzzle;
    Ref<DictionaryManager> _dictionary;
};

// Handles hints: checks the price that the player offers, and shows the next letter. The payment itself is
// made outside of the rules.
class DailyPuzzleBoostModule : public BaseBoostModule {
public:
    void Init(const DataParcels& parcels, const GameModuleParameters& parameters) override;
    Ref<ActionBase> ProcessAction(const Ref<ActionBase>& action, GameModuleProcessFlags flags) override;

private:
    Ref<DailyPuzzleDataParcel> _puzzle;
};

}
