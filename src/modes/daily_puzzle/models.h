// What the screens of the daily puzzle show, and what they tell each other.
#pragma once
#include "framework/assets/api/asset_config.h"
#include "framework/mvvm/model_base.h"
#include "framework/mvvm/singleton_event.h"
#include "rules/modes/api/records/daily_puzzle.h"
#include "rules/modes/api/enums/puzzles.h"

namespace Lexaro {

struct HarbixRewardModel;

// ---- The wheel ----

enum class DailyPuzzleTileVisualState : int32_t { UNSELECTED, SELECTED };

struct DailyPuzzleTileModel : ModelBase {
    int Index = 0;  // among the day's tiles
    Text Letter, UpperCaseLetter;
    int Score = 0;
    int PositionIndex = 0;  // on the wheel, clockwise from the top
    DailyPuzzleTileVisualState SelectedState{};
    float DeselectDelay = 0;

    bool IsSelected() const { return SelectedState == DailyPuzzleTileVisualState::SELECTED; }
    void Select();
    void Unselect(float delay);
};

struct WordResult {
    Text Word = "";
    int Score = 0;
    SubmissionResult Result = SubmissionResult::InvalidWord;

    bool IsCorrect() const { return Result >= SubmissionResult::BonusWord; }
    bool IsRequired() const { return Result >= SubmissionResult::RequiredWord; }
};

struct DailyPuzzleWordUpdatedEvent : SingletonEvent<DailyPuzzleWordUpdatedEvent> {
    ::Lexaro::WordResult WordResult{};
};

struct DailyPuzzleWordSubmittedEvent : SingletonEvent<DailyPuzzleWordSubmittedEvent> {
    ::Lexaro::WordResult WordResult;
    std::vector<int> SelectedIndexes;
};

struct DailyPuzzleWordsCompletedEvent : SingletonEvent<DailyPuzzleWordsCompletedEvent> {};  // by the console

// ---- The words that are asked for ----

struct DailyPuzzleWordRowCellModel : ModelBase {
    PremiumTileType TileType{};
    Text HintLetter;
    int HintScore = 0;
    bool IsFound = false;  // no hint, then, but a letter of the last word that was found

    bool IsHinted() const { return !HintLetter.Empty(); }
    void SetHint(Text letter, int score, bool isFound = false);  // none takes it away
    void SetTileType(PremiumTileType type);
};

// All words of one length.
struct DailyPuzzleWordRowModel : ModelBase {
    std::vector<Ref<DailyPuzzleWordRowCellModel>> Cells;
    int NumRequiredWords = 0, NumRequiredWordsPlayed = 0;
    Text FoundWords = "";

    int NumCells() const { return int(Cells.size()); }
    bool SectionCompleted() const { return NumRequiredWordsPlayed == NumRequiredWords; }
    void IncreaseNumRequiredWordsPlayed() { ++NumRequiredWordsPlayed, RaiseChange(); }
    // The words found; in its cells the hints and the premium that it has now, or the last word once all are found.
    void ShowMarks(const DailyPuzzleProgress& progress, GameLocale locale);
};

// the longest first
std::vector<Ref<DailyPuzzleWordRowModel>> MakeWordRows(
    const DailyPuzzleProgress& progress, GameLocale locale);

struct DailyPuzzleLedgerWord : Object {
    Text Word;
    int Score = 0;  // 0: not found yet
};

struct DailyPuzzleWordsGroupModel : Object {
    int WordsSize = 0;
    std::vector<Ref<DailyPuzzleLedgerWord>> Words;  // by the alphabet
};

// the longest first
std::vector<Ref<DailyPuzzleWordsGroupModel>> GroupWords(
    const OrderedMap<Text, int>& scores, GameLocale locale);

Text AsShown(GameLocale locale, std::string_view letters);  // in capitals

// ---- The calendar ----

struct DailyPuzzleCalendarRewardModel : ModelBase {
    int Index = 0;
    std::vector<Ref<HarbixRewardModel>> Rewards;
    int RequiredPieces = 0;
    bool IsClaimed = false;

    void Claim() { IsClaimed = true, RaiseChange(); }
};

struct DailyPuzzleCalendarModel : ModelBase {
    Ref<CalendarUserProfile> State;  // the one that is kept: pieces that are added there are here at once
    bool IsNew = false;  // nobody has looked at it yet
    std::vector<Ref<DailyPuzzleCalendarRewardModel>> Rewards;
    DateTime EndDate;
    AssetConfig BackgroundAsset;  // the month's own

    bool IsReady() const { return State != nullptr; }
    bool IsExpired() const;
    bool CanClaim(const DailyPuzzleCalendarRewardModel& reward) const;
    bool AreAllRewardsClaimed() const;

    void Update(const DailyPuzzleCalendarDto& dto, Ref<CalendarUserProfile> state, bool fromCache);
    void SetStale() { IsNew = false, RaiseChange(); }
    void Clear();
};

struct DailyPuzzleCalendarRewardClaimedEvent : SingletonEvent<DailyPuzzleCalendarRewardClaimedEvent> {
    Ref<DailyPuzzleCalendarRewardModel> Reward;
};

struct DailyPuzzleCalendarCompletedEvent : SingletonEvent<DailyPuzzleCalendarCompletedEvent> {};

}
