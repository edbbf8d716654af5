#include "rules/modes/daily_puzzle_hints.h"

#include "platform/foundation/log.h"
#include "rules/play/api/records/boost_parcels.h"

namespace Lexaro {

// Free hints are stored by user id. A puzzle has only one player, who is stored as user 0.
static constexpr int Owner = 0;

DailyPuzzleHints::DailyPuzzleHints(Ref<DailyPuzzleBoostsDataParcel> data) : _data(std::move(data)) {
    _data->BoostsData->FreebiesLeft.Clear();
    UpdateHintPrice();
}

// ---- Paying ----

bool DailyPuzzleHints::HasFreebieHint() const {
    return _data->BoostsData->HasFreebieLeft(Owner, BoostType::DailyPuzzleHint);
}
void DailyPuzzleHints::AddFreeHint() {
    ++_data->BoostsData->FreebiesLeft[Owner][BoostType::DailyPuzzleHint];
}

bool DailyPuzzleHints::IsHintFree() const {
    return CurrentHintPrice &&
        (HasFreebieHint() || (CurrentHintPrice->Price == 0 && !CurrentHintPrice->IsVideoAd()));
}

void DailyPuzzleHints::UpdateHintPrice(std::span<const Text> commoditiesToSkip) {
    CurrentHintPrice = nullptr;
    int start = 0;  // number of hints in the tiers before this one
    for (auto& tier : _data->HintPrices) {
        const int end = start + tier->MaxUsages;
        const bool isEndless = tier->MaxUsages < 0;
        if (!isEndless &&
            (_paidHintUsages >= end || std::ranges::count(commoditiesToSkip, tier->CommodityKey))) {
            _paidHintUsages = std::max(_paidHintUsages, end);
            start = end;
            continue;
        }
        CurrentHintPrice = Make<VariablePrice>();
        CurrentHintPrice->CommodityKey = tier->CommodityKey;
        CurrentHintPrice->Price = tier->Price + tier->PriceIncrement * (_paidHintUsages - start);
        return;
    }
}

bool DailyPuzzleHints::IsValidUsage(const DailyPuzzleHintBoostAction& action) const {
    auto refuse = [](const std::string& why) {
        Log::Error("Daily Puzzle hint boost usage invalid: " + why);
        return false;
    };
    if (action.IsFreebie) {
        if (HasFreebieHint()) return true;
        return refuse("hint was a freebie but player has no freebies left");
    }
    if (HasFreebieHint()) return refuse("hint was paid but player has a freebie left");
    auto& offered = action.Price;
    auto& due = CurrentHintPrice;
    if (!offered || (!due && !action.IsPriceOverridden)) return refuse("hint has no price");
    if (action.IsPriceOverridden) return true;
    if (offered->CommodityKey == due->CommodityKey && offered->Price == due->Price) return true;
    return refuse(Concat("intended price was ", offered->Price, ' ', offered->CommodityKey,
        " but the required calculated price was ", due->Price, ' ', due->CommodityKey));
}

bool DailyPuzzleHints::HintUsed(bool canProcessPayment) {
    if (HasFreebieHint()) {
        _data->BoostsData->DecrementFreeBoostLeft(Owner, BoostType::DailyPuzzleHint);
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

bool DailyPuzzleHints::CanUseHint(size_t lengths) const {
    return lengths > 0 && CurrentHintPrice && (ActiveHintWords.size() < lengths || HasHiddenLetters());
}

DailyPuzzleHintResult DailyPuzzleHints::UseHint(size_t lengths, const std::u16string& nextWord) {
    if (HasHiddenLetters()) {
        ++CurrentHintWordIndex;
        return DailyPuzzleHintResult::SUCCESS;
    }
    if (ActiveHintWords.size() >= lengths) return DailyPuzzleHintResult::ALL_SIZES_HINTED;
    if (nextWord.empty()) return DailyPuzzleHintResult::NO_SUITABLE_WORD_FOUND;
    ActiveHintWords.push_back(nextWord);
    CurrentHintWordIndex = 0;
    return DailyPuzzleHintResult::SUCCESS;
}

void DailyPuzzleHints::PlayedWord(const std::u16string& word) {
    const bool wasNewest = !ActiveHintWords.empty() && ActiveHintWords.back() == word;
    std::erase(ActiveHintWords, word);
    if (wasNewest) {
        CurrentHintWordIndex = ActiveHintWords.empty() ? 0 : int(ActiveHintWords.back().size()) - 1;
    }
}

}
