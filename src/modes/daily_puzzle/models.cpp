/*
 * Turns the puzzle's progress, scores and calendar data into models that views observe. The
 * setters of tiles and cells raise a change only when something visible differs, which lets
 * callers refresh everything freely. MakeWordRows sets a row's counters and then has it fill its
 * own cells, and the same UpdateCells is called again whenever hints or found words change. The
 * calendar model is rebuilt as a whole on each update.
 */
#include "modes/daily_puzzle/models.h"

#include "base/culture.h"
#include "base/strings.h"
#include "base/unicode.h"
#include "framework/mvvm/time_texts.h"
#include "metagame/api/commodity_model.h"
#include "platform/foundation/api/records/inventory.h"
#include "rules/modes/daily_puzzle.h"

namespace Lexaro {

// Letters that the game stores as one character are spelled out before the capitals are made. The
// capitals follow the puzzle's language, not that of the device.
Text ToDisplayedLetters(GameLocale locale, std::string_view letters) {
    return Culture::Of(ToIsoString(locale))
        .ToUpper(CharacterMappings::ConvertAllToMultiCharacters(locale, letters));
}

// ---- The wheel ----

void DailyPuzzleTileModel::Select() {
    if (IsSelected()) return;
    SelectedState = DailyPuzzleTileVisualState::SELECTED;
    RaiseChange();
}

void DailyPuzzleTileModel::Unselect(float delay) {
    if (!IsSelected()) return;
    SelectedState = DailyPuzzleTileVisualState::UNSELECTED;
    // Set before the change is raised, so that observers read the delay that belongs to this
    // change. A tile that wasn't selected keeps its old delay.
    DeselectDelay = delay;
    RaiseChange();
}

// ---- Required words ----

void DailyPuzzleWordRowCellModel::SetHint(Text letter, int score, bool isFound) {
    // The score isn't compared below, so a new score alone raises no change.
    HintScore = score;
    // Each exchange stores the new value and hands back the old one for the comparison.
    const bool wasFound = std::exchange(IsFound, isFound);
    const Text lastLetter = std::exchange(HintLetter, letter);
    if (lastLetter != letter || wasFound != isFound) RaiseChange();
}

void DailyPuzzleWordRowCellModel::SetTileType(PremiumTileType type) {
    if (TileType == type) return;
    TileType = type;
    RaiseChange();
}

// The letters of the hint for words of this length that the player can see.
static std::u16string VisibleHint(const DailyPuzzleHints& hints, size_t length) {
    // Each length has at most one hinted word. Only the newest of these words may still have hidden letters.
    auto& hinted = hints.ActiveHintWords;
    // With HOUSE and then TREE hinted and a current index of 1, a length of 5 gives all of HOUSE,
    // and a length of 4 gives TR. The index counts from 0, hence the added 1.
    auto hint = std::ranges::find(hinted, length, &std::u16string::size);
    if (hint == hinted.end()) return {};
    const bool isNewest = hint + 1 == hinted.end();
    return isNewest ? hint->substr(0, size_t(hints.CurrentHintWordIndex) + 1) : *hint;
}

void DailyPuzzleWordRowModel::UpdateCells(const DailyPuzzleProgress& progress, GameLocale locale) {
    // The hint is only the starting point. Once the section is complete, the loop below replaces
    // it with a found word, and the last match wins.
    std::u16string shownLetters = VisibleHint(progress.Hints, Cells.size());
    std::vector<Text> foundWords;
    for (auto& [spelled, score] : progress.RequiredWordsPlayed) {
        // Sizes are compared after the conversion to the form with one character per cell, because
        // the spelled word can be longer.
        const auto foundWord = progress.ToWord(spelled);
        if (foundWord.size() != Cells.size()) continue;
        // The only word of its length is shown in the cells, and needs no list.
        if (NumRequiredWords > 1) foundWords.push_back(ToDisplayedLetters(locale, spelled));
        if (SectionCompleted()) shownLetters = foundWord;
    }
    const Text allFoundWords = Join(foundWords, "   ");
    // This change covers the list of words only. Each cell raises its own.
    if (FoundWords != allFoundWords) {
        FoundWords = allFoundWords;
        RaiseChange();
    }
    auto& premium = progress.CurrentPremiumTileData;
    for (int i = 0; i < NumCells(); ++i) {
        auto& cell = *Cells[size_t(i)];
        const bool isPremium = premium.WordLength == NumCells() && premium.TileIndex == i;
        cell.SetTileType(isPremium ? premium.Type : PremiumTileType::NONE);
        // Cells beyond the shown letters are cleared, which also removes what an earlier call left
        // there. With two letters in five cells, the last three are emptied.
        if (i >= int(shownLetters.size())) {
            cell.SetHint(/*letter=*/nullptr, /*score=*/0);
            continue;
        }
        const auto letter = shownLetters.substr(size_t(i), 1);
        cell.SetHint(ToDisplayedLetters(locale, FromUtf16(letter)),
            CharacterMappings::GetScoreForChar(locale, letter[0]), SectionCompleted());
    }
}

std::vector<Ref<DailyPuzzleWordRowModel>> MakeWordRows(
    const DailyPuzzleProgress& progress, GameLocale locale) {
    std::vector<Ref<DailyPuzzleWordRowModel>> rows;
    // The sizes are walked backwards, so they must be in ascending order for the longest words to
    // come first.
    for (int length : progress.AcceptedSizes | std::views::reverse) {
        auto& row = *rows.emplace_back(Make<DailyPuzzleWordRowModel>());
        while (row.NumCells() < length) row.Cells.push_back(Make<DailyPuzzleWordRowCellModel>());
        // A length without an entry has no words left to find.
        auto remaining = progress.RemainingWords.find(length);
        const int numRemaining =
            remaining == progress.RemainingWords.end() ? 0 : int(remaining->second.size());
        row.NumRequiredWords =
            int(std::ranges::count(progress.RequiredWords, size_t(length), &std::u16string::size));
        // With 3 required words and 1 remaining, 2 have been played. Both counters must be set
        // before UpdateCells, which compares them to decide between hints and the found word.
        row.NumRequiredWordsPlayed = row.NumRequiredWords - numRemaining;
        row.UpdateCells(progress, locale);
    }
    return rows;
}

std::vector<Ref<DailyPuzzleWordsGroupModel>> GroupWords(
    const OrderedMap<Text, int>& scores, GameLocale locale) {
    std::map<int, std::vector<Ref<DailyPuzzleLedgerWord>>, std::greater<>> wordsBySize;
    // The size is counted after letter groups are merged, so PERRO, with its RR as one letter,
    // lands among the words of 4.
    for (auto& [spelled, score] : scores) {
        // Letters such as the Spanish RR count as one.
        const int size =
            int(CodePoints(CharacterMappings::ConvertAllMultiCharacters(locale, spelled)).size());
        auto& word = *wordsBySize[size].emplace_back(Make<DailyPuzzleLedgerWord>());
        word.Word = ToDisplayedLetters(locale, spelled);
        word.Score = score;
    }
    std::vector<Ref<DailyPuzzleWordsGroupModel>> groups;
    for (auto& [size, words] : wordsBySize) {
        std::ranges::stable_sort(
            words, [](auto& a, auto& b) { return Culture::Current().Compare(a->Word, b->Word) < 0; });
        auto& group = *groups.emplace_back(Make<DailyPuzzleWordsGroupModel>());
        group.WordsSize = size;
        group.Words = std::move(words);
    }
    return groups;
}

// ---- The calendar ----

bool DailyPuzzleCalendarModel::IsExpired() const {
    return !IsFutureTime(EndDate);
}

bool DailyPuzzleCalendarModel::CanClaim(const DailyPuzzleCalendarRewardModel& reward) const {
    // The state is read last, because it is null until a calendar is loaded. Having exactly the
    // required number of pieces is enough.
    return !reward.IsClaimed && IsReady() && reward.RequiredPieces <= State->MonthlyPieces;
}

bool DailyPuzzleCalendarModel::AreAllRewardsClaimed() const {
    // This is also true for an empty list, such as after Clear, so IsReady has to tell that case
    // apart.
    return std::ranges::all_of(Rewards, [](auto& reward) { return reward->IsClaimed; });
}

// The state must not be null, since the rewards are compared with it. IsNew can be switched on by
// an answer from the server but not by a cached one, and no update switches it off; SetStale does
// that.
void DailyPuzzleCalendarModel::Update(
    const DailyPuzzleCalendarDto& dto, Ref<CalendarUserProfile> state, bool fromCache) {
    State = std::move(state);
    Rewards.clear();
    for (auto& offered : dto.Rewards) {
        auto& reward = *Rewards.emplace_back(Make<DailyPuzzleCalendarRewardModel>());
        // The position in the server's list, from 0, is the number under which claimed rewards are
        // recorded, so the order must be kept.
        reward.Index = int(Rewards.size()) - 1;
        reward.Rewards = HarbixRewardModel::CreateRewards(offered->Commodities);
        reward.RequiredPieces = offered->RequiredPieces;
        reward.IsClaimed = std::ranges::count(State->ClaimedCalendarRewardIndices, reward.Index) > 0;
    }
    // The calendar is new if the player hasn't earned anything this month.
    IsNew |= !fromCache && State->ClaimedCalendarRewardIndices.empty() && State->MonthlyPieces < 1;
    EndDate = dto.EndDate;
    BackgroundAsset = AssetConfig(dto.BackgroundAssetName, dto.BackgroundAssetBundleName);
    // Raised once, after all fields are set, so that observers don't see a half-updated calendar.
    RaiseChange();
}

// Raises no change, and leaves IsNew and the background as they were. Without a state, the model
// is no longer ready.
void DailyPuzzleCalendarModel::Clear() {
    State = nullptr;
    Rewards.clear();
    EndDate = {};
}

}
