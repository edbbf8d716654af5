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
        if (_clearOnEnable || _trail.empty()) ClearTrail();
    }
    void ClearTrail() {
        Clear();
        _trail.clear();
    }
    void OnTick() override {
        if (_updateMode == UpdateMode::PerFrame || _updateMode == UpdateMode::PerFixedStep) Update();
    }
    void OnLateTick() override {
        if (_updateMode == UpdateMode::AfterFrame) Update();
    }

    void Update() {
        double now = _useUnscaledTime ? Time::Unscaled() : Time::Now();
        if (*emitting) AddPoints(Place()->WorldPosition(), now);
        RemoveOldPoints(now);
        SetPoints(_trail, now);
    }

    // The newest point comes first. It stays at the node; the others stay where they were added.
    void AddPoints(Vec3 position, double now) {
        if (_trail.empty()) return _trail.assign(2, {position, now});
        _trail[0] = {position, now};
        Vec3 step = position - _trail[1].place;
        float length = step.Length();
        Vec3 previousStep = _trail.size() > 2 ? _trail[1].place - _trail[2].place : Vec3();
        float turning = 0;  // 0: straight on, 1: back
        if (length > 1e-4f && previousStep.Length() > 1e-4f) {
            turning = 0.5f -
                0.5f * (step.x * previousStep.x + step.y * previousStep.y + step.z * previousStep.z) /
                    (length * previousStep.Length());
        }
        float density =
            1 + _extraPointsWhenTurningMultiplier * std::pow(turning, _extraPointsWhenTurningPower);
        if (length * density < _pointDistance) return;
        const int neededCount = int(length * density / _pointDistance);
        const int maxCount = int(float(_maxNewPointsPerFrame) * density);
        const int count = std::max(1, std::min(neededCount, maxCount));
        const auto lastPoint = _trail[1];
        Vec3 previousPoint = _trail.size() > 2 ? _trail[2].place : lastPoint.place;
        std::vector<Point> newPoints;
        for (int i = count; i > 0; --i) {
            float t = float(i) / float(count);
            Vec3 at = _applyPostSmoothing
                ? PointOnCurve(previousPoint, lastPoint.place, position, position + step, t)
                : Lerp(lastPoint.place, position, t);
            newPoints.push_back({at, Lerp(float(lastPoint.creationTime - now), 0, t) + now});
        }
        _trail.insert(_trail.begin() + 1, newPoints.begin(), newPoints.end());
    }
    // A point on the curve from a to b, for t from 0 to 1. The neighbours give the directions at a and b.
    static Vec3 PointOnCurve(Vec3 beforeA, Vec3 a, Vec3 b, Vec3 afterB, float t) {
        Vec3 leaving = (b - beforeA) * 0.5f;
        Vec3 arriving = (afterB - a) * 0.5f;
        float t2 = t * t;
        float t3 = t2 * t;
        return a * (2 * t3 - 3 * t2 + 1) + leaving * (t3 - 2 * t2 + t) + b * (3 * t2 - 2 * t3) +
            arriving * (t3 - t2);
    }
    // Removes the end of the trail: points that are too old, or too far behind the node.
    void RemoveOldPoints(double now) {
        if (_trail.size() > size_t(_maxPointCount)) _trail.resize(size_t(_maxPointCount));
        float length = 0;
        for (size_t i = 1; i < _trail.size(); ++i) {
            length += (_trail[i].place - _trail[i - 1].place).Length();
            // Two points always stay, because the distance to the second one decides when points are added.
            if (now - _trail[i].creationTime > *time || length > _maxTotalLength) {
                return _trail.resize(std::max<size_t>(i, 2));
            }
        }
    }

    UpdateMode _updateMode = UpdateMode::PerFrame;
    bool _clearOnEnable = true, _useUnscaledTime = false;
    float _maxTotalLength = 300, _pointDistance = 10;  // in world units
    int _maxNewPointsPerFrame = 1, _maxPointCount = 250;
    bool _applyPostSmoothing = true;
    float _extraPointsWhenTurningMultiplier = 1, _extraPointsWhenTurningPower = 1;
    std::vector<Point> _trail;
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
