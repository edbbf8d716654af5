// The hints of a daily puzzle. Each hint shows one more letter of a required word that is still missing. Two
// words of the same length never have hints at the same time. The price rises from tier to tier, and bonus
// words earn free hints. Words have one character per letter here, even for the Spanish "ch".
#pragma once
#include "rules/modes/api/records/daily_puzzle.h"
#include "rules/play/api/records/puzzle_boost_actions.h"

namespace Lexaro {

class DailyPuzzleHints {
public:
    // Starts without any hints used, and removes the free hints from `data`.
    explicit DailyPuzzleHints(Ref<DailyPuzzleBoostsDataParcel> data);

    std::vector<std::u16string> ActiveHintWords;  // the oldest first; only the last may have hidden letters
    int CurrentHintWordIndex = 0;  // index of the last letter shown in the newest word
    Ref<VariablePrice> CurrentHintPrice;  // null when all tiers are used up

    // ---- Paying ----
    bool IsHintFree() const;
    bool HasFreebieHint() const;
    void AddFreeHint();
    // Sets CurrentHintPrice. Skipping a commodity gives up the hints that are left at its price.
    void UpdateHintPrice(std::span<const Text> commoditiesToSkip = {});
    bool IsValidUsage(const DailyPuzzleHintBoostAction& action) const;  // whether it offers the current price
    // Counts a hint after its use. Returns true if the player had a free one. A paid hint counts towards the
    // price of the next one, unless `canProcessPayment` is false.
    bool HintUsed(bool canProcessPayment);

    // ---- Showing letters ----
    // `lengthCount` is the number of different lengths that the missing words have.
    bool CanUseHint(size_t lengthCount) const;
    DailyPuzzleHintResult UseHint(size_t lengthCount, const std::u16string& nextWord);
    void PlayedWord(const std::u16string& word);  // the player has found a required word

private:
    bool HasHiddenLetters() const;

    Ref<DailyPuzzleBoostsDataParcel> _data;
    int _paidHintUsages = 0;  // includes the hints of skipped tiers
};

}
