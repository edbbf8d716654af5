// The models that the daily puzzle's screens show, and the events that these screens exchange.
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
    float DeselectDelay = 0;  // seconds for which the tile stays lit

    bool IsSelected() const { return SelectedState == DailyPuzzleTileVisualState::SELECTED; }
    void Select();
    void Unselect(float delay);
};

struct WordResult {
    Text Word = "";
    int Score = 0;
    SubmissionResult Result = SubmissionResult::InvalidWord;

    bool IsRequired() const {
        return Result == SubmissionResult::RequiredWord || Result == SubmissionResult::RequiredPremiumWord;
    }
    bool IsCorrect() const { return IsRequired() || Result == SubmissionResult::BonusWord; }
};

struct DailyPuzzleWordUpdatedEvent : SingletonEvent<DailyPuzzleWordUpdatedEvent> {
    ::Lexaro::WordResult WordResult{};
};

struct DailyPuzzleWordSubmittedEvent : SingletonEvent<DailyPuzzleWordSubmittedEvent> {
    ::Lexaro::WordResult WordResult;
    std::vector<int> SelectedIndexes;
};

// A console command has played all words that were missing.
struct DailyPuzzleWordsCompletedEvent : SingletonEvent<DailyPuzzleWordsCompletedEvent> {};

// ---- Required words ----

struct DailyPuzzleWordRowCellModel : ModelBase {
    PremiumTileType TileType{};
    Text HintLetter;
    int HintScore = 0;
    bool IsFound = false;  // HintLetter belongs to a found word, and isn't a hint

    bool IsHinted() const { return !HintLetter.Empty(); }
    void SetHint(Text letter, int score, bool isFound = false);  // a null letter removes the hint
    void SetTileType(PremiumTileType type);
};

// The required words of one length.
struct DailyPuzzleWordRowModel : ModelBase {
    std::vector<Ref<DailyPuzzleWordRowCellModel>> Cells;
    int NumRequiredWords = 0, NumRequiredWordsPlayed = 0;
    Text FoundWords = "";

    int NumCells() const { return int(Cells.size()); }
    bool SectionCompleted() const { return NumRequiredWordsPlayed == NumRequiredWords; }
    void IncreaseNumRequiredWordsPlayed() {
        ++NumRequiredWordsPlayed;
        RaiseChange();
    }
    // Updates FoundWords and the cells. They show hints and the premium tile, or the word that was found last
    // if no word of this length is missing.
    void UpdateCells(const DailyPuzzleProgress& progress, GameLocale locale);
};

// The row with the longest words comes first.
std::vector<Ref<DailyPuzzleWordRowModel>> MakeWordRows(
    const DailyPuzzleProgress& progress, GameLocale locale);

struct DailyPuzzleLedgerWord : Object {
    Text Word;
    int Score = 0;  // 0 if the player hasn't found the word
};

struct DailyPuzzleWordsGroupModel : Object {
    int WordsSize = 0;
    std::vector<Ref<DailyPuzzleLedgerWord>> Words;  // in alphabetical order
};

// The group with the longest words comes first.
std::vector<Ref<DailyPuzzleWordsGroupModel>> GroupWords(
    const OrderedMap<Text, int>& scores, GameLocale locale);

// Converts the game's spelling of letters to the one that players read, in capitals.
Text ToDisplayedLetters(GameLocale locale, std::string_view letters);

// ---- The calendar ----

struct DailyPuzzleCalendarRewardModel : ModelBase {
    int Index = 0;
    std::vector<Ref<HarbixRewardModel>> Rewards;
    int RequiredPieces = 0;
    bool IsClaimed = false;

    void Claim() {
        IsClaimed = true;
        RaiseChange();
    }
};

struct DailyPuzzleCalendarModel : ModelBase {
    // The player's pieces and claimed rewards, or null while no calendar is loaded. The calendar provider
    // updates this object when they change.
    Ref<CalendarUserProfile> State;
    bool IsNew = false;  // the player hasn't looked at this month's calendar yet
    std::vector<Ref<DailyPuzzleCalendarRewardModel>> Rewards;
    DateTime EndDate;
    AssetConfig BackgroundAsset;  // changes with the season

    bool IsReady() const { return State != nullptr; }
    bool IsExpired() const;
    bool CanClaim(const DailyPuzzleCalendarRewardModel& reward) const;
    bool AreAllRewardsClaimed() const;

    void Update(const DailyPuzzleCalendarDto& dto, Ref<CalendarUserProfile> state, bool fromCache);
    void SetStale() {
        IsNew = false;
        RaiseChange();
    }
    void Clear();
};

struct DailyPuzzleCalendarRewardClaimedEvent : SingletonEvent<DailyPuzzleCalendarRewardClaimedEvent> {
    Ref<DailyPuzzleCalendarRewardModel> Reward;
};

struct DailyPuzzleCalendarCompletedEvent : SingletonEvent<DailyPuzzleCalendarCompletedEvent> {};

}
