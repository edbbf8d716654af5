/*
 * Runs the popup in which the player forms words on the wheel. A submitted word is played in the
 * puzzle service at once, while the screen catches up through animations: tiles move to a row,
 * then a score flies to the meter. Progress is therefore often ahead of what is shown, and
 * _pendingScores holds back the finale until the last score has landed. ShowDay is the way back in
 * step, rebuilding rows, hints and meter from the progress. Expiry, tutorials and the state of the
 * puzzle decide how the popup may close and what follows.
 */
#include "modes/daily_puzzle/play_popup.h"

#include "education/api/ftue_step.h"
#include "engine/random.h"
#include "framework/assets/api/lexaro_audio_config.h"
#include "framework/shell/api/popups_service.h"
#include "framework/shell/api/trigger_service.h"
#include "metagame/api/profile_model.h"
#include "modes/api/arena_service.h"
#include "modes/daily_puzzle/daily_puzzle_service.h"
#include "platform/foundation/common_service_factory.h"
#include "social/api/records/celebrations.h"

namespace Lexaro {

using enum EquationEnum;
using LexaroAudioConfig::PlaySound;

void DailyPuzzlePopupContent::Describe(PartFields& f) {
    PopupContent::Describe(f);
    PART_FIELDS(f, DailyPuzzlePopupContent, _wheel, _scoreMeter, _wordRows, _hint, _bonusMeter, _celebration,
        _confetti, _flyingHints, _flyingScores);
}

void DailyPuzzlePopupContent::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _bonusWordsMeter, _bonusWordMeterEnabled, _bonusMeterTooltipTitle,
        _bonusMeterTooltipDesc, _celebrationPhrase, _isSolved, _onHintTouch, _onInfoButtonTouch,
        _onWordLedgerTouch, _onWordLedgerTouchFromWordRow);
    PopupContent::Fields(binder);
}

// ---- Opening and closing ----

void DailyPuzzlePopupContent::ProcessConfig() {
    DailyPuzzlePopup::ProcessConfig();
    auto puzzle = TheDailyPuzzle();
    // The day, the language and the wheel's tiles must be in place before ShowDay, which reads the
    // first two.
    _day = puzzle->DayData();
    _locale = puzzle->CurrentLanguage;
    _wheel->Fill(puzzle->Tiles);
    ShowDay();
    On<DailyPuzzleWordSubmittedEvent>([this](auto& submitted) { OnWordSubmit(submitted); });
    // Words played by the command have no animations of their own, so the whole day is drawn
    // again.
    On<DailyPuzzleWordsCompletedEvent>([this](auto&) { ShowDay(); });
    On<LexaroProfileEvent>([this](auto&) { _hint->UpdateValues(); });
    // Changes the music now, because the next wheel may open before this popup is destroyed.
    On<DailyPuzzleClosedEvent>([](auto&) { Service<IMinigameMusic>()->PlayOutro(); });
    // The calendar is captured by value, so the handler doesn't depend on the local variable that
    // named it.
    On<DailyPuzzleExpiredEvent>([this, calendar = puzzle->CalendarData](auto&) {
        _hasExpired = true;
        // Asked now, because the next month's calendar may be loaded before this popup is closed.
        _hasMonthEnded = calendar->IsExpired();
        ShowExpiredPopup();
    });
    On<FtueStepEvent>([this](auto& tutorial) {
        // Expiry is ignored while a tutorial step is active. That is why it is checked again after
        // every tutorial event: the one that ends the tutorial can then close the popup.
        _isInFtue = tutorial.FtueStep && !tutorial.IsComplete;
        _wheel->SetLocked(_isInFtue);
        ShowExpiredPopup();
    });
    // There is no tutorial for the wheel by default, but designers can add one for this trigger.
    Service<ITriggerService>()->CheckTrigger(FtueSequences::DAILY_PUZZLE_POPUP, /*callback=*/nullptr,
        /*allowDynamic=*/false, /*ignoreRules=*/false);
    Service<IMinigameMusic>()->PlayIntro();
}

void DailyPuzzlePopupContent::OnEnabled() {
    // There is nothing to show until ProcessConfig has set the day.
    if (!_day) return;
    _confetti->SetActive(false);  // otherwise it would fall again
    // Catches up with what was skipped while the popup was inactive: ShowDay starts the finale
    // only in an active popup, ShowExpiredPopup closes only an active one, and a hint's answer is
    // not animated in an inactive one.
    After(0, [this] {
        ShowDay();
        ShowExpiredPopup();
    });
}

void DailyPuzzlePopupContent::OnDestroyed() {
    if (!_isVisitOver) Service<IMinigameMusic>()->PlayOutro();
    DailyPuzzlePopup::OnDestroyed();
}

void DailyPuzzlePopupContent::Cancel() {
    // The back key first takes back a typed word. Only if there is none does it go on to close the
    // popup.
    if (Input::WasBackKeyPressed() && _wheel->RemoveTypedWord()) return;
    // Between the last word and the moment when _isSolved is set, neither branch applies.
    // Cancelling then does nothing, so the finale can't be cut short.
    if (_isSolved) {
        Accept();
    } else if (!_day->Progress->IsDayCompleted()) {
        PopupContent::Cancel();
    }
}

void DailyPuzzlePopupContent::OnClose() {
    DailyPuzzlePopup::OnClose();
    auto puzzle = TheDailyPuzzle();
    if (_isVisitOver) return;
    const bool isSolved = _day->Progress->IsDayCompleted();
    // An expired, unsolved day leads to the mascot, and a day solved in time to the completed
    // screen. The rest, a day left unfinished or one solved but expired by now, counts as a plain
    // dismissal.
    if (_hasExpired && !isSolved) {
        return puzzle->ShowMascot(
            _hasMonthEnded ? GenericPopupType::MonthlyCalendarExpired : GenericPopupType::Expired);
    }
    if (isSolved && !_hasExpired) {
        puzzle->ShowDayCompleted();
    } else {
        puzzle->PopupDismissed();
    }
}

// Closes the popup if the day has expired, unless a tutorial is running. A player who has solved the puzzle
// may go on reading its words. If another popup covers this one, it closes first, and both can fade out.
void DailyPuzzlePopupContent::ShowExpiredPopup() {
    if (!_hasExpired || _isInFtue || _day->Progress->IsDayCompleted()) return;
    // If the popup is inactive nothing is lost, because _hasExpired stays set and OnEnabled asks
    // again.
    if (IsActiveAndEnabled() && !IsBeingClosed()) Accept();
}

// ---- Showing the day ----

void DailyPuzzlePopupContent::ShowDay() {
    auto& progress = *_day->Progress;
    const auto rows = MakeWordRows(progress, _locale);
    if (rows.size() > _wordRows.size()) Log::Error("Max amount of word rows already filled");
    // The number of row views is fixed. Views without a row are hidden, and rows beyond the last
    // view aren't shown, so a later FindRow can come back empty for their length.
    for (size_t i = 0; i < _wordRows.size(); ++i) {
        _wordRows[i]->node->SetActive(i < rows.size());
        if (i < rows.size()) _wordRows[i]->Bind(rows[i]);
    }
    _pendingScores = 0;
    // While the player holds a free hint the meter rests at empty, the same state in which
    // EarnFreeHint leaves it.
    _targetBonus = progress.Hints.HasFreebieHint() ? 0 : progress.BonusWordsMeterRange();
    SetOpacity(*_celebration, 0);
    UpdateHints();
    // _isSolved keeps the finale from playing again when a solved day is redrawn.
    if (progress.IsDayCompleted() && !_isSolved && IsActiveAndEnabled()) Start(CompleteDay());
}

void DailyPuzzlePopupContent::UpdateHints() {
    auto& progress = *_day->Progress;
    for (auto& row : _wordRows) {
        // A view that was never bound has no model.
        if (row->Model()) row->Model()->UpdateCells(progress, _locale);
    }
    const bool isHintFree = progress.Hints.IsHintFree();
    // The meter makes sense only while a hint can be used and still has to be earned.
    _bonusWordMeterEnabled.Set(progress.CanUseHint() && !isHintFree);
    _bonusMeterTooltipTitle.Set({isHintFree ? "PUZZLE_METER_FULL_TITLE" : "PUZZLE_METER_TITLE", ""});
    _bonusMeterTooltipDesc.Set({isHintFree ? "PUZZLE_METER_FULL_TEXT" : "PUZZLE_METER_TEXT", ""});
    _hint->UpdateValues();
}

void DailyPuzzlePopupContent::OnTick() {
    // Other methods only set _targetBonus. The shown value follows it here like a damped spring,
    // so a change of target never makes the meter jump.
    _bonusWordsMeter.Set(_shownBonus.StepTowards(_targetBonus, /*stiffness=*/120, /*damping=*/22));
}

// Returns null after logging if no row has this many cells, so callers have to check.
DailyPuzzleWordRowVM* DailyPuzzlePopupContent::FindRow(size_t cellsCount) const {
    auto row = std::ranges::find_if(
        _wordRows, [&](auto& row) { return row->Model() && row->Model()->Cells.size() == cellsCount; });
    if (row != _wordRows.end()) return row->Get();
    Log::Error(Concat("No row found with ", cellsCount, " cells!"));
    return nullptr;
}

// ---- Words ----

void DailyPuzzlePopupContent::OnWordSubmit(const DailyPuzzleWordSubmittedEvent& submitted) {
    static constexpr float BonusFlightSeconds = 0.45f;
    auto& progress = *_day->Progress;
    // Read before the word is played, because PlayWord changes the same progress object. Comparing
    // it with the later value shows whether this very word earned the hint.
    const bool hadFreeHint = progress.Hints.HasFreebieHint();
    const WordResult result =
        TheDailyPuzzle()->PlayWord(submitted.SelectedIndexes, submitted.WordResult.Word);
    const bool isRepeated = result.Result == SubmissionResult::DuplicatedWord;

    // A duplicate's result doesn't say which kind of word it was, so the progress is asked.
    const bool isRequired = result.IsRequired() || (isRepeated && progress.IsRequiredWord(result.Word));
    if (isRequired) {
        // Rows are matched by the number of tiles, not by the length of the spelled word, which
        // can differ where one tile stands for several letters.
        auto* row = FindRow(submitted.SelectedIndexes.size());
        if (row && isRepeated) {
            row->RaiseDuplicatedWord();
        } else if (row) {
            ProcessRequiredWord(*row, result.Score);
        } else if (!isRepeated) {
            // No row can show the word, but its score counts.
            ++_pendingScores;
            // This takes back the increment just made, so the count ends where it began, and the
            // check for a completed day still runs.
            FlyingScoreReached(result.Score);
        }
    } else if (isRepeated) {
        Start(Bump(_bonusMeter));
    } else if (result.IsCorrect()) {
        const bool earnsHint = !hadFreeHint && progress.Hints.HasFreebieHint();
        // The progress is read again after the delay, so the meter moves to the current value even
        // if more words were played meanwhile. If a free hint was already held, the meter only
        // bumps.
        After(BonusFlightSeconds, [this, earnsHint] {
            Start(Bump(_bonusMeter));
            if (earnsHint) {
                Start(EarnFreeHint());
            } else if (!_day->Progress->Hints.HasFreebieHint()) {
                _targetBonus = _day->Progress->BonusWordsMeterRange();
            }
        });
    }
}

void DailyPuzzlePopupContent::ProcessRequiredWord(DailyPuzzleWordRowVM& row, int score) {
    // Counted before the animation starts, so that an earlier score landing meanwhile can't set
    // off the finale.
    ++_pendingScores;
    // Both callbacks keep a reference to the row view, so the views must outlive the animations.
    _wheel->MoveTilesToRow(row.Cells(), [this, &row, score] {
        PlaySound(LexaroAudioType::TileDrop);
        // The word joins the row's list when its tiles drop, but the row's counter waits for the
        // score to land.
        UpdateHints();
        _flyingScores->Launch({.Letter = Concat('+', score),
                                  .Start = row.Counter().Place().WorldPosition(),
                                  .Target = &_scoreMeter->ScoreNode(),
                                  .InitialScale = 1.3f,
                                  .FinalScale = 0.7f,
                                  .InitialDelay = 0.1f},
            [this, &row, score] {
                // The counter must rise before the second UpdateHints, since the row switches from
                // hints to the found word only when the counter is complete.
                row.Model()->IncreaseNumRequiredWordsPlayed();
                UpdateHints();
                FlyingScoreReached(score);
            });
    });
    if (!_day->WordCelebrationsConfig) return;
    for (auto& band : _day->WordCelebrationsConfig->Configuration) {
        // A missing bound is replaced by the score itself and so always holds. For a band from 10
        // without a maximum, a score of 14 passes as 14 >= 10 and 14 <= 14.
        const bool isInRange =
            score >= band->ScoreRangeMin.value_or(score) && score <= band->ScoreRangeMax.value_or(score);
        // A band without phrases is passed over, so a later band that also fits may still supply
        // one. The first that does ends the search, and one word gets one phrase at most.
        if (!isInRange || band->Phrases.empty()) continue;
        const int index = Random::Range(0, int(band->Phrases.size()));
        Start(Celebrate(band->Phrases[size_t(index)]));
        break;
    }
}

void DailyPuzzlePopupContent::FlyingScoreReached(int score) {
    _scoreMeter->AddScore(score);
    --_pendingScores;
    // The progress may be complete while scores are in flight. With two on their way, the first
    // landing leaves 1 and nothing happens; the second leaves 0 and starts the finale.
    if (_pendingScores == 0 && _day->Progress->IsDayCompleted()) Start(CompleteDay());
}

// Shows a phrase where the formed word was. The phrase is hidden as soon as the player forms the next word.
Routine DailyPuzzlePopupContent::Celebrate(Text phrase) {
    // The wheel is checked at each step of the animation, not just at the start. Values above 1
    // have to count as opaque: BackEaseOut overshoots, and (1 - t) * 5 stays above 1 until t =
    // 0.8, then gives 0.5 at 0.9.
    auto setAlpha = [this](
                        float alpha) { SetOpacity(*_celebration, _wheel->IsWordBeingFormed() ? 0 : alpha); };
    _celebrationPhrase.Set({phrase, phrase});
    co_await Seconds(0.15);
    co_await Animate(0.25f, BackEaseOut, [this, setAlpha](float t) {
        SetScale(*_celebration, t);
        setAlpha(t);
    });
    // The phrase stays, and fades away in the last fifth of this second.
    co_await Animate(1, Linear, [setAlpha](float t) { setAlpha((1 - t) * 5); });
}

Routine DailyPuzzlePopupContent::EarnFreeHint() {
    // The meter fills up first, and drains only as the hint leaves it for the button. UpdateHints
    // waits for the landing.
    _targetBonus = 1;
    co_await Seconds(0.4);
    _targetBonus = 0;
    _flyingHints->Launch(
        {.Letter = "", .Start = _bonusMeter->Place().WorldPosition(), .Target = _hint->node}, [this] {
            PlaySound(LexaroAudioType::NewTile);
            Start(Bump(_hint->node, 0.35f));
            UpdateHints();
        });
}

Routine DailyPuzzlePopupContent::CompleteDay() {
    // The wheel is locked first, so no further words can be formed during the two seconds before
    // the puzzle counts as solved on screen.
    _wheel->SetLocked(true);
    _scoreMeter->CollectLastPiece();
    _confetti->SetActive(true);
    PlayNamedSound("match_won");
    co_await Seconds(2);
    _isSolved.Set(true);
}

// ---- Buttons ----

void DailyPuzzlePopupContent::OnHintTouch() {
    if (_wheel->IsBusy()) return;
    if (_day->Progress->CanUseHint()) {
        TheDailyPuzzle()->UseHint({this, &DailyPuzzlePopupContent::OnHintUsedResponse});
    } else {
        Start(Bump(_hint->node, -0.15f));
    }
}

void DailyPuzzlePopupContent::OnHintUsedResponse(DailyPuzzleHintResult result) {
    if (result == DailyPuzzleHintResult::NO_INTERNET_CONNECTION) {
        TheDailyPuzzle()->ShowMascot(GenericPopupType::NoConnection);
    }
    // The answer can arrive when the popup is covered or closing. The hint is already part of the
    // progress then, and OnEnabled draws it if the popup comes back.
    if (result != DailyPuzzleHintResult::SUCCESS || !IsActiveAndEnabled()) return;
    auto& progress = *_day->Progress;
    _targetBonus = progress.BonusWordsMeterRange();
    // Only the button is refreshed now. A full UpdateHints would reveal the letter before the
    // flying hint reaches its cell.
    _hint->UpdateValues();
    auto* row = FindRow(progress.Hints.ActiveHintWords.back().size());
    if (!row) return;
    // The newest hinted word is the last in the list, and the index points to the letter just
    // revealed: with an index of 2, the hint flies to the third cell.
    auto cell = row->Cells().at(size_t(progress.Hints.CurrentHintWordIndex));
    _flyingHints->Launch({.Letter = "", .Start = _hint->Place()->WorldPosition(), .Target = cell}, [this] {
        PlaySound(LexaroAudioType::NewTile);
        UpdateHints();
    });
}

void DailyPuzzlePopupContent::OnInfoButtonTouch() {
    if (!_wheel->IsBusy()) {
        Service<IPopupsService>()->OpenPopup(Make<DailyPuzzleHowToPlayPopupContent::Config>());
    }
}

void DailyPuzzlePopupContent::OnWordLedgerTouch(bool showsBonusWords) {
    // Before the puzzle is solved, a busy wheel blocks the ledger; afterwards its state no longer
    // matters.
    if (!_hasExpired && (_isSolved || !_wheel->IsBusy())) {
        Service<IPopupsService>()->OpenPopup(
            Make<DailyPuzzleWordLedgerPopupContent::Config>(showsBonusWords));
    }
}

}
