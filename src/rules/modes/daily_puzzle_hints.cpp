/*
 * Works out what the next hint costs and which letters the hints so far have shown. The price
 * follows from the price tiers and the number of paid hints, so it is worked out again when that
 * number grows. The letters follow from the hinted words and one index into the newest. UseHint
 * only shows a letter; HintUsed does the counting.
 */
#include "rules/modes/daily_puzzle_hints.h"

#include "platform/foundation/log.h"
#include "rules/play/api/records/boost_parcels.h"

namespace Lexaro {

// Free hints are stored by user id. A puzzle has only one player, who is stored as user 0.
static constexpr int SinglePlayerId = 0;

DailyPuzzleHints::DailyPuzzleHints(Ref<DailyPuzzleBoostsDataParcel> data) : _data(std::move(data)) {
    // Replaying the record earns the free hints again, so a stored count would be added to them.
    _data->BoostsData->FreebiesLeft.Clear();
    UpdateHintPrice();
}

// ---- Paying ----

bool DailyPuzzleHints::HasFreebieHint() const {
    return _data->BoostsData->HasFreebieLeft(SinglePlayerId, BoostType::DailyPuzzleHint);
}
void DailyPuzzleHints::AddFreeHint() {
    ++_data->BoostsData->FreebiesLeft[SinglePlayerId][BoostType::DailyPuzzleHint];
}

bool DailyPuzzleHints::IsHintFree() const {
    // A video ad has the price 0 too, but the player still has to watch it.
    return CurrentHintPrice &&
        (HasFreebieHint() || (CurrentHintPrice->Price == 0 && !CurrentHintPrice->IsVideoAd()));
}

// Take one hint for an ad, then endless ones for 10 coins plus 5 each: after 7 paid hints, the
// next costs 10 + 5 * (7 - 1) = 40.
void DailyPuzzleHints::UpdateHintPrice(std::span<const Text> commoditiesToSkip) {
    CurrentHintPrice = nullptr;
    int tierStart = 0;  // number of hints in the tiers before this one
    for (auto& tier : _data->HintPrices) {
        const int tierEnd = tierStart + tier->MaxUsages;
        const bool isEndless = tier->MaxUsages < 0;
        // An endless tier has a negative MaxUsages, which makes its tierEnd meaningless. It is
        // neither used up nor skipped.
        if (!isEndless &&
            (_paidHintUsages >= tierEnd || std::ranges::count(commoditiesToSkip, tier->CommodityKey))) {
            // Raising the count keeps a skipped tier skipped in later calls, which may name no
            // commodities.
            _paidHintUsages = std::max(_paidHintUsages, tierEnd);
            tierStart = tierEnd;
            continue;
        }
        CurrentHintPrice = Make<VariablePrice>();
        CurrentHintPrice->CommodityKey = tier->CommodityKey;
        CurrentHintPrice->Price = tier->Price + tier->PriceIncrement * (_paidHintUsages - tierStart);
        return;
    }
}

bool DailyPuzzleHints::IsValidUsage(const DailyPuzzleHintBoostAction& action) const {
    auto refuse = [](const std::string& reason) {
        Log::Error("Daily Puzzle hint boost usage invalid: " + reason);
        return false;
    };
    // HintUsed spends a free hint whenever there is one, whatever the action says, so the claim
    // must match in both directions.
    if (action.IsFreebie) {
        if (HasFreebieHint()) return true;
        return refuse("hint was a freebie but player has no freebies left");
    }
    if (HasFreebieHint()) return refuse("hint was paid but player has a freebie left");
    auto& offeredPrice = action.Price;
    auto& duePrice = CurrentHintPrice;
    if (!offeredPrice || (!duePrice && !action.IsPriceOverridden)) return refuse("hint has no price");
    if (action.IsPriceOverridden) return true;
    if (offeredPrice->CommodityKey == duePrice->CommodityKey && offeredPrice->Price == duePrice->Price) {
        return true;
    }
    return refuse(Concat("intended price was ", offeredPrice->Price, ' ', offeredPrice->CommodityKey,
        " but the required calculated price was ", duePrice->Price, ' ', duePrice->CommodityKey));
}

bool DailyPuzzleHints::HintUsed(bool canProcessPayment) {
    if (HasFreebieHint()) {
        _data->BoostsData->DecrementFreeBoostLeft(SinglePlayerId, BoostType::DailyPuzzleHint);
        return true;
    }
    if (canProcessPayment) {
        ++_paidHintUsages;
        UpdateHintPrice();
    }
    return false;
}

// ---- Showing ----

bool DailyPuzzleHints::HasHiddenLetters() const {
    return !ActiveHintWords.empty() && CurrentHintWordIndex + 1 < int(ActiveHintWords.back().size());
}

bool DailyPuzzleHints::CanUseHint(size_t lengthCount) const {
    return lengthCount > 0 && CurrentHintPrice &&
        (ActiveHintWords.size() < lengthCount || HasHiddenLetters());
}

DailyPuzzleHintResult DailyPuzzleHints::UseHint(size_t lengthCount, const std::u16string& nextWord) {
    if (HasHiddenLetters()) {
        ++CurrentHintWordIndex;
        return DailyPuzzleHintResult::SUCCESS;
    }
    if (ActiveHintWords.size() >= lengthCount) return DailyPuzzleHintResult::ALL_SIZES_HINTED;
    if (nextWord.empty()) return DailyPuzzleHintResult::NO_SUITABLE_WORD_FOUND;
    ActiveHintWords.push_back(nextWord);
    CurrentHintWordIndex = 0;
    return DailyPuzzleHintResult::SUCCESS;
}

// A new word starts only when the newest is shown in full, so older words hide nothing. If "east"
// is played and "haste" becomes the newest again, the index must be 4, or letters already shown
// would disappear.
void DailyPuzzleHints::PlayedWord(const std::u16string& word) {
    const bool wasNewest = !ActiveHintWords.empty() && ActiveHintWords.back() == word;
    std::erase(ActiveHintWords, word);
    if (wasNewest) {
        CurrentHintWordIndex = ActiveHintWords.empty() ? 0 : int(ActiveHintWords.back().size()) - 1;
    }
}

}
