#include "engine/canvas.h"
#include "framework/binders/register.h"
#include "framework/binders/state_binder_base.h"
#include "framework/binders/tween_equation.h"

namespace Harbix {

namespace {

// Brings a node in while the value is one of the states, and takes it out otherwise. A node that is out is
// inactive. If the value changes on the way, the node turns back from where it is. While the binder itself is
// inactive, the node goes out at once, so that nobody sees it leave later. After each change, _done is called
// when the node has arrived, even if it didn't have to move.
//
//   "RevealBinder": {
//       "_dataSource": ["/", "_state"], "_states": [1, 2], "_target": "Sheet", "_from": [0, -80],
//       "_done": ["/", "_next"]}
class RevealBinder final : public MultipleStatesBinderBase<> {
public:
    static void Describe(PartFields& f) {
        MultipleStatesBinderBase::Describe(f);
        PART_FIELDS(f, RevealBinder, _target, _from, _fromScale, _seconds, _stay, _done);
        f.Check(&RevealBinder::CheckTarget);
    }

private:
    void CheckTarget() const {
        if (!_target || node->IsBelow(_target->node)) {
            throw FormatError("it needs a _target that it is not part of");
        }
    }
    void OnCreated() override {
        _homePosition = _target->anchoredPosition;
        UpdateTarget();
    }
    void Bind(int) override {
        _isRevealed = true;
        _secondsUntilDone = _stay;
    }
    void UnBind() override {
        _isRevealed = false;
        _secondsUntilDone = 0;
        if (IsActiveAndEnabled() || !_target) return;
        _progress = 0;
        UpdateTarget();
    }

    void OnTick() override {
        if (!_secondsUntilDone || !_target) return;
        float goal = _isRevealed ? 1 : 0;
        constexpr float maxFrameSeconds =
            0.05f;  // a longer frame counts as this, so that the node doesn't jump
        float step = std::min(Frame::Delta(), maxFrameSeconds) / _seconds;
        if (_progress != goal) {
            _progress = std::clamp(goal, _progress - step, _progress + step);
            return UpdateTarget();
        }
        *_secondsUntilDone -= Frame::Delta();
        if (*_secondsUntilDone > 0) return;
        _secondsUntilDone.reset();
        _done.InvokeAction();
    }
    void UpdateTarget() {
        float eased = TweenEquation::Evaluate(EquationEnum::CubicEaseOut, _progress);
        float scale = Lerp(_fromScale, 1.f, eased);
        auto& group = _target->node.GetOrAdd<CanvasGroup>();
        group.alpha = std::min(1.f, _progress * 1.5f);
        group.blocksRaycasts = _isRevealed;
        if (_from != Vec2()) _target->anchoredPosition = _homePosition + _from * (1 - eased);
        if (_fromScale != 1) _target->scale = Vec3(scale, scale, 1);
        _target->node.SetActive(_progress > 0);
    }

    Weak<RectTransform> _target;
    Vec2 _from;  // the distance from its place at which the node is out
    float _fromScale = 1, _seconds = 0.2f;
    float _stay = 0;  // seconds between the node's arrival and the call of _done
    ActionObserver _done;

    Vec2 _homePosition;
    bool _isRevealed = false;
    float _progress = 0;  // 0: out, 1: in
    std::optional<float> _secondsUntilDone;  // seconds until _done is called; empty: it was called
};

}

void RegisterRevealBinder() {
    REGISTER_PARTS(RevealBinder);
}

}
