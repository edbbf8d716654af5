/*
 * Simulates and draws a cloud of small quads. Play begins a round with a burst; each tick then
 * moves the particles, drops the expired ones, and starts the next round or stops. Every new
 * particle goes through Emit, so bursts and the steady rate share one limit. Stopping ends only
 * the emission, and ticks keep moving what is left until the list is empty.
 */
#include "engine/particles.h"

#include "engine/app.h"
#include "engine/player_attention.h"
#include "engine/node.h"
#include "engine/painter.h"
#include "engine/random.h"

namespace Engine {

static constexpr float RadiansPerDegree = 3.14159265f / 180;
static float RandomIn(Span span) {
    return span.min == span.max ? span.min : Random::Range(span.min, span.max);
}

void Particles::Play() {
    if (std::exchange(_isPlaying, true)) return;
    _playStart = Time::Unscaled();
    _roundStart = Time::Now();
    _dueParticles = 0;
    Emit(burst);
}
void Particles::Stop() {
    _isPlaying = false;
}
void Particles::Clear() {
    _particles.clear();
    App::RequestRedraw();
}

void Particles::OnEnabled() {
    if (*playOnAwake) Play();
}
void Particles::OnDisabled() {
    Stop();
    Clear();
}

void Particles::Emit(int count) {
    // Particles beyond the limit are dropped, not postponed.
    for (; count > 0 && int(_particles.size()) < *maxParticles; --count) {
        const float angle = RandomIn(direction) * RadiansPerDegree;
        const float particleSpeed = RandomIn(speed);
        Vec2 halfArea = *area / 2;
        _particles.push_back(
            {.place = {RandomIn({-halfArea.x, halfArea.x}), RandomIn({-halfArea.y, halfArea.y})},
                .velocity = {std::cos(angle) * particleSpeed, std::sin(angle) * particleSpeed},
                .age = 0,
                .life = std::max(0.01f, RandomIn(lifetime)),
                .size = RandomIn(startSize),
                .turn = RandomIn(startRotation),
                .spin = RandomIn(spin)});
    }
}

void Particles::OnTick() {
    float delta = Time::Delta();
    // A loop pauses when nobody seems to look at the screen.
    const bool isResting = _isPlaying && *loop && !IsLookedAt(_playStart);
    // Moving the start along with the clock freezes the round, so it resumes where it paused.
    if (isResting) _roundStart += delta;
    if ((isResting || !_isPlaying) && _particles.empty()) return;
    App::RequestRedraw();
    for (auto& p : _particles) {
        p.age += delta;
        p.velocity = p.velocity + *gravity * delta;
        p.place = p.place + p.velocity * delta;
        p.turn += p.spin * delta;
    }
    // Keeps age / life below 1 for the curves in OnDraw. Emit makes life at least 0.01, so that
    // division never meets a zero.
    std::erase_if(_particles, [](auto& p) { return p.age >= p.life; });
    if (isResting || !_isPlaying) return;
    if (Time::Now() - _roundStart >= *duration) {
        if (!*loop) return Stop();
        // Adding the length, not taking the current time, keeps a late tick from delaying later
        // rounds. The minimum moves the start on even if the duration is 0.
        _roundStart += std::max(0.01f, *duration);
        Emit(burst);
    }
    // The fraction carries over between ticks: at rate 10 and 0.04 seconds a tick, the sum goes
    // 0.4, 0.8, 1.2, so the third tick emits one and 0.2 remains.
    _dueParticles += rate * delta;
    Emit(int(_dueParticles));
    _dueParticles -= std::floor(_dueParticles);
}

void Particles::OnDraw(Painter& painter) {
    if (painter.IsPicking() || _particles.empty()) return;
    auto* picture = sprite->Get();
    auto uv = picture ? picture->OuterUv() : Engine::Rect{0, 0, 1, 1};
    auto halfSize = [&](const Particle& p) {
        return p.size / 2 * (sizeOverLife->keys.empty() ? 1 : sizeOverLife->Evaluate(p.age / p.life));
    };
    auto add = [&](const Particle& p, Color color) {
        const Vec2 right =
            Vec2{std::cos(p.turn * RadiansPerDegree), std::sin(p.turn * RadiansPerDegree)} * halfSize(p);
        const Vec2 up{-right.y, right.x};
        // AddQuad supplies uv and colour, and the turned corners then replace its positions. For a
        // half size of 8 and no turn, right is (8, 0) and up is (0, 8).
        auto first = _mesh.VertexCount();
        _mesh.AddQuad({}, uv, color);
        Vec2 corners[] = {
            p.place - right - up, p.place - right + up, p.place + right + up, p.place + right - up};
        for (size_t i = 0; i < 4; ++i) _mesh.vertices[first + i].position = corners[i];
    };
    _mesh.Clear();
    // The painter chooses the texture's size by the first quad, which must not be a tiny one. So the
    // largest particle is drawn first, too, invisibly.
    add(*std::ranges::max_element(_particles, {}, halfSize), {0, 0, 0, 0});
    for (auto& p : _particles) add(p, startColor * colorOverLife->Evaluate(p.age / p.life));
    painter.Draw(_mesh, *Place(),
        {.texture = picture ? picture->texture : nullptr,
            .uv = uv,
            .material = material->Get(),
            .layer = sortingLayer,
            .order = sortingOrder,
            .sortsInCanvas = true});
}

}
