// The hints of a daily puzzle. Each shows one more letter of a word that is still missing, never of two words of one
// length at a time. They get dearer tier by tier, and bonus words earn free ones. Words stand one character a letter.
#pragma once
#include "rules/modes/api/records/daily_puzzle.h"
#include "rules/play/api/records/puzzle_boost_actions.h"

namespace Lexaro {

class DailyPuzzleHints {
public:
    explicit DailyPuzzleHints(Ref<DailyPuzzleBoostsDataParcel> data);  // as at the puzzle's start

    std::vector<std::u16string> ActiveHintWords;  // the oldest first; all but the newest are shown whole
    int CurrentHintWordIndex = 0;  // of the last letter that is shown of the newest
    Ref<VariablePrice> CurrentHintPrice;  // none when all tiers are used up

    // ---- Paying ----
    bool IsHintFree() const;
    bool HasFreebieHint() const;
    void AddFreeHint();
    // what is left of a skipped tier is lost
    void UpdateHintPrice(std::span<const Text> commoditiesToSkip = {});
    bool IsValidUsage(const DailyPuzzleHintBoostAction& action) const;  // it offers what a hint costs now
    bool HintUsed(bool canProcessPayment);  // true when a free one has paid

    // ---- Showing; `lengths`: of how many lengths words are missing ----
    bool CanUseHint(size_t lengths) const;
    DailyPuzzleHintResult UseHint(size_t lengths, const std::u16string& nextWord);
    void PlayedWord(const std::u16string& word);

private:
    bool HasHiddenLetters() const;

    Ref<DailyPuzzleBoostsDataParcel> _data;
    int _paidHintUsages = 0;  // with those of skipped tiers
};

}
