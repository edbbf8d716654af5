// The screen on which the day's puzzle is played. It plays the words of the wheel, and sends what they bring to its place.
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
    void Cancel() override;  // not while it celebrates
    void OnClose() override;
    void OnDestroyed() override;

private:
    void Fields(ObservableBinder& binder) override;
    void OnEnabled() override;
    void OnTick() override;
    void ShowDay();
    void ShowMarks();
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
    Observable<bool> _isSolved;  // all is found and celebrated: the words stay to be read until he goes on
    Observable<Action<>> _onHintTouch{{this, &DailyPuzzlePopupContent::OnHintTouch}};
    Observable<Action<>> _onInfoButtonTouch{{this, &DailyPuzzlePopupContent::OnInfoButtonTouch}};
    Observable<Action<>> _onWordLedgerTouch{[this] { OnWordLedgerTouch(true); }},
        _onWordLedgerTouchFromWordRow{[this] { OnWordLedgerTouch(false); }};

    Ref<DailyPuzzleDataParcel> _day;  // also when the service has gone on to the next
    GameLocale _locale{};
    int _wordsUnderWay = 0;  // to the score
    float _bonusAim = 0;
    Spring _bonusShown;
    bool _isInFtue = false, _hasExpired = false, _hasMonthEnded = false;
};

}
