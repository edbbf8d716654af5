/*
 * Moves, scales and fades nodes with routines that call a pose function once per frame. The short
 * effects and the flights both run on the same frame loop, while the spring is stepped by its
 * caller. A launch rents a piece from a pool and starts its flight, and the end of the flight
 * returns the piece. A flag in the piece tells whether a flight was interrupted when its node is
 * enabled again.
 */
#include "modes/shared/motion.h"

#include "engine/app.h"
#include "engine/canvas.h"
#include "engine/theme.h"
#include "framework/assets/api/audio_service.h"
#include "platform/foundation/common_service_factory.h"

namespace Lexaro {

using enum EquationEnum;

constexpr float HalfTurn = std::numbers::pi_v<float>;

// With 0.5 seconds and frames of 0.25, the eased progress is taken at 0 and 0.5, then the pose
// gets exactly 1. A length of 0 skips the loop, so nothing is divided by it.
Routine Animate(float seconds, EquationEnum ease, Function<void(float)> pose) {
    for (float time = 0; time < seconds; time += Time::Delta()) {
        pose(TweenEquation::Evaluate(ease, time / seconds));
        co_await NextFrame();
    }
    pose(1);
}

// Plays a movement that leaves the node as it was. The node also returns to this state if the routine is
// stopped early.
static Routine AnimateAndRestore(
    Weak<Node> node, float seconds, EquationEnum ease, Function<void(Node&, float)> pose) {
    // The destructor also runs when a stopped routine is destroyed. After a full run the pose gets
    // 1 twice, so repeating it must change nothing. The pose is held by reference because it may
    // keep state, as in Shake.
    struct PoseRestorer {
        Weak<Node>& node;
        Function<void(Node&, float)>& pose;
        ~PoseRestorer() {
            if (node && !node->IsDestroying() && node->Parent()) pose(*node, 1);
        }
    } restorer{node, pose};
    co_await Animate(seconds, ease, [&](float t) { pose(*node, t); });
}

Routine Bump(Weak<Node> node, float amount) {
    return AnimateAndRestore(node, 0.3f, QuadEaseOut, [amount](Node& bumped, float t) {
        SetScale(bumped, t < 1 ? 1 + amount * std::sin(t * HalfTurn) : 1);
    });
}

Routine Shake(Weak<Node> node) {
    // Another shake may still be running, so this one only adds its own change since the last frame.
    return AnimateAndRestore(node, 0.4f, Linear, [offset = 0.f](Node& shaken, float t) mutable {
        // At t = 0.25 the offset is 16 * 0.75 * sin(1.5π) = -12. The added differences sum up to
        // the latest offset, which is 0 at t = 1.
        const float before = std::exchange(offset, 16 * (1 - t) * std::sin(t * 6 * HalfTurn));
        shaken.Rect()->anchoredPosition = *shaken.Rect()->anchoredPosition + Vec2{offset - before, 0};
    });
}

void SetScale(Node& node, float size) {
    node.Place().scale = Vec3(size, size, 1);
}
void SetOpacity(Node& node, float alpha) {
    node.GetOrAdd<CanvasGroup>().alpha = std::clamp(alpha, 0.f, 1.f);
}
Color ThemeColor(std::string_view name) {
    return ParseColor(name).value();
}
void PlayNamedSound(const Text& name, float delay) {
    Service<IAudioService>()->PlayCachedSound(name, {.Delay = delay});
}

float Spring::StepTowards(float target, float stiffness, float damping) {
    static constexpr float MaxStep = 1 / 240.f;  // longer steps would make the spring unstable
    static constexpr float RestThreshold =
        0.002f;  // nearer to the target than this, the spring comes to rest
    for (float timeLeft = std::min(Time::Delta(), 0.1f); timeLeft > 0; timeLeft -= MaxStep) {
        const float step = std::min(timeLeft, MaxStep);
        // The new speed already moves the value in this same step, which keeps the spring steadier
        // than using the old one.
        speed += ((target - value) * stiffness - speed * damping) * step;
        value += speed * step;
    }
    // Both must be small, since a fast spring also passes close to its target.
    if (std::abs(target - value) < RestThreshold && std::abs(speed) < 10 * RestThreshold) *this = {target, 0};
    return value;
}

// ---- Flights ----

void DailyPuzzleFlyingVM::Describe(PartFields& f) {
    PART_FIELDS(f, DailyPuzzleFlyingVM, _parabolaAddedPosition, _seconds);
}

void DailyPuzzleFlyingVM::Fields(ObservableBinder& binder) {
    SCREEN_FIELDS(binder, _letter, _score);
}

// The screen was covered by a popup during the flight. The flight isn't continued, because the screen already
// shows its result.
void DailyPuzzleFlyingVM::OnEnabled() {
    if (!std::exchange(_isFlying, false)) return;
    SetOpacity(*node, 0);
    After(0, [this] { OnFinished(); });
}

void DailyPuzzleFlyingVM::Move(Flight flight, Function<void()> onReached) {
    node->SetActive(true);
    // Set only after the node is activated, or OnEnabled could take the new flight for an
    // interrupted one.
    _isFlying = true;
    _letter.Set(flight.Letter);
    _score.Set(flight.Score);
    Start(AnimateFlight(std::move(flight), std::move(onReached)));
}

Routine DailyPuzzleFlyingVM::AnimateFlight(Flight flight, Function<void()> onReached) {
    Transform& space = node->Parent()->Place();
    const Vec3 start = space.ToLocal(flight.Start);
    SetOpacity(*node, 0);
    if (flight.InitialDelay > 0) co_await Seconds(flight.InitialDelay);
    SetOpacity(*node, 1);
    co_await Animate(_seconds, SineEaseInOut, [&](float t) {
        // The target is converted in each frame, so the flight follows it if it moves. The curve's
        // factor is 0 at both ends, 0.75 at t = 0.25 and 1 in the middle.
        Place()->position = Lerp(start, space.ToLocal(flight.Target->Place().WorldPosition()), t) +
            Vec3(_parabolaAddedPosition * (4 * t * (1 - t)));
        SetScale(*node, Lerp(flight.InitialScale, flight.FinalScale, t));
    });
    if (onReached) onReached();
    if (flight.OnPositionedDelay > 0) {
        co_await Seconds(flight.OnPositionedDelay);
        co_await Animate(0.2f, QuadEaseIn, [&](float t) {
            SetScale(*node, flight.FinalScale * (1 - 0.4f * t));
            SetOpacity(*node, 1 - t);
        });
    }
    // Must be cleared before the piece is returned, or its next activation would end as an
    // interrupted flight.
    _isFlying = false;
    OnFinished();
}

void DailyPuzzleFlights::Launch(DailyPuzzleFlyingVM::Flight flight, Function<void()> onReached) {
    if (!_pool) _pool.emplace(node, _template, /*maxSize=*/12);
    auto* piece = _pool->Rent();
    // Pieces are reused, so the callback is set only on the first rental.
    if (!piece->OnFinished) piece->OnFinished = [this, piece] { _pool->Return(piece); };
    piece->Move(std::move(flight), std::move(onReached));
}

}
