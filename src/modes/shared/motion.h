// The small movements of which the modes' screens are made.
#pragma once
#include "engine/node.h"
#include "engine/parts.h"
#include "framework/binders/tween_equation.h"
#include "framework/mvvm/component_pool.h"
#include "framework/mvvm/observable_behaviour.h"

namespace Lexaro {

// `pose` hears in each frame how much of the way is done, and 1 at last.
Routine Animate(float seconds, EquationEnum ease, Function<void(float)> pose);
Routine Bump(Weak<Node> node, float by = 0.25f);  // larger for a moment
Routine Shake(Weak<Node> node);                   // as a head is shaken

void Scale(Node& node, float size);
void Fade(Node& node, float alpha);
Color Themed(std::string_view name);
void Sound(const Text& name, float delay = 0);

// A number that is drawn to its aim as by a spring: it may be given another aim at any moment.
struct Spring {
    float value = 0, speed = 0;

    float Follow(float aim, float stiffness = 420, float damping = 24);  // through this frame
};

// A letter or a score on its way across the screen, in a bow.
class DailyPuzzleFlyingVM final : public ObservableBehaviour {
public:
    struct Flight {
        Text Letter;
        int Score = 0;
        Vec3 Start;            // in the world
        Weak<Node> Target;
        float InitialScale = 1, FinalScale = 1;
        float InitialDelay = 0, OnPositionedDelay = 0;
    };

    static void Describe(PartFields& f);
    void Move(Flight flight, Function<void()> onReached);
    Function<void()> OnFinished;

private:
    void Fields(ObservableBinder& binder) override;
    void OnEnabled() override;
    Routine Fly(Flight flight, Function<void()> onReached);

    Vec2 _parabolaAddedPosition;  // to the middle of the way
    float _seconds = 0.3f;
    bool _isUnderWay = false;
    Observable<Text> _letter;
    Observable<int> _score;
};

// Launches those of one look, above all else of its screen.
class DailyPuzzleFlights final : public Component {
public:
    static void Describe(PartFields& f) { PART_FIELDS(f, DailyPuzzleFlights, _template); }
    void Launch(DailyPuzzleFlyingVM::Flight flight, Function<void()> onReached = nullptr);

private:
    Ref<Template> _template;
    std::optional<ComponentPool<DailyPuzzleFlyingVM>> _pool;
};

}
