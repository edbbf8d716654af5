// A smooth trail behind a node that moves across the screen.
#include "engine/app.h"
#include "engine/parts.h"
#include "engine/renderer.h"
#include "framework/binders/register.h"
#include "platform/foundation/api/layers.h"

namespace Harbix {

namespace {

// Adds a point to the trail whenever the node has moved by _pointDistance, and more points in bends. The
// points lie on a smooth curve.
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

    // The newest point comes first. It stays at the node; the others stay where they were added.
    void Grow(Vec3 place, double now) {
        if (_way.empty()) return _way.assign(2, {place, now});
        _way[0] = {place, now};
        Vec3 step = place - _way[1].place;
        float length = step.Length();
        Vec3 last = _way.size() > 2 ? _way[1].place - _way[2].place : Vec3();
        float turning = 0;  // 0: straight on, 1: back
        if (length > 1e-4f && last.Length() > 1e-4f) {
            turning = 0.5f -
                0.5f * (step.x * last.x + step.y * last.y + step.z * last.z) / (length * last.Length());
        }
        float more = 1 + _extraPointsWhenTurningMultiplier * std::pow(turning, _extraPointsWhenTurningPower);
        if (length * more < _pointDistance) return;
        const int wanted = int(length * more / _pointDistance);
        const int allowed = int(float(_maxNewPointsPerFrame) * more);
        const int count = std::max(1, std::min(wanted, allowed));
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
    // A point on the curve from a to b, for t from 0 to 1. The neighbours give the directions at a and b.
    static Vec3 Curved(Vec3 beforeA, Vec3 a, Vec3 b, Vec3 afterB, float t) {
        Vec3 leaving = (b - beforeA) * 0.5f;
        Vec3 arriving = (afterB - a) * 0.5f;
        float t2 = t * t;
        float t3 = t2 * t;
        return a * (2 * t3 - 3 * t2 + 1) + leaving * (t3 - 2 * t2 + t) + b * (3 * t2 - 2 * t3) +
            arriving * (t3 - t2);
    }
    // Removes the end of the trail: points that are too old, or too far behind the node.
    void Fade(double now) {
        if (_way.size() > size_t(_maxPointCount)) _way.resize(size_t(_maxPointCount));
        float length = 0;
        for (size_t i = 1; i < _way.size(); ++i) {
            length += (_way[i].place - _way[i - 1].place).Length();
            // Two points always stay, because the distance to the second one decides when points are added.
            if (now - _way[i].born > *time || length > _maxTotalLength) {
                return _way.resize(std::max<size_t>(i, 2));
            }
        }
    }

    UpdateMode _updateMode = UpdateMode::PerFrame;
    bool _clearOnEnable = true, _useUnscaledTime = false;
    float _maxTotalLength = 300, _pointDistance = 10;  // in world units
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
