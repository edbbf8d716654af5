// Short animations for the screens of the modes.
#pragma once
#include "engine/node.h"
#include "engine/parts.h"
#include "framework/binders/tween_equation.h"
#include "framework/mvvm/component_pool.h"
#include "framework/mvvm/observable_behaviour.h"

namespace Lexaro {

// Calls `pose` in each frame with the progress, from 0 to 1. The last call always gets 1.
Routine Animate(float seconds, EquationEnum ease, Function<void(float)> pose);
Routine Bump(Weak<Node> node, float amount = 0.25f);  // enlarges the node for a moment
Routine Shake(Weak<Node> node);                   // moves the node quickly from side to side

void SetScale(Node& node, float size);
void SetOpacity(Node& node, float alpha);
Color ThemeColor(std::string_view name);
void PlayNamedSound(const Text& name, float delay = 0);

// A number that follows a target as if a spring pulled it there. The target can change at any time.
struct Spring {
    float value = 0, speed = 0;

    float StepTowards(float target, float stiffness = 420, float damping = 24);  // moves on by one frame
};

// A letter or a score that flies across the screen in a curve.
class DailyPuzzleFlyingVM final : public ObservableBehaviour {
public:
    struct Flight {
        Text Letter;
        int Score = 0;
        Vec3 Start;  // world position
        Weak<Node> Target;
        float InitialScale = 1, FinalScale = 1;
        float InitialDelay = 0, OnPositionedDelay = 0;
    };

    static void Describe(PartFields& f);
    void Move(Flight flight, Function<void()> onReached);
    Function<void()> OnFinished;  // must be set before Move is called

private:
    void Fields(ObservableBinder& binder) override;
    void OnEnabled() override;
    Routine AnimateFlight(Flight flight, Function<void()> onReached);

    Vec2 _parabolaAddedPosition;  // how far the middle of the curve is from the straight line
    float _seconds = 0.3f;        // the length of the flight
    bool _isFlying = false;
    Observable<Text> _letter;
    Observable<int> _score;
};

// Launches flights that all look the same, above everything else on the screen.
class DailyPuzzleFlights final : public Component {
public:
    static void Describe(PartFields& f) { PART_FIELDS(f, DailyPuzzleFlights, _template); }
    // `onReached` is called when the flight arrives, but not if the screen is hidden before that.
    void Launch(DailyPuzzleFlyingVM::Flight flight, Function<void()> onReached = nullptr);

private:
    Ref<Template> _template;
    std::optional<ComponentPool<DailyPuzzleFlyingVM>> _pool;
};

}
