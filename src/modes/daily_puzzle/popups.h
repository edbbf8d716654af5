// The popups around the daily puzzle.
#pragma once
#include "app/games/start/game_language_popup.h"
#include "framework/assets/api/localizable_string.h"
#include "framework/mvvm/observable_list.h"
#include "framework/mvvm/view_model.h"
#include "framework/shell/api/popup_content.h"
#include "modes/daily_puzzle/models.h"

namespace Lexaro {

inline constexpr const char* POPUPS_BUNDLE = "gamemodes/dailypuzzle.ab";

// One that goes when the visit is ended for it.
class DailyPuzzlePopup : public PopupContent {
public:
    void ProcessConfig() override;
    void OnClose() override;

protected:
    template <class Event>
    void On(Function<void(const Event&)> handler) {
        _connections += DomainEvents::RegisterDomainEventHandler<Event>(std::move(handler));
    }
    void Leave();  // also from under another popup

    bool WasEnded = false;

private:
    Connections _connections;
};

// ---- Messages ----

// However it is closed, something follows.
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
        int ChestIndex = -1;  // of the day's point chests, the one that pays twice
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

// There is nothing to read in it: it goes by itself, with a click at once.
class DailyPuzzleTitle final : public DailyPuzzlePrompt {
public:
    void OnIntroComplete() override;

private:
    void OnTick() override;

    std::optional<float> _secondsLeft;  // none before it has come in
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

// All its steps are seen at once.
struct DailyPuzzleHowToPlayPopupContent final : DailyPuzzlePopup {
    struct Config : PopupConfig {
        Config() : PopupConfig("DailyPuzzle_HowToPlay_PopupContent", POPUPS_BUNDLE) {}
    };
};

// ---- The words found ----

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

    Weak<Node> _rewardRows;  // the rewards fill them in order
    Observable<PuzzleState> _puzzleState;
    Observable<DateTime> _endDate, _newPuzzleDate;
    Observable<Ref<AssetConfig>> _background;
    Observable<int> _piecesCount;
    Observable<bool> _calendarJustCompleted;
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

// The player may keep the one that it shows for the days to come.
class DailyPuzzleLanguagePopup : public PopupContent {
protected:
    void Fields(ObservableBinder& binder) override;
    void KeepLanguage() const;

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
    void Settle() override { KeepLanguage(); }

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
    void Select(GameLocale locale);

    ObservableList<Ref<GameLocaleModel>> _dictionariesAvailability;
};

}
