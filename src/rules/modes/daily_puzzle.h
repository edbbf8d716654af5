// The daily puzzle: a wheel of letters from which the day's required words are spelled, and any others as a bonus. Its
// record holds only what the player has done; what he has achieved by that is worked out from it.
#pragma once
#include "platform/foundation/random.h"
#include "rules/modes/api/records/puzzle_tiles.h"
#include "rules/modes/daily_puzzle_hints.h"
#include "rules/play/boost_module.h"

namespace Lexaro {

struct WordSubmitAction;

// One premium is in play at a time: on that letter of the next required word of that length.
struct DailyPuzzlePremiumTileData {
    PremiumTileType Type = PremiumTileType::NONE;
    int TileIndex = 0, WordLength = 0;
    bool IsActive() const { return int(Type) > 0; }
};

// Which tiles spell a word of one character a letter. Throws InvalidArgument when the wheel lacks one.
std::vector<int> SpellOnWheel(const DailyPuzzleTileCollection& wheel, std::string_view word);

class DailyPuzzleProgress {
public:
    using Word = std::u16string;  // one character a letter

    // Does again all that the record holds. The parcel's milestones are set anew.
    DailyPuzzleProgress(DailyPuzzleDataParcel& puzzle, Ref<DailyPuzzleBoostsDataParcel> boosts,
        GameLocale locale, int randomSeed);

    // ---- What the day asks for ----
    std::vector<Word> RequiredWords;
    std::set<int> AcceptedSizes;
    int MinScoreToComplete = 0;

    // ---- What the player has ----
    std::map<int, std::vector<Word>> RemainingWords;  // by length; none is empty
    OrderedMap<Text, int> RequiredWordsPlayed, BonusWordsPlayed;  // as spelled, with their scores
    int TotalScore = 0;  // of the required ones
    int BonusWordsScore = 0;  // on the meter that earns a free hint
    DailyPuzzlePremiumTileData CurrentPremiumTileData;
    DailyPuzzleHints Hints;

    Word Fold(std::string_view spelled) const;
    bool IsRequiredWord(std::string_view spelled) const {
        return std::ranges::count(RequiredWords, Fold(spelled));
    }
    bool WordHasPremiumTile(std::string_view spelled) const;
    bool HasPlayedWord(const Text& spelled) const {
        return RequiredWordsPlayed.Contains(spelled) || BonusWordsPlayed.Contains(spelled);
    }
    bool IsDayCompleted() const { return RemainingWords.empty(); }
    bool CanUseHint() const { return Hints.CanUseHint(RemainingWords.size()); }
    float BonusWordsMeterRange() const;  // 0 to 1

    int AddWord(const WordSubmissionResult& found);  // the pieces that it earns at milestones
    DailyPuzzleHintResult UseHint(const DailyPuzzleHintBoostAction& action);

private:
    int GetWordScore(const Word& word) const;  // of its letters alone
    void GenerateNextPremiumTile();
    Word FindNextWordHint() const;
    void AddBonusWord(const WordSubmissionResult& found);

    const DailyPuzzleDataParcel& _puzzle;  // which holds this
    const GameLocale _locale;
    SubtractiveRandom _random;
};

class DailyPuzzleGameModule : public BaseGameModule {
public:
    void Init(const DataParcels& parcels, const GameModuleParameters& parameters) override;
    Ref<ActionBase> ProcessAction(const Ref<ActionBase>& action, GameModuleProcessFlags flags) override;
    void AfterAction(const Ref<ActionBase>& action, GameModuleProcessFlags flags) override {
        Store(*_puzzle, action, flags);
    }

    // What the latest word has brought, previews included.
    ::Lexaro::SubmissionResult SubmissionResult = ::Lexaro::SubmissionResult::InvalidWord;
    int WordScore = 0;  // also of one that was refused
    int ObtainedPuzzlePieces = 0;

private:
    Ref<WordSubmissionResult> Spell(std::span<const int> selection) const;
    ::Lexaro::SubmissionResult Judge(const WordSubmissionResult& word) const;
    Ref<ActionBase> Submit(WordSubmitAction& action, GameModuleProcessFlags flags);

    Ref<DailyPuzzleDataParcel> _puzzle;
    Ref<DictionaryManager> _dictionary;
};

// Hints are paid for elsewhere; here their price is checked.
class DailyPuzzleBoostModule : public BaseBoostModule {
public:
    void Init(const DataParcels& parcels, const GameModuleParameters& parameters) override;
    Ref<ActionBase> ProcessAction(const Ref<ActionBase>& action, GameModuleProcessFlags flags) override;

private:
    Ref<DailyPuzzleDataParcel> _puzzle;
};

}
