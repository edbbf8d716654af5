// The popups of the daily puzzle, except the wheel itself (play_popup.h).
#pragma once
#include "app/games/start/game_language_popup.h"
#include "framework/assets/api/localizable_string.h"
#include "framework/mvvm/observable_list.h"
#include "framework/mvvm/view_model.h"
#include "framework/shell/api/popup_content.h"
#include "modes/daily_puzzle/models.h"

namespace Lexaro {

inline constexpr const char* POPUPS_BUNDLE = "gamemodes/dailypuzzle.ab";

// A popup that closes by itself when a DailyPuzzleClosedEvent ends the visit.
class DailyPuzzlePopup : public PopupContent {
public:
    void ProcessConfig() override;
    void OnClose() override;

protected:
    template <class Event>
    void On(Function<void(const Event&)> handler) {
        _connections += DomainEvents::RegisterDomainEventHandler<Event>(std::move(handler));
    }
    void CloseEvenIfCovered();  // closes the popup, even if another one covers it

    bool _isVisitOver = false;  // a DailyPuzzleClosedEvent has been raised

private:
    Connections _connections;
};

// ---- Messages ----

// A popup that leads on to something else: however the player closes it, the config's OnClose is called.
class DailyPuzzlePrompt : public PopupContent {
public:
    struct Config : PopupConfig {
        Action<> OnClose;
        Config(Text asset, Action<> onClose)
            : PopupConfig(std::move(asset), POPUPS_BUNDLE), OnClose(std::move(onClose)) {}
    };

    void OnClose() override;
};

enum class GenericPopupType : int32_t {
    Unknown,
    MonthlyCalendarCompleted,
    MonthlyCalendarFinished,
    MonthlyCalendarComingUp,
    Reward,
    Expired,
    DayCompleted,
    NoConnection,
    InboxReward,
    MonthlyCalendarExpired,
    LastDayCompleted,
};
ENUM_NAMES(GenericPopupType, Unknown, MonthlyCalendarCompleted, MonthlyCalendarFinished,
    MonthlyCalendarComingUp, Reward, Expired, DayCompleted, NoConnection, InboxReward, MonthlyCalendarExpired,
    LastDayCompleted)

class DailyPuzzleGenericMascotPopupContent final : public DailyPuzzlePrompt {
public:
    struct Config : DailyPuzzlePrompt::Config {
        GenericPopupType Type;
        DateTime NewPuzzleDate;
        int ChestIndex = -1;  // the daily point chest that pays twice, from 0; -1 for none
        Config(GenericPopupType type, DateTime newPuzzleDate, Action<> onClose)
            : DailyPuzzlePrompt::Config("DailyPuzzleGenericMascotPopupContent", std::move(onClose)),
              Type(type),
              NewPuzzleDate(newPuzzleDate) {}
    };

    void ProcessConfig() override;

private:
    void Fields(ObservableBinder& binder) override;

    Observable<GenericPopupType> _type;
    Observable<DateTime> _newPuzzleDate;
    Observable<Ref<AssetConfig>> _chestSprite;
    Observable<Text> _chestIndex;
};

// A title that closes by itself after a moment. A click closes it at once.
class DailyPuzzleTitle final : public DailyPuzzlePrompt {
public:
    void OnIntroComplete() override;

private:
    void OnTick() override;

    std::optional<float> _secondsLeft;  // empty until the intro animation has ended
};

class DailyPuzzleIntroPopup final : public DailyPuzzlePrompt {
public:
    struct Config : DailyPuzzlePrompt::Config {
        explicit Config(Action<> onClose)
            : DailyPuzzlePrompt::Config("DailyPuzzle_IntroScreen_PopupContent", std::move(onClose)) {}
    };

    void ProcessConfig() override;

private:
    void Fields(ObservableBinder& binder) override;

    Observable<Text> _today;
    Observable<int> _numRequiredWords;
    Observable<bool> _isNewCalendar;
};

// The rules of the puzzle, on a single page.
struct DailyPuzzleHowToPlayPopupContent final : DailyPuzzlePopup {
    struct Config : PopupConfig {
        Config() : PopupConfig("DailyPuzzle_HowToPlay_PopupContent", POPUPS_BUNDLE) {}
    };
};

// ---- Found words ----

class DailyPuzzleWordLedgerPopupContent final : public DailyPuzzlePopup {
public:
    struct Config : PopupConfig {
        bool DisplayBonusWordsTab;
        explicit Config(bool displayBonusWordsTab)
            : PopupConfig("DailyPuzzleWordLedgerPopupContent", POPUPS_BUNDLE),
              DisplayBonusWordsTab(displayBonusWordsTab) {}
    };

    void ProcessConfig() override;

private:
    void Fields(ObservableBinder& binder) override;

    Observable<bool> _isInRequiredWordsView;
    ObservableList<Ref<DailyPuzzleWordsGroupModel>> _requiredWords, _bonusWords;
    Observable<int> _totalRequiredWordsScore;
    Observable<Action<>> _showRequiredWords{[this] { _isInRequiredWordsView.Set(true); }};
    Observable<Action<>> _showBonusWords{[this] { _isInRequiredWordsView.Set(false); }};
};

class DailyPuzzleWordsGroupVM final : public ViewModel<DailyPuzzleWordsGroupModel> {
    void Fields(ObservableBinder& binder) override;
    void OnModelBind() override;

    Observable<int> _wordsSize;
    ObservableList<Ref<DailyPuzzleLedgerWord>> _wordsList;
};

class DailyPuzzleWordsLedgerRowVM final : public ViewModel<DailyPuzzleLedgerWord> {
    void Fields(ObservableBinder& binder) override;
    void OnModelBind() override;

    Observable<Text> _word, _score;
};

// ---- The calendar ----

class DailyPuzzleCalendarPopupContent final : public DailyPuzzlePopup {
public:
    struct Config : DailyPuzzlePrompt::Config {
        explicit Config(Action<> onClose)
            : DailyPuzzlePrompt::Config("DailyPuzzleCalendarPopupContent", std::move(onClose)) {}
    };
    enum class PuzzleState : int32_t { ONGOING, DAY_COMPLETED, LAST_DAY_COMPLETED };

    static void Describe(PartFields& f);
    void ProcessConfig() override;
    void OnClose() override;

private:
    void Fields(ObservableBinder& binder) override;
    void OnDisabled() override { _isCelebrating.Set(false); }  // so that the confetti falls only once

    Weak<Node> _rewardRows;  // contains the views of the rewards, in their order
    Observable<PuzzleState> _puzzleState;
    Observable<DateTime> _endDate, _newPuzzleDate;
    Observable<Ref<AssetConfig>> _background;
    Observable<int> _piecesCount;
    Observable<bool> _areAllRewardsClaimed;
    Observable<bool> _isCelebrating;  // the player has just claimed the last reward
    bool _calendarJustCompleted = false;
    bool _hasExpired = false;
};

class DailyPuzzleCalendarRewardVM final : public ViewModel<DailyPuzzleCalendarRewardModel> {
public:
    enum class ClaimState : int32_t { LOCKED, READY_TO_CLAIM, CLAIMED };

private:
    void Fields(ObservableBinder& binder) override;
    void OnModelUpdate() override;
    void OnButtonTouch();

    Observable<ClaimState> _claimState;
    Observable<Ref<AssetConfig>> _rewardAsset;
    Observable<Text> _rewardQuantity;
    Observable<int> _requiredPieces;
    Observable<Action<>> _onButtonTouch{{this, &DailyPuzzleCalendarRewardVM::OnButtonTouch}};
};

// ---- Languages ----

// The base of popups that show a language. The player can make it the default for future puzzles.
class DailyPuzzleLanguagePopup : public PopupContent {
protected:
    void Fields(ObservableBinder& binder) override;
    void SaveLanguage();

    Observable<GameLocale> _currentLocale;
    Observable<bool> _setDefaultLanguage{true};

private:
    Observable<Action<>> _onToggleDefaultLanguageTouch{
        [this] { _setDefaultLanguage.Set(!_setDefaultLanguage); }};
};

class DailyPuzzleCurrentLanguagePopupContent final : public DailyPuzzleLanguagePopup {
public:
    struct Config : PopupConfig {
        Config() : PopupConfig("DailyPuzzleCurrentLanguagePopupContent", POPUPS_BUNDLE) {}
    };

    void ProcessConfig() override;
    void Settle() override { SaveLanguage(); }

private:
    void Fields(ObservableBinder& binder) override;

    ObservableList<Ref<Object>> _dictionaryInfos;
};

class DailyPuzzleLanguageSelectionPopupContent final : public DailyPuzzleLanguagePopup {
public:
    struct Config : PopupConfig {
        Action<GameLocale> Handler;
        explicit Config(Action<GameLocale> handler)
            : PopupConfig("DailyPuzzleLanguagePopupContent", POPUPS_BUNDLE), Handler(std::move(handler)) {}
    };

    void ProcessConfig() override;
    void OnOutroAfterAcceptComplete() override;

private:
    void Fields(ObservableBinder& binder) override;
    void SelectLanguage(GameLocale locale);

    ObservableList<Ref<GameLocaleModel>> _dictionariesAvailability;
};

}
