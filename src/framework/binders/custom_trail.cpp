// A smooth band behind what flies across the screen.
#include "engine/app.h"
#include "engine/parts.h"
#include "engine/renderer.h"
#include "framework/binders/register.h"
#include "platform/foundation/api/layers.h"

namespace Harbix {

namespace {

// A new point comes after a set distance, more of them where the way turns, on a curve through the last ones.
class CustomTrailRenderer final : public TrailRenderer {
public:
    enum class UpdateMode : int32_t { None = 0, PerFrame = 1, AfterFrame = 2, PerFixedStep = 3 };
    static void Describe(PartFields& f);

private:
    void OnEnabled() override {
        if (_clearOnEnable || _way.empty()) ClearTrail();
    }
    void ClearTrail() {
        Clear();
        _way.clear();
    }
    void OnTick() override {
        if (_updateMode == UpdateMode::PerFrame || _updateMode == UpdateMode::PerFixedStep) Update();
    }
    void OnLateTick() override {
        if (_updateMode == UpdateMode::AfterFrame) Update();
    }

    void Update() {
        double now = _useUnscaledTime ? Time::Unscaled() : Time::Now();
        if (*emitting) Grow(Place()->WorldPosition(), now);
        Fade(now);
        Show(_way, now);
    }

    // The newest first: the head, which is the node itself, then what was placed.
    void Grow(Vec3 place, double now) {
        if (_way.empty()) return _way.assign(2, {place, now});
        _way[0] = {place, now};
        Vec3 step = place - _way[1].place;
        float length = step.Length();
        Vec3 last = _way.size() > 2 ? _way[1].place - _way[2].place : Vec3();
        float turning = 0;  // 0 straight on, 1 back
        if (length > 1e-4f && last.Length() > 1e-4f) {
            turning = 0.5f -
                0.5f * (step.x * last.x + step.y * last.y + step.z * last.z) / (length * last.Length());
        }
        float more = 1 + _extraPointsWhenTurningMultiplier * std::pow(turning, _extraPointsWhenTurningPower);
        if (length * more < _pointDistance) return;
        int count = std::max(
            1, std::min(int(length * more / _pointDistance), int(float(_maxNewPointsPerFrame) * more)));
        const auto from = _way[1];
        Vec3 before = _way.size() > 2 ? _way[2].place : from.place;
        std::vector<Point> fresh;
        for (int i = count; i > 0; --i) {
            float t = float(i) / float(count);
            Vec3 at = _applyPostSmoothing ? Curved(before, from.place, place, place + step, t)
                                          : Lerp(from.place, place, t);
            fresh.push_back({at, Lerp(float(from.born - now), 0, t) + now});
        }
        _way.insert(_way.begin() + 1, fresh.begin(), fresh.end());
    }
    // Through a and b, as the points beside them lead.
    static Vec3 Curved(Vec3 beforeA, Vec3 a, Vec3 b, Vec3 afterB, float t) {
        Vec3 leaving = (b - beforeA) * 0.5f, arriving = (afterB - a) * 0.5f;
        float t2 = t * t, t3 = t2 * t;
        return a * (2 * t3 - 3 * t2 + 1) + leaving * (t3 - 2 * t2 + t) + b * (3 * t2 - 2 * t3) +
            arriving * (t3 - t2);
    }
    void Fade(double now) {
        if (_way.size() > size_t(_maxPointCount)) _way.resize(size_t(_maxPointCount));
        float length = 0;
        for (size_t i = 1; i < _way.size(); ++i) {
            length += (_way[i].place - _way[i - 1].place).Length();
            // the next one is measured from there
            if (now - _way[i].born > *time || length > _maxTotalLength) {
                return _way.resize(std::max<size_t>(i, 2));
            }
        }
    }

    UpdateMode _updateMode = UpdateMode::PerFrame;
    bool _clearOnEnable = true, _useUnscaledTime = false;
    float _maxTotalLength = 300, _pointDistance = 10;  // units of the world
    int _maxNewPointsPerFrame = 1, _maxPointCount = 250;
    bool _applyPostSmoothing = true;
    float _extraPointsWhenTurningMultiplier = 1, _extraPointsWhenTurningPower = 1;
    std::vector<Point> _way;
};
ENUM_NAMES(CustomTrailRenderer::UpdateMode, None, PerFrame, AfterFrame, PerFixedStep)
void CustomTrailRenderer::Describe(PartFields& f) {
    TrailRenderer::Describe(f);
    PART_FIELDS(f, CustomTrailRenderer, _updateMode, _clearOnEnable, _useUnscaledTime, _maxTotalLength,
        _pointDistance, _maxNewPointsPerFrame, _maxPointCount, _applyPostSmoothing,
        _extraPointsWhenTurningMultiplier, _extraPointsWhenTurningPower);
    f.Method("ClearTrail", &CustomTrailRenderer::ClearTrail);
}

}

void RegisterTrails() {
    REGISTER_PARTS(CustomTrailRenderer);
}

}
