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
    virtual void Jumped(float value) { (void)value; }   // the first value, or a lower one, is shown
    virtual void Moving() {}                            // called before each step of a tween
    virtual void Arrived(float value) { (void)value; }  // a tween has ended

    // Begins to show the progress. OnStarted of the derived binder calls this once.
    void Follow() {
        _tweener = &node->Add<Tweener>();
        _tweener->SetEquation(_tweenEquation);
        BindNumber(_maxProgress, [this](double most) { Limit(_most, most); });
        BindNumber(_progress, [this](double value) { Take(float(value)); });
    }
    // Changes a limit of the scale, and shows the value again.
    void Limit(float& limit, double value) {
        limit = float(value);
        if (_start) Show(*_start);
    }
    NumberObserver _progress, _maxProgress;
    float _most = 1;
    float _tweenDuration = 1;  // seconds

private:
    void Take(float value) {
        _end = value;
        if (!_start || value < *_start) {
            _tweener->StopTween(false);
            _start = value;
            Show(value);
            return Jumped(value);
        }
        _tweener->StopTween(true);  // a tween that is running ends with the new value
        if (*_start == value) return;
        _tweener->Tween(_tweenDuration)
            .StartToEnd(*_start, value)
            .SetUpdateDelegate({this, &MovingProgress::Step})
            .SetCompleteDelegate({this, &MovingProgress::End});
    }
    void Step() {
        Moving();
        Show(_tweener->Value());
    }
    void End() {
        _start = _end;
        Show(_end);
        Arrived(_end);
    }
    EquationEnum _tweenEquation = EquationEnum::CubicEaseOut;
    Weak<Tweener> _tweener;
    std::optional<float> _start;  // the value that was reached last
    float _end = 0;               // the newest value
};

}
