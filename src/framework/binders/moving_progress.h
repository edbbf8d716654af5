// A base for binders that show progress and animate it.
#pragma once
#include "framework/binders/binder_tables.h"
#include "framework/binders/number_source.h"
#include "framework/binders/tweener.h"

namespace Harbix {

// The first value and lower ones are shown at once, a higher one is reached by a tween. A value that comes
// during a tween ends it, and is shown at once, too.
class MovingProgress : public Component {
public:
    static void Describe(PartFields& f) {
        PART_FIELDS(f, MovingProgress, _progress, _maxProgress, _tweenEquation, _tweenDuration);
    }

protected:
    virtual void Show(float value) = 0;
    virtual void OnJumped(float value) { (void)value; }   // the first value, or a lower one, is shown
    virtual void OnMoving() {}                            // called before each step of a tween
    virtual void OnArrived(float value) { (void)value; }  // a tween has ended

    // Begins to show the progress. OnStarted of the derived binder calls this once.
    void BindProgress() {
        _tweener = &node->Add<Tweener>();
        _tweener->SetEquation(_tweenEquation);
        BindNumber(_maxProgress, [this](double value) { SetLimit(_maxValue, value); });
        BindNumber(_progress, [this](double value) { MoveTo(float(value)); });
    }
    // Changes a limit of the scale, and shows the value again.
    void SetLimit(float& limit, double value) {
        limit = float(value);
        if (_reachedValue) Show(*_reachedValue);
    }
    NumberObserver _progress, _maxProgress;
    float _maxValue = 1;
    float _tweenDuration = 1;  // seconds

private:
    void MoveTo(float value) {
        _newestValue = value;
        if (!_reachedValue || value < *_reachedValue) {
            _tweener->StopTween(false);
            _reachedValue = value;
            Show(value);
            return OnJumped(value);
        }
        _tweener->StopTween(true);  // a tween that is running ends with the new value
        if (*_reachedValue == value) return;
        _tweener->Tween(_tweenDuration)
            .StartToEnd(*_reachedValue, value)
            .SetUpdateDelegate({this, &MovingProgress::ShowStep})
            .SetCompleteDelegate({this, &MovingProgress::FinishTween});
    }
    void ShowStep() {
        OnMoving();
        Show(_tweener->Value());
    }
    void FinishTween() {
        _reachedValue = _newestValue;
        Show(_newestValue);
        OnArrived(_newestValue);
    }
    EquationEnum _tweenEquation = EquationEnum::CubicEaseOut;
    Weak<Tweener> _tweener;
    std::optional<float> _reachedValue;  // the value that was reached last
    float _newestValue = 0;               // the newest value
};

}
