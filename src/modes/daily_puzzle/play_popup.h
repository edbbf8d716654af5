// The screen on which the player solves the day's puzzle. It plays the words that are formed on the wheel,
// and animates what they earn.
#pragma once
#include "modes/daily_puzzle/popups.h"
#include "modes/daily_puzzle/progress_views.h"
#include "modes/daily_puzzle/wheel.h"
#include "rules/play/api/records/puzzle_boost_actions.h"

namespace Lexaro {

class DailyPuzzlePopupContent final : public DailyPuzzlePopup {
public:
    struct Config : PopupConfig {
        Config() : PopupConfig("DailyPuzzlePopupContent", POPUPS_BUNDLE) {}
    };

    static void Describe(PartFields& f);
    void ProcessConfig() override;
    void Cancel() override;  // does nothing while the solved day is being celebrated
    void OnClose() override;
    void OnDestroyed() override;

private:
    void Fields(ObservableBinder& binder) override;
    void OnEnabled() override;
    void OnTick() override;
    void ShowDay();
    void UpdateHints();  // updates hints, the premium tile and the meter that earns free hints
    DailyPuzzleWordRowVM* FindRow(size_t cellsCount) const;

    void OnWordSubmit(const DailyPuzzleWordSubmittedEvent& submitted);
    void ProcessRequiredWord(DailyPuzzleWordRowVM& row, int score);
    void FlyingScoreReached(int score);
    Routine Celebrate(Text phrase);
    Routine EarnFreeHint();
    Routine CompleteDay();

    void OnHintTouch();
    void OnHintUsedResponse(DailyPuzzleHintResult result);
    void OnInfoButtonTouch();
    void OnWordLedgerTouch(bool showsBonusWords);
    void ShowExpiredPopup();

    Weak<DailyPuzzleWheelVM> _wheel;
    Weak<DailyPuzzleScoreMeterVM> _scoreMeter;
    std::vector<Weak<DailyPuzzleWordRowVM>> _wordRows;  // the longest words first
    Weak<DailyPuzzleHintVM> _hint;
    Weak<Node> _bonusMeter, _celebration, _confetti;
    Weak<DailyPuzzleFlights> _flyingHints, _flyingScores;

    Observable<float> _bonusWordsMeter;
    Observable<bool> _bonusWordMeterEnabled;
    Observable<LocalizableString> _bonusMeterTooltipTitle, _bonusMeterTooltipDesc;
    Observable<LocalizableString> _celebrationPhrase;
    // The celebration is over. The player can read the words until tapping the button that leads on.
    Observable<bool> _isSolved;
    Observable<Action<>> _onHintTouch{{this, &DailyPuzzlePopupContent::OnHintTouch}};
    Observable<Action<>> _onInfoButtonTouch{{this, &DailyPuzzlePopupContent::OnInfoButtonTouch}};
    Observable<Action<>> _onWordLedgerTouch{[this] { OnWordLedgerTouch(true); }};
    Observable<Action<>> _onWordLedgerTouchFromWordRow{[this] { OnWordLedgerTouch(false); }};

    Ref<DailyPuzzleDataParcel> _day;  // kept when the service has moved on to the next day
    GameLocale _locale{};
    int _pendingScores = 0;  // found words whose score is still flying to the score meter
    float _targetBonus = 0;  // what the bonus meter should show, from 0 to 1
    Spring _shownBonus;  // what it shows now
    bool _isInFtue = false, _hasExpired = false, _hasMonthEnded = false;
};

}
