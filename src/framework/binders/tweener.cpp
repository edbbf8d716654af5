/*
 * Moves properties of a node frame by frame, as a single tween or as a run of sequences. In each
 * frame, ProcessTween advances the time, and Show turns it into a percentage for the steps and the
 * update handlers. At the end, FinishTween calls the complete handlers, and PlayNextSequence sets
 * up the following sequence through the same Tween call. Handlers may start or stop tweens from
 * within these calls, so complete handlers are moved out before they are called, and _runCount is
 * compared before and after to notice a new run.
 */
#include "framework/binders/tweener.h"

#include "engine/parts.h"

namespace Harbix {

// ---- Handlers ----

void Tweener::Handlers::Add(TweenHandler handler) {
    // Only handlers made from an object and a method can be equal. A lambda that is added twice is
    // called twice.
    std::erase(handlers, handler);
    handlers.push_back(std::move(handler));
}

// Loops by index, because handlers may clear the list and fill it again.
void Tweener::Handlers::CallAll() {
    for (size_t i = 0; i < handlers.size(); ++i) {
        try {
            handlers[i]();
        } catch (...) {
            MainThread::Report("Tween");
        }
    }
}

Tweener& Tweener::SetUpdateDelegate(TweenHandler handler) {
    _onUpdate.Add(std::move(handler));
    return *this;
}
Tweener& Tweener::SetCompleteDelegate(TweenHandler handler) {
    _onComplete.Add(std::move(handler));
    return *this;
}
Tweener& Tweener::SetCompleteAllSequencesDelegate(TweenHandler handler) {
    _onCompleteAllSequences.Add(std::move(handler));
    return *this;
}

void Tweener::NotifyAllSequencesComplete() {
    _onCompleteAllSequences.CallAll();
    _onCompleteAllSequencesObserver.InvokeAction();
}

// ---- One tween ----

Tweener& Tweener::Tween(float durationInSeconds, float delay) {
    // Handlers that were set before stay in the lists: the complete handler of a tween that is
    // replaced is called at the end of the new one.
    _value = {};
    _timeElapsed = 0;
    _durationInSeconds = durationInSeconds;
    _delay = delay;
    SetPercentage(0);
    _isTweening = true;
    return *this;
}

Tweener& Tweener::SetEquation(EquationEnum equation) {
    _tweenEquation = equation;
    return *this;
}

// A custom curve comes in only here. Evaluate returns the plain time for Custom, so the curve is
// asked for 0.25 after a quarter of the duration. For other equations, ProcessTween passes a value
// that already has its shape.
void Tweener::SetPercentage(float progress) {
    _percentage = _tweenEquation == EquationEnum::Custom && _curve.KeyCount() > 0 ? _curve.Evaluate(progress)
                                                                                  : progress;
}

void Tweener::ApplySteps() {
    for (size_t i = 0; i < _steps.size(); ++i) _steps[i](_percentage);
}

void Tweener::ProcessTween() {
    float delta = Time::SmoothDelta();
    if (delta >= MaxFrameSeconds) return;
    delta *= SpeedMultiplier;
    if (_delay > 0) {
        // The rest of the frame isn't carried over: with a delay of 0.3 and frames of 0.2,
        // movement begins in the third frame.
        _delay -= delta;
        return;
    }
    _timeElapsed = std::min(_timeElapsed + delta, _durationInSeconds);
    bool isOver = _timeElapsed >= _durationInSeconds;
    // The last step shows exactly 1, whatever the equation's rounding. With a duration of 0 this
    // also avoids dividing 0 by 0.
    Show(isOver ? 1 : TweenEquation::Evaluate(_tweenEquation, _timeElapsed / _durationInSeconds));
    // An update handler may have started a new tween.
    if (_isTweening && _timeElapsed >= _durationInSeconds) FinishTween(true);
}

void Tweener::Show(float progress) {
    SetPercentage(progress);
    ApplySteps();
    _onUpdate.CallAll();
}

// The tween is cleared before the handlers are called, so that what they start is kept. If one of
// them starts a new run, the old run isn't continued.
void Tweener::FinishTween(bool calledByUpdate) {
    _isTweening = false;
    _steps.clear();
    _onUpdate.handlers.clear();
    int runsBefore = _runCount;
    std::exchange(_onComplete, {}).CallAll();
    if (runsBefore == _runCount) PlayNextSequence(calledByUpdate);
}

void Tweener::StopTween(bool callOnComplete) {
    // Reset before the handlers are called, because one of them may start a new run.
    _run.isPlaying = false;
    StopCurrentTween(callOnComplete);
}

void Tweener::StopCurrentTween(bool callOnComplete) {
    _timeElapsed = 0;
    if (!std::exchange(_isTweening, false)) return;
    _steps.clear();
    _onUpdate.handlers.clear();
    // Taken out even if they aren't called, or they would run at the end of the next tween.
    auto completeHandlers = std::exchange(_onComplete, {});
    if (!callOnComplete) return;
    completeHandlers.CallAll();
    NotifyAllSequencesComplete();
}

void Tweener::AffectTweenWithPercentage(float time) {
    SetPercentage(TweenEquation::Evaluate(_tweenEquation, time));
    ApplySteps();
}

// ---- Sequences ----

TweenerSequence* Tweener::GetTweenerSequence(int index) {
    return index >= 0 && index < GetSequencesCount() ? &_tweenerSequences[size_t(index)] : nullptr;
}

void Tweener::StartTweeningSequence(int sequenceIndex, unsigned length, int repeat) {
    if (!_isCreated) {
        _pendingRequest = SequenceRequest{sequenceIndex, length, repeat};
        return;
    }
    int count = GetSequencesCount();
    int first = std::max(sequenceIndex, 0);
    if (first >= count) return;
    // With 3 sequences, first = 1 and length = 5, min(5, 2) gives the end 3. A length of 0 makes
    // an empty run, which leaves a running tween alone and is reported as complete at once.
    int end = sequenceIndex < 0 ? count : first + int(std::min(length, unsigned(count - first)));
    if (first < end) StopCurrentTween(true);
    _run = {.first = first, .end = end, .next = first, .repeat = repeat, .isPlaying = true};
    ++_runCount;
    PlayNextSequence(false);
}

void Tweener::StartTweeningSequence(std::vector<TweenerSequence> sequences) {
    _run.isPlaying = false;
    _tweenerSequences = std::move(sequences);
    StartDefaultTweeningSequence();
}

void Tweener::StartTweeningSequenceByName(std::string_view name) {
    auto found =
        std::ranges::find(_tweenerSequences, name, [](auto& sequence) { return sequence.name.View(); });
    if (found != _tweenerSequences.end()) StartTweeningSequence(int(found - _tweenerSequences.begin()));
}

// A sequence that follows another one begins to move in the next frame. One that is started by a call moves
// at once.
void Tweener::PlayNextSequence(bool calledByUpdate) {
    if (!_run.isPlaying) return;
    if (_run.next == _run.end && _run.repeat != 0) {
        if (_run.repeat > 0) --_run.repeat;
        _run.next = _run.first;
    }
    if (_run.next == _run.end) {
        _run.isPlaying = false;
        return NotifyAllSequencesComplete();
    }
    int runsBefore = _runCount;
    StopCurrentTween(true);  // a handler may have started a tween in the meantime
    if (runsBefore != _runCount || !_run.isPlaying) return;

    auto& sequence = _tweenerSequences[size_t(_run.next)];
    // Advanced before ProcessTween below, which may end the tween at once and so call this method
    // again.
    ++_run.next;
    _curve = sequence.curve;
    _tweenEquation = sequence.equation;
    Tween(sequence.Duration(), sequence.Delay());
    for (auto& entry : sequence.tweenTypeValues) SetTweenType(entry);
    if (sequence.onCompleteObserver.HasObservable()) {
        SetCompleteDelegate([observer = sequence.onCompleteObserver]() mutable { observer.InvokeAction(); });
    }
    if (!calledByUpdate) ProcessTween();
}

void Tweener::CompleteTween() {
    if (_runCount == 0) return;  // a single tween is ended by the code that started it
    int runsBefore = _runCount;
    // Finite repetitions are still gone through: two sequences with one repetition left make four
    // rounds of the loop.
    _run.repeat = std::max(_run.repeat, 0);
    do {
        if (!_isTweening) return;
        _timeElapsed = _durationInSeconds;
        Show(1);
        if (_isTweening) FinishTween(false);
    } while (_run.isPlaying && runsBefore == _runCount);
}

void Tweener::CompleteTweeningSequence() {
    // The count is read in each round, since an action may change it. The steps of all sequences
    // gather, and JumpToEnd applies them together.
    for (int i = 0; i < GetSequencesCount(); ++i) {
        for (auto& entry : GetTweenerSequence(i)->tweenTypeValues) SetTweenType(entry);
        // A copy, because the observer's action may replace the sequences.
        auto observer = GetTweenerSequence(i)->onCompleteObserver;
        observer.InvokeAction();
    }
    JumpToEnd();
}

void Tweener::SetSequenceImmediately(int index) {
    auto* sequence = GetTweenerSequence(index);
    if (!sequence) return;
    for (auto& entry : sequence->tweenTypeValues) SetTweenType(entry);
    JumpToEnd();
}

void Tweener::JumpToEnd() {
    SetPercentage(1);
    ApplySteps();
    _steps.clear();
    SetPercentage(0);
}

// ---- Start ----

void Tweener::OnCreated() {
    if (_tweenerSO) _tweenerSequences = _tweenerSO->_tweenerSequences;
    if (_useStateBinder) {
        // If binding calls OnBind at once, the start is kept in _pendingRequest and carried out
        // below.
        _dataSource.BindState([this](int state) { OnBind((state == _state) != _inverseState); });
        _dataSource.Bind([this] { OnBind(!_inverseState); });
    }
    _isCreated = true;
    if (auto request = std::exchange(_pendingRequest, {})) {
        StartTweeningSequence(request->sequenceIndex, request->length, request->repeat);
    }
}

void Tweener::OnEnabled() {
    const bool isFirst = !std::exchange(_wasEnabled, true);
    if (!isFirst && _startOnEnableOnce) return;
    if (_startSequenceOnEnable) StartDefaultTweeningSequence();
}

void Tweener::OnBind(bool state) {
    if (_dontCompleteIfStateChanges) _onComplete = {};
    if (state) {
        // Stopped without calls first, since the start below would end a running tween with its
        // calls.
        StopTween(false);
        StartDefaultTweeningSequence();
    } else if (_isTweening && !_continueWhenStateChanges) {
        StopTween(true);
    }
}

void Tweener::Describe(PartFields& f) {
    PART_FIELDS(f, Tweener, _useStateBinder, _dataSource, _state, _inverseState, _dontCompleteIfStateChanges,
        _continueWhenStateChanges, _repeat);
    f.Field("_speedMultiplier", &Tweener::SpeedMultiplier);
    PART_FIELDS(f, Tweener, _startSequenceOnEnable, _startOnEnableOnce, _tweenerSO,
        _onCompleteAllSequencesObserver, _tweenerSequences);
}

}
