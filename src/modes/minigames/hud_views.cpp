// The views of what both minigames show around their tiles. The models are in hud_models.h.
#include "engine/canvas.h"
#include "engine/label.h"
#include "engine/layout.h"
#include "engine/scroll_rect.h"
#include "engine/template.h"
#include "framework/assets/api/lexaro_audio_config.h"
#include "framework/assets/api/localizable_string.h"
#include "framework/binders/screen_follower.h"
#include "framework/mvvm/client_events.h"
#include "framework/mvvm/time_texts.h"
#include "framework/mvvm/view_model.h"
#include "match/hud/timer_vm.h"
#include "metagame/api/commodity_service.h"
#include "metagame/api/profile_service.h"
#include "modes/api/game_type_logo.h"
#include "modes/api/minigame_boost_model.h"
#include "modes/minigames/hud_models.h"
#include "modes/minigames/register.h"
#include "modes/shared/motion.h"
#include "platform/foundation/clock.h"

namespace Lexaro {

enum class TimerStates : int32_t { IDLE = 0, NORMAL = 1, LOW = 2, ALMOST_DEPLETED = 3, OVER = 4 };
ENUM_NAMES(TimerStates, IDLE, NORMAL, LOW, ALMOST_DEPLETED, OVER)

enum class MinigameWordState : int32_t { FORMING = 0, CORRECT = 1, REFUSED = 2 };
ENUM_NAMES(MinigameWordState, FORMING, CORRECT, REFUSED)

namespace {

using enum EquationEnum;
using LexaroAudioConfig::PlaySound;

Text Localized(const Text& key) {
    return LocalizableString{key, key}.Localize();
}

constexpr float PopInSeconds = 0.28f;

// Fades the node in while its scale changes from `initialScale` to 1.
Routine PopIn(Weak<Node> node, float initialScale) {
    return Animate(PopInSeconds, BackEaseOut, [=](float t) {
        SetScale(*node, Lerp(initialScale, 1, t));
        SetOpacity(*node, 2 * t);
    });
}

class MinigameHeaderVM final : public ViewModel<MinigameHeaderModel> {
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _title, _locale, _gems, _headerBackground, _backButton);
        ViewModel::Fields(binder);
    }
    void OnModelBind() override {
        ViewModel::OnModelBind();
        _title.Set({Model()->Title, ""});
        _locale.Set(Model()->Locale);
        _headerBackground.Set(Model()->Background);
        _backButton.Set(Model()->OnBack);
    }
    void OnTick() override { _gems.Set(_profile->GetInventory("Gems")); }

    Service<ILexaroProfileService> _profile;
    Observable<LocalizableString> _title;
    Observable<GameLocale> _locale;
    Observable<int> _gems;
    Observable<Ref<AssetConfig>> _headerBackground;
    Observable<Action<>> _backButton;
};

class MinigameCountersVM final : public ViewModel<MinigameCountersModel> {
public:
    static void Describe(PartFields& f) { PART_FIELDS(f, MinigameCountersVM, _timerVm, _scoreNode); }

private:
    static constexpr int LowSeconds = 20, LastSecondsThreshold = 10;

    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _totalScore, _time, _timePercent, _timerState);
        ViewModel::Fields(binder);
    }

    void OnModelBind() override {
        ViewModel::OnModelBind();
        _targetScore = Model()->TotalScore;
        _totalScore.Set(_targetScore);
        _timerVm->TimerEnded = [this] {
            if (Model()) Model()->OnTimerEnded(!_timerVm->ExpiredDuringPause);
        };
        _timerState.Set(TimerStates::IDLE);
        ShowTime(Model()->RoundLengthMS);
        _timePercent.Set(1);
    }

    void OnModelUnBind() override {
        ViewModel::OnModelUnBind();
        StopAll();
        if (_timerVm) _timerVm->Stop();
    }

    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        const int previousScore = std::exchange(_targetScore, Model()->TotalScore);
        if (previousScore < Model()->TotalScore) RackUp();
        const auto previousEnd = std::exchange(_timerEnd, Model()->TurnEndTime);
        if (previousEnd == Model()->TurnEndTime) return;
        if (_timerEnd) {
            _timerVm->Initialize(*_timerEnd, TimeRangeDisplay::AUTOMATIC, /*autoStart=*/true,
                /*lexicalDisplay=*/false, /*calculatePercent=*/false, /*totalTime=*/0);
        } else {
            _timerVm->Stop();
        }
    }

    // Counts the displayed score up to _targetScore.
    void RackUp() {
        PlayNamedSound("lexaro_endgame_tilepoint_transfer");
        Start(Bump(_scoreNode));
        _scoreAnimation.Stop();
        _scoreAnimation = Start(Animate(0.35f, QuadEaseOut, [this, from = _totalScore.Value()](float t) {
            _totalScore.Set(from + int(std::lround(float(_targetScore - from) * t)));
        }));
    }

    void OnTick() override {
        if (!Model() || !_timerEnd) return;
        const double millisecondsLeft = _timerVm->RemainingTime().TotalMilliseconds();
        // The clock ends when less than a second is left, so the ring around it must be empty by then.
        _timePercent.Set(float(std::clamp((millisecondsLeft - 1000) / Model()->RoundLengthMS, 0.0, 1.0)));
        if (!ShowTime(millisecondsLeft)) return;
        _timerState.Set(TimerStateFor(_shownSeconds));
        if (_shownSeconds > LastSecondsThreshold) return;
        PlayNamedSound("clock_tick");
        Start(Bump(_timerVm->node, 0.12f));
    }

    static TimerStates TimerStateFor(int seconds) {
        using enum TimerStates;
        if (seconds == 0) return OVER;
        if (seconds <= LastSecondsThreshold) return ALMOST_DEPLETED;
        return seconds <= LowSeconds ? LOW : NORMAL;
    }

    // Returns false if the clock shows this second already.
    bool ShowTime(double milliseconds) {
        const int previousSeconds = std::exchange(_shownSeconds, int(milliseconds / 1000));
        if (previousSeconds == _shownSeconds) return false;
        _time.Set(LongToMinutes(int64_t(milliseconds)));
        return true;
    }

    Weak<TimerVM> _timerVm;
    Weak<Node> _scoreNode;
    Observable<int> _totalScore;
    Observable<Text> _time;
    Observable<float> _timePercent;
    Observable<TimerStates> _timerState;

    int _targetScore = 0;  // the score to which the display is counting
    int _shownSeconds = -1;  // the time that the clock shows
    std::optional<DateTime> _timerEnd;
    RoutineHandle _scoreAnimation;
};

// Shows the word that the player is forming, with its points in two pips. When the word has been played, the
// pips fly to the total score.
class MinigameWordVM final : public ViewModel<MinigameWordModel> {
public:
    static void Describe(PartFields& f) {
        PART_FIELDS(
            f, MinigameWordVM, _plate, _wordScorePip, _lengthBonusPip, _flights, _scoreNode, _leastLength);
    }

private:
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _word, _state, _wordScore, _lengthBonus, _multiplier);
        ViewModel::Fields(binder);
    }

    void OnModelBind() override {
        ViewModel::OnModelBind();
        _visibility = {};
        _lingerSeconds = 0;
        _connections += Model()->Scored.Connect([this](const Action<>& onArrived) { OnScored(onArrived); });
        _connections += Model()->Refused.Connect([this] {
            _state.Set(MinigameWordState::REFUSED);
            _lingerSeconds = 0.25f;
            PlaySound(LexaroAudioType::InvalidWord);
            Start(Shake(_plate));
        });
    }
    void OnModelUnBind() override {
        ViewModel::OnModelUnBind();
        _connections.Clear();
    }

    bool HasWord() const { return Model() && int(Model()->Length) >= _leastLength; }

    // When the word has gone from the model, the fields keep it, so that the player can read it while it
    // fades out.
    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        if (!HasWord()) return;
        auto& word = *Model();
        // The plate bounces for each new word that is valid.
        if (word.IsCorrect && word.Word != _word.Value()) _size.speed += 3;
        _word.Set(word.Word);
        _state.Set(word.IsCorrect ? MinigameWordState::CORRECT : MinigameWordState::FORMING);
        _wordScore.Set(word.WordScore);
        _lengthBonus.Set(word.LengthBonus);
        _multiplier.Set(word.Multiplier);
    }

    void OnScored(const Action<>& onArrived) {
        PlaySound(LexaroAudioType::ValidWord);
        _size.speed += 4;
        _lingerSeconds = 0.12f;
        auto launchPip = [&](Node& pip, int points, float delay, Function<void()> onReached) {
            _flights->Launch({.Letter = Concat('+', points),
                                 .Start = pip.Place().WorldPosition(),
                                 .Target = _scoreNode,
                                 .InitialScale = 1.3f,
                                 .FinalScale = 0.8f,
                                 .InitialDelay = delay},
                std::move(onReached));
        };
        if (_lengthBonus > 0) {
            launchPip(*_lengthBonusPip, _lengthBonus, /*delay=*/0.1f, /*onReached=*/nullptr);
        }
        launchPip(*_wordScorePip, _wordScore, /*delay=*/0, onArrived);
    }

    void OnTick() override {
        const bool hasWord = HasWord();
        if (!hasWord) _lingerSeconds -= Frame::Delta();
        const bool isShown = hasWord || _lingerSeconds > 0;
        SetOpacity(*_plate, _visibility.StepTowards(isShown, /*stiffness=*/1600, /*damping=*/80));
        // A plate that is too wide is scaled down to the width of this node.
        const float fittingSize = std::min(1.f, Rect()->Size().x / std::max(_plate->Rect()->Size().x, 1.f));
        SetScale(*_plate, fittingSize * _size.StepTowards(isShown ? 1 : 0.85f));
    }

    Weak<Node> _plate, _wordScorePip, _lengthBonusPip, _scoreNode;
    Weak<DailyPuzzleFlights> _flights;
    int _leastLength = 1;  // shorter words aren't shown
    Observable<Text> _word;
    Observable<MinigameWordState> _state;
    Observable<int> _wordScore, _lengthBonus, _multiplier{1};

    Spring _visibility, _size{1};
    float _lingerSeconds = 0;  // how long the plate stays after its word has gone
    Connections _connections;
};

// Lays out words one after the other. In a wide window, they take as many lines as they need. Otherwise there
// is a single line, which scrolls.
class WordLines final : public Component, public ILayoutSized, public ILayoutController {
public:
    static void Describe(PartFields& f) { PART_FIELDS(f, WordLines, _view); }

    // Moves all words to the right.
    void Shift(float offset) {
        if (std::exchange(_offset, offset) != offset) Layout::MarkChanged(*node);
    }

private:
    static constexpr float LineHeight = 52, Spacing = 8;

    // Calls `place` with each word, its left edge, its width and the index of its line. Returns the size of
    // all lines together.
    Vec2 LayOutWords(auto place) const {
        const float maxWidth =
            IsWide(*_display.Get()) ? _view->Rect()->Size().x : std::numeric_limits<float>::max();
        float left = 0, totalWidth = 0;
        int line = 0;
        for (Node* word : node->Children()) {
            const float width = Layout::PreferredSize(*word, 0);
            if (left > 0 && left + width > maxWidth) {
                left = 0;
                ++line;
            }
            place(*word, left, width, line);
            totalWidth = std::max(totalWidth, left + width);
            left += width + Spacing;
        }
        return {totalWidth, LineHeight * float(line + 1)};
    }
    std::optional<float> NaturalSize(int axis) override {
        const Vec2 size = LayOutWords([](auto&...) {});
        return axis == 0 ? size.x : size.y;
    }
    void LayoutAxis(int axis) override {
        LayOutWords([&](Node& word, float left, float width, int line) {
            const float height = word.Rect()->Size().y;
            const float top = LineHeight * float(line) + (LineHeight - height) / 2;
            if (axis == 0) {
                word.Rect()->SetSpan(0, left + _offset, width);
            } else {
                word.Rect()->SetSpan(1, Rect()->Size().y - top - height, height);
            }
        });
    }
    void OnEnabled() override { node->ChangeArrangerCount(1); }
    void OnDisabled() override { node->ChangeArrangerCount(-1); }
    void OnChildrenChanged() override { Layout::MarkChanged(*node); }

    Weak<Node> _view;  // the visible part of the list
    Service<IDisplayService> _display;
    float _offset = 0;
};

// Lists the words that the player has found. Each new word comes in from the left and pushes the others to
// the right.
class MinigameWordBankVM final : public ViewModel<MinigameWordBankModel> {
public:
    static void Describe(PartFields& f) { PART_FIELDS(f, MinigameWordBankVM, _list, _wordTemplate); }

private:
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _wordsFoundCount);
        ViewModel::Fields(binder);
    }

    void OnModelBind() override {
        ViewModel::OnModelBind();
        for (Node* word : _list->Children()) word->DestroyNow();
        _wordsFoundCount.Set(0);
    }

    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        auto& words = Model()->Words;
        for (size_t i = size_t(_wordsFoundCount.Value()); i < words.size(); ++i) {
            Node& word = _wordTemplate->Instantiate(_list.Get());
            word.GetFirstInChildren<Label>(true)->text = words[i];
            word.name = words[i];
            word.SetSiblingIndex(0);
        }
        if (int(words.size()) > _wordsFoundCount) ScrollToLatestWord();
        _wordsFoundCount.Set(int(words.size()));
        const Text& latestWord = Model()->LastSubmittedWord;
        Node* word = latestWord.Empty() ? nullptr : _list->Find(latestWord.View());
        if (word) Start(Bump(word, 0.15f));
    }

    // Scrolls back to the latest word, unless the player is dragging the list.
    void ScrollToLatestWord() {
        _newWordOffset.value -= 120;
        _list->Get<WordLines>()->Shift(_newWordOffset.value);
        if (auto* scroll = node->Get<ScrollRect>(); scroll && !scroll->IsDragging()) {
            scroll->Stop();
            scroll->SetNormalizedX(0);
        }
    }

    void OnTick() override {
        _list->Get<WordLines>()->Shift(_newWordOffset.StepTowards(0, /*stiffness=*/300, /*damping=*/32));
    }

    Weak<Node> _list;
    Ref<Template> _wordTemplate;
    Observable<int> _wordsFoundCount;
    Spring _newWordOffset;  // how far the list still has to move after a new word
};

// Shows the model's messages, and its advice once the player has needed it for a while.
class MinigameMessagingVM final : public ViewModel<MinigameMessagingModel> {
public:
    static void Describe(PartFields& f) { PART_FIELDS(f, MinigameMessagingVM, _message, _timeToNudge); }

private:
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _state, _phrase);
        ViewModel::Fields(binder);
    }

    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        StopAll();
        SetOpacity(*_message, 0);
        if (Model()->State != MessagingState::EMPTY) Start(ShowMessage());
    }

    void OnModelUnBind() override {
        ViewModel::OnModelUnBind();
        StopAll();
    }

    Routine ShowMessage() {
        if (Model()->Delay > 0) co_await Seconds(Model()->Delay);
        _state.Set(Model()->State);
        _phrase.Set(Localized(Model()->Phrase));
        // Advice comes unasked. The other phrases follow a word or a click, which have their own sounds.
        if (_state.Value() == MessagingState::NEUTRAL_PHRASE) PlaySound(LexaroAudioType::NewTile);
        co_await PopIn(_message, 0.5f);
        co_await Seconds(_state.Value() == MessagingState::NEUTRAL_PHRASE ? 2.5f : 0.9f);
        co_await Animate(0.25f, QuadEaseIn, [this](float t) { SetOpacity(*_message, 1 - t); });
    }

    // Shows each piece of advice once, when it has been in the model for _timeToNudge.
    void OnTick() override {
        if (!Model()) return;
        const auto previousNudge = std::exchange(_nudge, Model()->Nudge);
        if (previousNudge != _nudge) _secondsUntilNudge = _timeToNudge;
        if (!_nudge || _secondsUntilNudge <= 0) return;
        _secondsUntilNudge -= Frame::Delta();
        if (_secondsUntilNudge <= 0) Model()->ShowPhrase(*_nudge);
    }

    Weak<Node> _message;
    float _timeToNudge = 6;  // seconds
    Observable<MessagingState> _state;
    Observable<Text> _phrase;

    std::optional<PhraseType> _nudge;
    float _secondsUntilNudge = 0;  // seconds until _nudge is shown
};

class MinigameBoostVM final : public ViewModel<MinigameBoostModel> {
public:
    static void Describe(PartFields& f) { PART_FIELDS(f, MinigameBoostVM, _icon, _price); }

private:
    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _boostType, _name, _cost, _currencyIcon, _isFree, _isAffordable,
            _cooldownRemainder, _click);
        ViewModel::Fields(binder);
    }

    void OnModelBind() override {
        ViewModel::OnModelBind();
        node->name = EnumName(Model()->BoostType);
        _boostType.Set(Model()->BoostType);
        _name.Set({Concat("MINIGAME_BOOST_", node->name), ""});
        _cost.Set(Model()->Cost);
        _currencyIcon.Set(Service<ICommodityIconService>()->GetCostSprite(Model()->Currency));
    }

    // The button fades between bright and dim, because most boosts are only disabled for a moment.
    void OnTick() override {
        if (!Model()) return;
        _isFree.Set(Model()->IsFree());
        _isAffordable.Set(Model()->CanAffordBoost());
        const bool isUseable = _isAffordable && Model()->IsEnabled();
        if (_cooldownRemainder > 0 && !Model()->IsOnCooldown() && isUseable) Start(Bump(_icon, 0.2f));
        _cooldownRemainder.Set(Model()->CooldownRemaining());
        SetOpacity(*node, _brightness.StepTowards(isUseable ? 1 : 0.55f, /*stiffness=*/60, /*damping=*/16));
    }

    void OnClick() {
        if (Model()->CanAffordBoost()) return Model()->Clicked();
        PlaySound(LexaroAudioType::InvalidWord);
        if (!_refusalAnimation.IsRunning()) _refusalAnimation = Start(Shake(_price));
    }

    Weak<Node> _icon, _price;
    Observable<BoostType> _boostType;
    Observable<LocalizableString> _name;
    Observable<int> _cost;
    Observable<Ref<AssetConfig>> _currencyIcon;
    Observable<bool> _isFree, _isAffordable;
    Observable<float> _cooldownRemainder;
    Observable<Action<>> _click{{this, &MinigameBoostVM::OnClick}};

    Spring _brightness{0.55f};
    RoutineHandle _refusalAnimation;
};

// ---- Over the whole screen ----

// The curtain before the round, with the rules, a tip and a countdown.
class CountdownGameStartAnimator final : public ViewModel<MinigameStartModel> {
public:
    static void Describe(PartFields& f) {
        PART_FIELDS(f, CountdownGameStartAnimator, _curtain, _countNode, _logo);
    }

private:
    static constexpr float StepSeconds = 0.8f;  // for each number of the countdown
    static constexpr int CountdownStart = 3;
    static constexpr double SECONDS_IN_BG_TO_SKIP = 3;

    void Fields(ObservableBinder& binder) override {
        SCREEN_FIELDS(binder, _roundTime, _rules, _tip, _tierLogo, _count);
        ViewModel::Fields(binder);
    }

    void OnModelBind() override {
        ViewModel::OnModelBind();
        _roundTime.Set(LongToMinutes(int64_t(Model()->RoundTime)));
        _rules.Set({Model()->Rules, ""});
        _tip.Set({Model()->Tip, ""});
        _tierLogo.Set(Model()->Logo);
        _curtain->SetActive(true);
        SetOpacity(*_curtain, 1);
        _logo->StartAnimation();
        Start(CountDown(Model()->IsRejoined ? 0 : CountdownStart));
        _pauseEvents = DomainEvents::RegisterDomainEventHandler<ApplicationPauseEvent>(
            [this, began = Clock::Instance()->DeviceTime()](auto& event) {
                if (!event.IsPaused) OnResumed(Clock::Instance()->DeviceTime() - began);
            });
    }

    void OnModelUnBind() override {
        ViewModel::OnModelUnBind();
        StopAll();
        _pauseEvents = {};
    }

    Routine CountDown(int from) {
        SetOpacity(*_countNode, 0);
        co_await Seconds(from > 0 ? 0.7f : 0.3f);
        for (int count = from; count > 0; --count) {
            _count.Set(Concat(count));
            PlayNamedSound("countdown");
            co_await PopIn(_countNode, 2);
            co_await Seconds(StepSeconds - PopInSeconds);  // PopIn has taken the rest
        }
        _pauseEvents = {};
        _count.Set(Localized("MINIGAME_GO"));
        PlayNamedSound("countdown_go");
        co_await PopIn(_countNode, 2);
        Model()->OnGo();
        co_await Animate(0.35f, QuadEaseIn, [this](float t) { SetOpacity(*_curtain, 1 - t); });
        _curtain->SetActive(false);
        co_await Seconds(0.3f);
        Model()->OnFinished();
    }

    // The round's time has run on while the application was in the background. So the rest of the countdown
    // is skipped, or the whole round if its time is up.
    void OnResumed(TimeSpan sinceStart) {
        if (sinceStart.TotalSeconds() <= SECONDS_IN_BG_TO_SKIP) return;
        StopAll();
        if (sinceStart.TotalMilliseconds() <= Model()->RoundTime) {
            Start(CountDown(0));
            return;
        }
        _curtain->SetActive(false);
        Model()->OnAbandoned();
    }

    Weak<Node> _curtain, _countNode;
    Weak<GameTypeLogoAnimation> _logo;
    Observable<Text> _roundTime, _count;
    Observable<LocalizableString> _rules, _tip;
    Observable<Ref<AssetConfig>> _tierLogo;
    Connection _pauseEvents;
};

// The curtain at the end of the round.
class MinigameRoundOverVM final : public ViewModel<MinigameRoundOverModel> {
public:
    static void Describe(PartFields& f) { PART_FIELDS(f, MinigameRoundOverVM, _curtain, _timesUp); }

private:
    void OnModelBind() override {
        ViewModel::OnModelBind();
        _curtain->SetActive(false);
    }

    void OnModelUpdate() override {
        ViewModel::OnModelUpdate();
        StopAll();
        // The player can go on while the curtain rises.
        _curtain->GetOrAdd<CanvasGroup>().blocksRaycasts = Model()->RoundEnding;
        if (Model()->RoundEnding) {
            _curtain->SetActive(true);
            Start(AnimateCurtain(Model()));
        } else if (_curtain->ActiveSelf()) {
            Start(RaiseCurtain());
        }
    }

    // The player has bought more time.
    Routine RaiseCurtain() {
        co_await Animate(0.2f, QuadEaseIn, [this](float t) { SetOpacity(*_curtain, 1 - t); });
        _curtain->SetActive(false);
    }

    Routine AnimateCurtain(Ref<MinigameRoundOverModel> model) {
        SetOpacity(*_timesUp, 0);
        if (model->ShowTimesUp) PlayNamedSound("times_up");
        co_await Animate(0.3f, QuadEaseOut, [this](float t) { SetOpacity(*_curtain, t); });
        if (model->ShowTimesUp) {
            co_await PopIn(_timesUp, 2.2f);
            co_await Seconds(1);
            co_await Animate(0.2f, QuadEaseIn, [this](float t) {
                SetScale(*_timesUp, 1 - 0.3f * t);
                SetOpacity(*_timesUp, 1 - t);
            });
        }
        model->IsShown = true;
    }

    Weak<Node> _curtain, _timesUp;
};

}

void RegisterMinigameHud() {
    REGISTER_PARTS(MinigameHeaderVM, MinigameCountersVM, MinigameWordVM, WordLines, MinigameWordBankVM,
        MinigameMessagingVM, MinigameBoostVM, CountdownGameStartAnimator, MinigameRoundOverVM);
}

}
